#include "game/core/api/RequestHeader.h"

#include <algorithm>

#include "engine/core/PlatformInfo.h"
#include "engine/core/Runtime.h"
#include "engine/data/Record.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/async/Patience.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/services/identity/IAuthProvider.h"
#include "framework/services/login/IKvLogin.h"
#include "framework/services/remoteconfig/IRemoteConfig.h"
#include "game/core/api/RequestFailure.h"
#include "game/core/constants/RemoteConfigKeys.h"

namespace Gavelon {

namespace {

// The cross-app users have an identity service of their own. While it is silent, all requests together wait for it only
// once, and the player plays on.
struct CrossAppPatience : Patience {
  static constexpr bool IsSystem = true;
};

bool HasToken(const KvAuthResult& user, std::string_view who) {
  if (user.Success && !user.Token.empty()) return true;
  KvDebug::LogError(Format("Error getting the {0} user token. Error: {1}", who, user.Message), "RequestHeader");
  return false;
}

// Empty also until a Facebook login is finished: its session exists before both users have been signed in.
Task<std::string> GetCrossAppToken() {
  auto& auth = KvApp::Auth();
  if (!KvApp::Login().IsLoggedIntoSocial() || !auth.GetServerUserId() || auth.IsAnonymous()) co_return "";
  auto& patience = System<CrossAppPatience>();
  const KvAuthResult person = co_await patience.Await(auth.GetCrossAppIdToken(Providers::Facebook));
  if (!HasToken(person, "crossApp")) co_return "";
  patience.Renew();
  co_return person.Token;
}

}  // namespace

Task<std::vector<HttpHeader>> GetRequestHeader() {
  auto& auth = KvApp::Auth();
  // Before the first login there is no user. That fails the request, but logs no error.
  if (auth.GetGameUserId().empty()) throw RequestFailureException(NetworkError("No user is signed in"));
  std::vector<HttpHeader> header = {
      {"X-Corvane-Game-Version", System<PlatformInfo>().AppVersion},
      {"X-Corvane-Game-User-Id-Data", JsonObject("user_id", auth.GetGameUserId())},
  };
  const Task<KvAuthResult> gameUser = auth.GetGameIdToken(Providers::Backend);
  const Task<std::string> crossAppToken = GetCrossAppToken();
  const KvAuthResult player = co_await gameUser;
  if (!HasToken(player, "game")) throw RequestFailureException(NetworkError(player.Message));
  header.push_back({"X-Corvane-Game-User-Id-Token", player.Token});
  if (const std::string token = co_await crossAppToken; !token.empty())
    header.push_back({"X-Corvane-Cross-App-User-Id-Token", token});
  co_return header;
}

std::string GetGameConfigGroup() {
  std::string group = KvApp::RemoteConfig().GetValue(RemoteConfigKeys::GameServerGroup);
  std::erase_if(group, [](unsigned char letter) { return letter < ' ' || letter == '"' || letter == 0x7f; });
  constexpr std::size_t MaxLength = 1024;  // servers refuse a request whose headers or address exceed about 8 KB
  return group.size() <= MaxLength ? group : "";
}

}  // namespace Gavelon
