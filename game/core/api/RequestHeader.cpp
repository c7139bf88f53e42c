#include "game/core/api/RequestHeader.h"

#include <algorithm>

#include "engine/core/PlatformInfo.h"
#include "engine/core/Runtime.h"
#include "engine/data/Record.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/services/identity/IAuthProvider.h"
#include "framework/services/login/IKvLogin.h"
#include "framework/services/remoteconfig/IRemoteConfig.h"
#include "game/core/api/RequestFailure.h"
#include "game/core/constants/RemoteConfigKeys.h"

namespace Gavelon {

static std::string TokenOf(const KvAuthResult& user, std::string_view who) {
  if (user.Success && !user.Token.empty()) return user.Token;
  KvDebug::LogError(Format("Error getting the {0} user token. Error: {1}", who, user.Message), "RequestHeader");
  throw RequestFailureException(NetworkError(user.Message));
}

Task<std::vector<HttpHeader>> GetRequestHeader() {
  auto& auth = KvApp::Auth();
  // Before the first login there is no user. That fails the request, but logs no error.
  if (auth.GetGameUserId().empty()) throw RequestFailureException(NetworkError("No user is signed in"));
  // A Facebook session exists before its login has signed both users in.
  const bool isSocial = KvApp::Login().IsLoggedIntoSocial() && auth.GetServerUserId() && !auth.IsAnonymous();
  std::vector<HttpHeader> header = {
      {"X-Corvane-Game-Version", System<PlatformInfo>().AppVersion},
      {"X-Corvane-Game-User-Id-Data", JsonObject("user_id", auth.GetGameUserId())},
  };
  const Task<KvAuthResult> gameUser = auth.GetGameIdToken(Providers::Backend);
  const Task<KvAuthResult> crossAppUser =
      isSocial ? auth.GetCrossAppIdToken(Providers::Facebook) : Task<KvAuthResult>();
  header.push_back({"X-Corvane-Game-User-Id-Token", TokenOf(co_await gameUser, "game")});
  if (isSocial) header.push_back({"X-Corvane-Cross-App-User-Id-Token", TokenOf(co_await crossAppUser, "crossApp")});
  co_return header;
}

std::string GetGameConfigGroup() {
  std::string group = KvApp::RemoteConfig().GetValue(RemoteConfigKeys::GameServerGroup);
  std::erase_if(group, [](unsigned char letter) { return letter < ' ' || letter == '"' || letter == 0x7f; });
  constexpr std::size_t MaxLength = 1024;  // servers refuse a request whose headers or address exceed about 8 KB
  return group.size() <= MaxLength ? group : "";
}

}  // namespace Gavelon
