#pragma once

#include <optional>
#include <string>

#include "engine/core/Event.h"
#include "engine/core/Task.h"
#include "engine/data/Enum.h"
#include "framework/KvKit.h"
#include "framework/core/logging/KvException.h"

namespace KvKit {

// How a player is signed in. Backend is the hosted identity service's own anonymous user: a guest.
enum class Providers { None = 0, Facebook = 1, Backend = 2, Apple = 3 };
BOOST_DESCRIBE_ENUM(Providers, None, Facebook, Backend, Apple)

// The result of a request for an ID token.
struct KvAuthResult {
  bool Success = false;
  std::string Message;  // why there is no token
  std::string Token;
  std::string UserId;
  Providers ProviderId = Providers::None;  // the caller's argument, unchanged

  std::string ToString() const;  // without the token
};

// A login failed because the auth API doesn't accept the provider's token, so repeating it with that token is useless.
class ProviderTokenRejected : public KvException {
 public:
  explicit ProviderTokenRejected(const KvException& failure) : KvException(failure) {}
};

// The player's identity, which consists of two users. The game user owns the progress, and is a guest at first. The
// cross-app user identifies the person in all of the publisher's games, and exists only after a social login. Both stay
// signed in until they are logged out, also across restarts.
//
//   const KvAuthResult user = co_await auth.GetGameIdToken(Providers::Backend);
//   if (user.Success) headers.push_back({"X-Corvane-Game-User-Id-Token", user.Token});
//
// A login that fails throws a KvException, and leaves the game user as it was.
class IAuthProvider {
 public:
  virtual ~IAuthProvider() = default;

  Event<> LoggedIntoGameAuth;     // after every login
  Event<> LoggedOffFromGameAuth;  // after a logout, and when the identity service has forgotten the game user

  virtual void LogoutGameUser() = 0;
  virtual void LogoutCrossUser() = 0;

  // Signs a new guest in; fails when a game user is signed in already.
  virtual Task<> LoginWithInstallation() = 0;
  virtual bool IsAnonymous() const = 0;  // the game user is a guest

  // Switches to the game user linked to that person. At a person's first Facebook login, the current guest becomes
  // their game user and keeps the progress.
  virtual Task<> LoginWithFacebook(std::string facebookToken, std::string facebookUserId) = 0;
  virtual Task<> LoginWithApple(std::string appleToken, std::string appleUserId) = 0;

  virtual std::string GetGameUserId() const = 0;  // empty when there is none
  virtual std::optional<std::string> GetServerUserId() const = 0;

  // The token that authenticates the user to a game service. Request it before each call: it expires after about an
  // hour, and is dropped when CallApi gets a 401 for it. Never throws; a failure is in the result.
  virtual Task<KvAuthResult> GetGameIdToken(Providers providerId) = 0;
  virtual Task<KvAuthResult> GetCrossAppIdToken(Providers providerId) = 0;
};

}  // namespace KvKit
