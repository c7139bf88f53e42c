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

// The maker's auth API, which knows the same person under a provider's login, across games, and in this one. What fails
// throws a KvException.
//
// The game user with whom a Facebook user plays; none when they are new here.
Task<std::optional<std::string>> FindGameUserOf(std::string facebookUserId);
// The custom token of the cross-app user, for the token of a provider.
Task<std::string> LoginToAuthServer(Providers provider, std::string providerToken);
// The custom token of the game user that belongs to the cross-app user. With a guest's token, who is new here becomes
// the owner of the guest's progress.
Task<std::string> LoginToGameServer(std::string crossAppUserId, std::string crossAppToken, std::string guestToken);

// For every failure of a login: logged once, where it is thrown.
KvException AuthFailure(const std::string& message);

}  // namespace KvKit
