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
  std::string Message;  // describes the outcome; empty when the player has cancelled
  Providers Provider = Providers::None;
};

// Logs the player in and out, and keeps the record of the logged-in user.
//
//   const KvLoginResult login = co_await KvApp::Login().Login(Providers::Facebook);
//   if (!login.Success) ShowError(login.Message);
//
// The game user owns the progress, and ends only when the player logs in as somebody else or logs out, or when the
// identity service has forgotten them. No failure ends a game user, whatever a server, a proxy or Facebook responds. A
// new guest begins only with Login(Providers::Backend), and after a logout from Facebook or Apple.
//
// Facebook may end its session earlier. The player plays on as the same game user, and needs no login.
class IKvLogin {
 public:
  virtual ~IKvLogin() = default;

  // Raised after every finished login and logout, before the awaiting caller continues.
  Event<const KvLoginResult&> OnLogin;
  Event<const KvLoginResult&> OnLogout;

  virtual const std::optional<KvLoginUser>& LoggedUser() const = 0;
  virtual EngineSignInWithApple& AppleSignIn() const = 0;
  virtual bool IsLoggedIn() const = 0;  // the outcome of the last login or logout

  // These never throw: a failure is in the result. They run to their end even if the caller is destroyed.
  virtual Task<KvLoginResult> Login(Providers provider) = 0;
  virtual Task<KvLoginResult> Logout(Providers provider) = 0;

  // Logs a player in again who is logged in with Facebook but has lost the game user or the cross-app user. After an
  // outage nothing has changed, so call it before each attempt to load the game. Never fails. With a game user, it is
  // finished at once, and the login goes on in the background.
  virtual Task<> RepairLogin() = 0;
  // Whether the player has to choose a login: there is no game user, and RepairLogin() can't bring them back.
  virtual bool NeedsLogin() const = 0;

  virtual bool IsLoggedIntoSocial() const = 0;
  virtual bool IsLoggedInto(Providers provider) const = 0;
  virtual bool CanLoginInto(Providers provider) const = 0;
};

}  // namespace KvKit
