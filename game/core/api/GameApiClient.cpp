#include "game/core/api/GameApiClient.h"

#include "engine/core/Clock.h"
#include "engine/core/Console.h"
#include "engine/core/Runtime.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "framework/services/web/ApiCall.h"
#include "game/core/analytics/VirtualOffersAndTransactionsAnalytics.h"
#include "game/core/api/Endpoints.h"
#include "game/core/api/PerseveringRequestTask.h"
#include "game/core/api/RequestHeader.h"
#include "game/core/api/RequestSignals.h"
#include "game/core/constants/PlayerPrefsConstants.h"
#include "game/core/router/RouterService.h"

namespace Gavelon {

namespace {

constexpr GameCall<> GetMe = {.Path = "/me"};
constexpr GameCall<ProfileInfo> GetProfileRow = {.Path = "/profile", .Events = GameApiAnalytics::GetProfileInfo};
constexpr GameCall<void> PostProfileRow = {
    .Method = "POST", .Path = "/profile", .Events = GameApiAnalytics::PostProfileInfo};
constexpr GameCall<> GetConfigs = {.Path = "/configs", .Events = GameApiAnalytics::ConfigsDownload};
constexpr GameCall<void> ClaimVideo = {.Method = "POST", .Path = "/ads/rewarded", .Attempts = 5};
constexpr GameCall<RewardResponse> ClaimDailyVideo = {
    .Method = "POST", .Path = "/ads/daily-rewarded", .Events = GameApiAnalytics::PostClaimDailyAdReward};

template <class T>
void Dispatch(const T& signal) {
  GameServices::GetService<SignalDispatcher>().Dispatch(signal);
}

// What stops the whole game, whoever has asked.
void ValidateRequest(const HttpResponse& response) {
  if (response.Status != 400) return;
  if (response.Body.contains(ServerError::RequiredUpdate)) {
    Dispatch(RequiredUpdateSignal{});
    throw RequiredUpdateException(response);
  }
  if (response.Body.contains(ServerError::Maintenance)) {
    Dispatch(ServerMaintenanceSignal{});
    throw ServerMaintenanceException(response);
  }
}

}  // namespace

JsonDocument GameApiClient::TakeAnswer(const HttpResponse& response, const GameApiEvents& events) {
  ValidateRequest(response);
  GameApiAnalytics::Log(events, response);
  if (!response.HasSucceeded()) throw RequestFailureException(response);
  return JsonDocument(response.Body);
}

Task<JsonDocument> GameApiClient::SendOnce(Request request) {
  const std::string group = GetGameConfigGroup();
  std::vector<HttpHeader> headers = {{"abtestgroup", group.empty() ? "DEFAULT" : group}};
  for (HttpHeader& header : co_await GetRequestHeader()) headers.push_back(std::move(header));
  const HttpResponse answer = co_await CallApi({.Method = request.Method,
                                                .Url = Endpoints::GetApiEndPoint() + request.Path,
                                                .Headers = std::move(headers),
                                                .Body = request.Body,
                                                .Timeout = request.Method == "GET" ? 15 : 30});
  ReadServerTime(answer);
  co_return TakeAnswer(answer, request.Events);
}

void GameApiClient::ReadServerTime(const HttpResponse& answer) {
  if (const auto date = DateTime::Parse(answer.Header("X-Corvane-ISO-Date").value_or("")))
    clockError = System<Clock>().UtcNow() - date->ToUtc();
}

std::optional<DateTime> GameApiClient::ToLocalTime(std::string_view serverTime) const {
  const std::optional<DateTime> time = DateTime::Parse(serverTime);
  if (!time) return std::nullopt;
  if (!clockError) LogError("Server date is null!");
  return (time->ToUtc() + clockError.value_or(TimeSpan())).ToLocal();
}

Task<JsonDocument> GameApiClient::Send(Request request) {
  if (request.Attempts == 1) return SendOnce(std::move(request));
  const int attempts = request.Attempts;
  return PerseveringRequestTask::Run(
      *this, [this, request = std::move(request)] { return SendOnce(request); }, attempts);
}

Task<GameApiClient::Settled> GameApiClient::Settle(std::string source, Request request) {
  const Moment asked = Moment::Now();
  try {
    const JsonDocument answer = co_await Send(std::move(request));
    settledAt = Moment::Now();
    // The reason is named only now, so that no refresh meanwhile uses it up.
    auto& analytics = GameServices::GetService<VirtualOffersAndTransactionsAnalytics>();
    analytics.SetLastTransactionSource(source);
    Dispatch(InventoryAndCurrenciesSignal{answer, asked});
    analytics.SetLastTransactionSource("");
    co_return answer;
  } catch (const RequestFailureException& failure) {
    KvDebug::LogInfo(Format("[{0}] StatusCode={1} {2}", source, failure.StatusCode, failure.RequestMessage));
    co_return std::unexpected(failure);
  }
}

Task<JsonDocument> GameApiClient::GetProfile() {
  for (;;) {
    const Moment asked = Moment::Now();
    const JsonDocument profile = co_await Call(GetMe);
    if (asked < settledAt) continue;  // what was bought meanwhile may be missing in it
    Dispatch(GetProfileResponseSignal{profile, asked});
    co_return profile;
  }
}

Task<ProfileInfo> GameApiClient::GetProfileInfo() { return Call(GetProfileRow); }

Task<> GameApiClient::PostProfileInfo(std::string name, std::string pictureUrl) {
  return Call(PostProfileRow, JsonObject("alias", name, "picture", pictureUrl, "avatarFrame", ""));
}

Task<> GameApiClient::PostProfile(ProfileInfo info) { return Call(PostProfileRow, ToJson(info)); }

Task<JsonDocument> GameApiClient::GetConfigJson() { return Call(GetConfigs); }

Task<RewardResponse> GameApiClient::ClaimVideoDailyAdReward() { return Call(ClaimDailyVideo, "{}"); }

Task<> GameApiClient::ClaimVideoAdReward() {
  if (!co_await TryClaimVideoAdReward())
    GameServices::GetService<RouterService>().OpenRouter(RoutingSource::Disconnected);
}

Task<bool> GameApiClient::TryClaimVideoAdReward() {
  bool hasFailed = false;
  try {
    co_await Call(ClaimVideo, "{}");
  } catch (const RequestFailureException&) {
    hasFailed = true;
  }
  KvPlayerPrefs::Set(PlayerPrefsConstants::SHOULD_RETRY_CLAIM_AD_REWARD, hasFailed);
  co_return !hasFailed;
}

}  // namespace Gavelon
