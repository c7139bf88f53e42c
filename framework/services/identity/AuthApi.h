#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/core/Task.h"
#include "framework/KvKit.h"
#include "framework/core/logging/KvException.h"
#include "framework/services/identity/IAuthProvider.h"

namespace KvKit {

struct KvAuthConsts {
  static constexpr std::string_view AUTH_SERVICE = "/auth/v3/users";
  static constexpr std::string_view ACTION_LOGIN_FACEBOOK = "/actions/facebook/login";
  static constexpr std::string_view ACTION_LOGIN_APPLE = "/actions/apple/login";
  static constexpr std::string_view ACTION_LOGIN_GAME = "/actions/game-login";
};

// The auth API links a provider's login to a cross-app user, and that user to a game user. A failed call throws a
// KvException.
//
// The id of the game user linked to a Facebook user; empty when there is none yet.
Task<std::optional<std::string>> FindGameUserOf(std::string facebookUserId);
// Exchanges a provider's token for the custom token of the cross-app user. Throws ProviderTokenRejected when the API
// doesn't accept the token.
Task<std::string> LoginToAuthServer(Providers provider, std::string providerToken);
// The custom token of the cross-app user's game user. A cross-app user who has none yet takes over the guest whose
// token is given, with the guest's progress.
Task<std::string> LoginToGameServer(std::string crossAppUserId, std::string crossAppToken, std::string guestToken);

// Logs a failed login and returns the exception to throw.
KvException AuthFailure(const std::string& message);

}  // namespace KvKit
