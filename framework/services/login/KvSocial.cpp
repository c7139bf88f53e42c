#include "framework/services/login/KvSocial.h"

#include "engine/core/Waits.h"
#include "engine/data/Encoding.h"
#include "engine/data/Format.h"
#include "engine/data/Text.h"
#include "framework/core/logging/BuildConfig.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/utils/Utils.h"

namespace KvKit {

KvSocialUser KvSocial::ParseUser(JsonNode user) {
  return {user["id"].Text(), user["picture"]["data"]["url"].Text(), user["name"].Text()};
}

bool KvSocial::IsAvailable() const { return IsLoggedIn() && Utils::CheckInternetConnection(); }

Task<SocialLoginResult> KvSocial::Login() {
  if (!facebook.IsInitialized()) co_return SocialLoginResult{.Message = "Facebook not Initialized"};
  const auto& permissions = BuildConfig::Get().facebookPermissions;
  const Vendors::FacebookLogin login =
      co_await facebook.LogIn(permissions.value_or(std::vector<std::string>{"public_profile", "email"}));
  if (!login.Error.empty()) {
    KvDebug::LogError(Format("Failed to login with Facebook: {0}", login.Error), "KvSocial");
    co_return SocialLoginResult{.Message = login.Error};
  }
  if (!IsLoggedIn()) co_return SocialLoginResult{};  // cancelled
  const auto user = co_await FetchUserData("me");
  const auto token = login.Token ? login.Token : facebook.CurrentToken();
  if (!user || !token) co_return SocialLoginResult{.Message = "Failed to fetch user data from Facebook."};
  KvDebug::Log(Format("Facebook user Id: {0}", token->UserId), "KvSocial");
  co_return SocialLoginResult{true, KvLoginUser{*user, Providers::Facebook, token->UserId, token->Text}, ""};
}

Task<> KvSocial::Logout(std::optional<KvLoginUser> loggedUser) {
  facebook.LogOut();
  co_await EndOfFrame();
  co_await Until([this] { return !IsLoggedIn(); });
  socialAnalytics.LogFacebookLogin(FacebookLoginAction::LogOut, loggedUser, cachedFriends);
  ClearCache();
}

void KvSocial::ClearCache() {
  cachedFriends.reset();
  cachedRequests.reset();
}

static bool IsTokenInvalid(const Vendors::GraphResponse& response) {
  constexpr int invalidAccessToken = 190;
  const JsonDocument document(response.Body);
  return document["error"]["code"].Int() == invalidAccessToken;
}

Task<AppConnectionStatus> KvSocial::FetchAppConnectionStatus() {
  if (!IsLoggedIn()) {
    co_await EndOfFrame();
    co_return AppConnectionStatus{};
  }
  const Vendors::GraphResponse response = co_await facebook.Graph("GET", "/me?fields=id");
  co_return AppConnectionStatus{!IsTokenInvalid(response), response.Error};
}

Task<std::optional<JsonDocument>> KvSocial::QueryGraph(std::string path, std::string errorFormat) {
  const Vendors::GraphResponse response = co_await facebook.Graph("GET", path);
  if (response.IsCancelled && response.Error.empty()) co_return std::nullopt;
  const JsonDocument document(response.Body);
  if (response.Error.empty() && document) co_return document;
  const std::string error = response.Error.empty() ? document.Error() : response.Error;
  std::string report = document["error"] ? response.Body : "";  // any other response may hold names
  if (const auto token = facebook.CurrentToken()) report = Replace(report, token->Text, "***");
  KvDebug::LogError(Format(errorFormat, error, report), "KvSocial");
  co_return std::nullopt;
}

Task<std::optional<KvSocialUser>> KvSocial::FetchUserData(std::string userId) {
  if (!IsLoggedIn()) KvDebug::LogWarning("Not logged in Facebook to fetch user data", "KvSocial");
  const auto user = co_await QueryGraph(Format("/{0}?fields=id,name,picture.fields(url)", PercentEncode(userId)),
                                        "Error fetching user data: {0}. {1}");
  if (!user) co_return std::nullopt;
  co_return ParseUser(user->Root());
}

Task<std::optional<SocialUsers>> KvSocial::GetFriends() {
  if (cachedFriends) co_return cachedFriends;
  co_return co_await FetchFriends();
}

Task<std::optional<SocialUsers>> KvSocial::FetchFriends() {
  const auto response =
      co_await QueryGraph("/me?fields=friends.fields(id,name,picture)", "Error fetching friends: {0}");
  cachedFriends.reset();
  if (response) {
    cachedFriends.emplace();
    for (JsonNode each : (*response)["friends"]["data"].Items()) cachedFriends->push_back(ParseUser(each));
    socialAnalytics.SetFriendsInApp(cachedFriends->size());
  }
  co_return cachedFriends;
}

}  // namespace KvKit
