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

// The answer to a request for an ID token.
struct KvAuthResult {
  bool Success = false;
  std::string Message;  // why there is no token
  std::string Token;
  std::string UserId;
  Providers ProviderId = Providers::None;  // as the caller named it

  std::string ToString() const;  // without the token
};

// A login failed because the auth API doesn't accept the provider's token, so repeating it with that token is useless.
class ProviderTokenRejected : public KvException {
 public:
  explicit ProviderTokenRejected(const KvException& failure) : KvException(failure) {}
};

// Who is playing. There are two users: the game user, who owns the progress (a guest at first), and the cross-app user,
// who is the same person in all of the maker's games and exists after a social login only. Both stay signed in until
// they are logged out, also over a restart.
//
//   const KvAuthResult user = co_await auth.GetGameIdToken(Providers::Backend);
//   if (user.Success) headers.push_back({"X-Corvane-Game-User-Id-Token", user.Token});
//
// A login that fails throws a KvException, and leaves the game user as it was.
class IAuthProvider {
 public:
  virtual ~IAuthProvider() = default;

  Event<> LoggedIntoGameAuth;  // after every login
  Event<> LoggedOffFromGameAuth;

  virtual void LogoutGameUser() = 0;
  virtual void LogoutCrossUser() = 0;

  // Signs a new guest in; fails when a game user is signed in already.
  virtual Task<> LoginWithInstallation() = 0;
  // Logs the game user out and signs a new guest in, trying until there is a game user again.
  virtual void StartNewGuest() = 0;
  virtual bool IsAnonymous() const = 0;

  // The game user becomes the one who belongs to that person; a guest who is new there keeps their progress.
  virtual Task<> LoginWithFacebook(std::string facebookToken, std::string facebookUserId) = 0;
  virtual Task<> LoginWithApple(std::string appleToken, std::string appleUserId) = 0;

  virtual std::string GetGameUserId() const = 0;  // empty when there is none
  virtual std::optional<std::string> GetServerUserId() const = 0;

  // What proves the user to a game service, for about an hour; ask for it before each call. Never fails.
  virtual Task<KvAuthResult> GetGameIdToken(Providers providerId) = 0;
  virtual Task<KvAuthResult> GetCrossAppIdToken(Providers providerId) = 0;
};

}  // namespace KvKit
