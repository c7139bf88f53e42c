#pragma once

#include <optional>
#include <string>

#include "engine/core/Owner.h"
#include "engine/core/Task.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "framework/services/login/IKvLogin.h"
#include "framework/services/login/ISocialNetwork.h"
#include "game/Gavelon.h"

namespace Gavelon {

// The player has left a login, or tried to: any provider's, not only Facebook's.
struct FacebookLogout {
  bool success = false;
  std::string message;
  Providers provider = Providers::None;
};

// Facebook, as far as the game's own screens need it.
//
//   if (co_await facebook.Login()) nameLabel.SetText(facebook.GetUserName());
class FacebookClient final : public Owner {
 public:
  explicit FacebookClient(SignalDispatcher& signals);

  // Whether the player is logged in now. False at once, with an error in the log, while another login of this client is
  // under way: that one goes on.
  Task<bool> Login();
  // Throws a KvException when the player stays logged in. Called again meanwhile, it waits for the same logout.
  Task<> Logout();
  bool IsLoggedIn() const;

  // Who is logged in; empty when nobody is.
  std::string GetUserName() const;
  std::string GetUserPhotoUrl() const;
  Task<std::optional<KvSocialUser>> FetchUserData();

  Task<std::optional<SocialUsers>> GetAllFriends();  // nothing when they can't be had
  void FetchFriends();                               // ahead of time, with what they have sent

 private:
  Task<KvLoginResult> login;
  Task<KvLoginResult> logout;
};

}  // namespace Gavelon
