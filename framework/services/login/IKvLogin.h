#pragma once

#include <optional>
#include <string>

#include "engine/core/Event.h"
#include "engine/core/Task.h"
#include "framework/KvKit.h"
#include "framework/services/identity/IAuthProvider.h"
#include "framework/services/login/KvLoginUser.h"

namespace KvKit {

class EngineSignInWithApple;

struct KvLoginResult {
  bool Success = false;
  std::string Message;  // how it went; empty when the player has cancelled
  Providers Provider = Providers::None;
};

// Logs the player in and out, and remembers who it is.
//
//   const KvLoginResult login = co_await KvApp::Login().Login(Providers::Facebook);
//   if (!login.Success) ShowError(login.Message);
//
// A login that fails leaves the player with the progress that they had; a social logout starts a new guest.
class IKvLogin {
 public:
  virtual ~IKvLogin() = default;

  // Raised after every finished login and logout, before who awaits it goes on.
  Event<const KvLoginResult&> OnLogin;
  Event<const KvLoginResult&> OnLogout;

  virtual const std::optional<KvLoginUser>& LoggedUser() const = 0;
  virtual EngineSignInWithApple& AppleSignIn() const = 0;
  virtual bool IsLoggedIn() const = 0;  // as the last login or logout has ended

  // Never fail otherwise than by their result, and go on when the caller has gone.
  virtual Task<KvLoginResult> Login(Providers provider) = 0;
  virtual Task<KvLoginResult> Logout(Providers provider) = 0;

  // For a player who is logged in with a provider but has lost the game user or the cross-app user: logs in again, or
  // ends the login when it can't be repeated. After an outage nothing has changed, so call it before each attempt to
  // load the game. Never fails, and is finished at once for every other player.
  virtual Task<> RepairLogin() = 0;

  virtual bool IsLoggedIntoSocial() const = 0;
  virtual bool IsLoggedInto(Providers provider) const = 0;
  virtual bool CanLoginInto(Providers provider) const = 0;
};

}  // namespace KvKit
