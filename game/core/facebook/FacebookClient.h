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

// The player has logged out, or tried to, from any provider.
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

  // Returns whether the player is logged in afterwards. While another login of this client is running, logs an error
  // and returns false at once; that login goes on.
  Task<bool> Login();
  // Throws a KvException when the player stays logged in. Called again meanwhile, it waits for the same logout.
  Task<> Logout();
  bool IsLoggedIn() const;

  // The logged-in user; empty when there is none.
  std::string GetUserName() const;
  std::string GetUserPhotoUrl() const;
  Task<std::optional<KvSocialUser>> FetchUserData();

  Task<std::optional<SocialUsers>> GetAllFriends();  // empty when the request fails
  void FetchFriends();                               // prefetches the friends and their requests

 private:
  Task<KvLoginResult> login;
  Task<KvLoginResult> logout;
};

}  // namespace Gavelon
