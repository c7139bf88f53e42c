#include "framework/services/identity/AuthApi.h"

#include "engine/data/Encoding.h"
#include "engine/data/Format.h"
#include "engine/data/Record.h"
#include "framework/core/logging/BuildConfig.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/web/ApiCall.h"
#include "framework/core/web/WebRequests.h"

namespace KvKit {

namespace {

std::string UrlOf(const std::string& pathAndQuery) {
  return WebRequests::GenerateKvServerUrl(std::string(KvAuthConsts::AUTH_SERVICE) + pathAndQuery,
                                          BuildConfig::Get().isServerDevEnvironment);
}

// The auth API's own errors are JSON; a proxy's pages are not.
bool IsRejection(const HttpResponse& response) {
  return (response.Status == 401 || response.Status == 403) && JsonDocument(response.Body);
}

}  // namespace

KvException AuthFailure(const std::string& message) {
  KvDebug::LogError("Error: ERROR_OPERATION. " + message, "KvAuth", SourceTypes::Logs);
  return KvException(message, KvStatusCode::ERROR_OPERATION);
}

Task<std::optional<std::string>> FindGameUserOf(std::string facebookUserId) {
  const HttpResponse response =
      co_await CallApi({.Url = UrlOf("?fb_ids=" + PercentEncode(facebookUserId)), .Timeout = 15});
  const auto users = ReadJson(response);
  if (!users)
    throw AuthFailure(Format("Error in get the game user id trough facebook user id. Error {0}", users.error()));
  const JsonNode gameId = (*users)[facebookUserId]["gameId"];
  co_return gameId ? std::optional(gameId.Text()) : std::nullopt;
}

Task<std::string> LoginToAuthServer(Providers provider, std::string providerToken) {
  const bool isFacebook = provider == Providers::Facebook;
  const HttpResponse response = co_await CallApi(
      {.Method = "POST",
       .Url = UrlOf(std::string(isFacebook ? KvAuthConsts::ACTION_LOGIN_FACEBOOK : KvAuthConsts::ACTION_LOGIN_APPLE)),
       .Body = JsonObject("token", providerToken)});
  const auto login = ReadJson(response);
  if (login) co_return (*login)["token"].Text();
  const KvException failure =
      AuthFailure(Format("Login with {0} on Kv Server failure. {1}", EnumName(provider), login.error()));
  if (IsRejection(response)) throw ProviderTokenRejected(failure);
  throw failure;
}

Task<std::string> LoginToGameServer(std::string crossAppUserId, std::string crossAppToken, std::string guestToken) {
  ApiCall call{.Method = "POST",
               .Url = UrlOf("/" + PercentEncode(crossAppUserId) + std::string(KvAuthConsts::ACTION_LOGIN_GAME)),
               .Headers = {{"X-Corvane-Cross-App-User-Id-Token", crossAppToken}},
               .Body = "{}"};
  const std::string& previousBundleId = BuildConfig::Get().previousBundleId;
  if (!previousBundleId.empty()) call.Headers.push_back({"X-Corvane-Previous-Bundle-Id", previousBundleId});
  if (!guestToken.empty()) call.Headers.push_back({"X-Corvane-Game-User-Id-Token", guestToken});

  const HttpResponse response = co_await CallApi(std::move(call));
  const auto login = ReadJson(response);
  if (!login)
    throw AuthFailure(Format("Login with Backend Game Project on Kv Server failure.{0}{1}",
                             response.HasSucceeded() ? "\n" : " ", login.error()));
  co_return (*login)["token"].Text();
}

}  // namespace KvKit
