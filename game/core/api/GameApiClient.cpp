#include "game/core/api/GameApiClient.h"

#include <algorithm>
#include <tuple>

#include "engine/core/Console.h"
#include "engine/core/Runtime.h"
#include "engine/core/Scenes.h"
#include "engine/core/Waits.h"
#include "engine/data/Random.h"
#include "engine/data/Text.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "framework/core/web/ApiCall.h"
#include "framework/services/identity/IAuthProvider.h"
#include "game/core/api/Endpoints.h"
#include "game/core/api/PerseveringRequestTask.h"
#include "game/core/api/RequestHeader.h"
#include "game/core/api/RequestSignals.h"
#include "game/core/api/ServerClock.h"
#include "game/core/constants/PlayerPrefsConstants.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/router/RouterService.h"

namespace Gavelon {

namespace {

constexpr std::string_view KeyHeader = "Idempotency-Key";
constexpr int RepeatableAttempts = 4;  // for a call with one attempt, if the server knows the keys

constexpr GameCall<> GetMe = {.Path = "/me"};
constexpr GameCall<ProfileInfo> GetProfileRow = {.Path = "/profile", .Events = GameApiAnalytics::GetProfileInfo};
constexpr GameCall<void> PostProfileRow = {
    .Method = "POST", .Path = "/profile", .Events = GameApiAnalytics::PostProfileInfo};
constexpr GameCall<void> PostWholeProfileRow = {
    .Method = "POST", .Path = "/profile", .Events = GameApiAnalytics::PostProfileInfo, .Attempts = 5};
constexpr GameCall<> GetConfigs = {.Path = "/configs", .Events = GameApiAnalytics::ConfigsDownload};
constexpr GameCall<void> ClaimVideo = {.Method = "POST", .Path = "/ads/rewarded", .Attempts = 5};
constexpr GameCall<RewardResponse> ClaimDailyVideo = {
    .Method = "POST", .Path = "/ads/daily-rewarded", .Events = GameApiAnalytics::PostClaimDailyAdReward};

template <class T>
void Dispatch(const T& signal) {
  GameServices::GetService<SignalDispatcher>().Dispatch(signal);
}

// Detects the two server states that stop the whole game.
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

[[noreturn]] void Fail(const HttpResponse& response, const GameApiEvents& events) {
  GameApiAnalytics::LogFailure(events, response);
  throw RequestFailureException(response);
}

}  // namespace

JsonDocument GameApiClient::ParseResponse(const HttpResponse& response, const GameApiEvents& events, bool mayBeEmpty) {
  ValidateRequest(response);
  if (!response.HasSucceeded()) Fail(response, events);
  JsonDocument document(response.Body);
  const bool isEmptyOnPurpose = response.Body.empty() && mayBeEmpty;
  // The body stays out of logs and analytics: it may be half of a real response, with personal data in it.
  if (!document.Error().empty() && !isEmptyOnPurpose)
    Fail({.Status = response.Status, .Error = "The response is not JSON"}, events);
  GameApiAnalytics::LogSuccess(events);
  return document;
}

std::string GameApiClient::SignedInUser() { return KvApp::Auth().GetGameUserId(); }

void GameApiClient::RequireSameUser(const std::string& user) {
  if (user.empty() || user == SignedInUser()) return;
  RequestFailureException failure({.Status = 401, .Error = "Another game user has logged in"});
  failure.IsOfAnotherUser = true;
  throw failure;
}

Task<JsonDocument> GameApiClient::SendOnce(std::shared_ptr<Request> request) {
  try {
    co_return co_await Exchange(request);
  } catch (RequestFailureException failure) {
    // A server that knows the keys refuses only what it hasn't carried out. Any other may refuse the second attempt
    // because the first one has taken the coins.
    const bool isRefused = request->IsKeyKnown && failure.IsRefusal();
    if (request->HasLostResponse && !isRefused) failure.UnansweredKey = request->Key;
    throw failure;
  }
}

Task<JsonDocument> GameApiClient::Exchange(std::shared_ptr<Request> request) {
  const bool isChange = request->Method != "GET";
  const std::string group = GetGameConfigGroup();
  std::vector<HttpHeader> headers = {{"abtestgroup", group.empty() ? "DEFAULT" : group}};
  for (HttpHeader& header : co_await GetRequestHeader()) headers.push_back(std::move(header));
  if (isChange) headers.push_back({std::string(KeyHeader), '"' + request->Key + '"'});
  RequireSameUser(request->User);
  const bool hadLostResponse = std::exchange(request->HasLostResponse, isChange);
  const HttpResponse response = co_await CallApi({.Method = request->Method,
                                                  .Url = Endpoints::GetApiEndPoint() + request->Path,
                                                  .Headers = std::move(headers),
                                                  .Body = request->Body,
                                                  .Timeout = isChange ? 30 : 15});
  if (RequestFailureException(response).WasNotCarriedOut()) request->HasLostResponse = hadLostResponse;
  ReadServerTime(response);
  if (isChange && response.HasSucceeded()) RequireSameUser(request->User);  // it may be for a player who has left
  request->IsKeyKnown = response.Header(KeyHeader).has_value();
  // Only the header can show that an empty response is the server's, and not that of a proxy or a login page.
  const bool isServers = request->IsKeyKnown || !knowsKeys;
  const bool mayBeEmpty = isServers && (request->ResponseMayBeEmpty || response.Status == 204);
  const JsonDocument document = ParseResponse(response, request->Events, mayBeEmpty);
  knowsKeys = request->IsKeyKnown;
  co_return document;
}

void GameApiClient::ReadServerTime(const HttpResponse& response) {
  auto& clock = System<ServerClock>();
  if (const auto date = DateTime::Parse(response.Header("X-Corvane-ISO-Date").value_or("")))
    clock.Set(*date);
  else if (!response.IsNetworkError() && !clock.IsSet())
    LogError("Server date is null!");
}

Task<JsonDocument> GameApiClient::Send(std::shared_ptr<Request> request) {
  return PerseveringRequestTask::Run(*this, [this, request] { return SendOnce(request); }, request->Attempts);
}

// A request that is stuck in the network, or in an overloaded server, can be carried out after its last time-out.
static Task<> InvalidateLater(Ref<GameApiClient>) {
  co_await RealSeconds(60);
  Dispatch(InvalidateInventoryAndCurrenciesSignal{});
}

// Requests again what the player is owed. If that fails, another minute begins. A match is left alone, because the
// loading sequence after it repeats everything.
Task<> GameApiClient::RepeatLater() {
  co_await RealSeconds(60);
  if (!CanRepeat() || System<Scenes>().IsLoaded(SceneNameConstants::GameMain)) co_return;
  if (!claiming.IsRunning()) claiming = RepeatClaims();
  OnRepeat();
}

// A second tap gets the key of the first one, as long as that has no answer.
Task<GameApiClient::TransactionResult> GameApiClient::SendTransaction(std::string source,
                                                                      std::shared_ptr<Request> request) {
  const Unanswered& first = unanswered.try_emplace(request->Id(), request->Key, request->FirstSentAt).first->second;
  std::tie(request->Key, request->FirstSentAt) = std::tie(first.Key, first.FirstSentAt);
  if (knowsKeys && request->Attempts == 1) request->Attempts = RepeatableAttempts;
  try {
    const JsonDocument response = co_await Send(request);
    unanswered.erase(request->Id());
    PublishTransaction(source, response, request->FirstSentAt);
    co_return response;
  } catch (const RequestFailureException& failure) {
    if (failure.MayBeProcessed())
      InvalidateLater(*this);
    else
      unanswered.erase(request->Id());
    if (!failure.IsRefusal() && !repeating.IsRunning()) repeating = RepeatLater();
    if (request->HasLostResponse) Dispatch(InvalidateInventoryAndCurrenciesSignal{});
    co_return std::unexpected(failure);
  } catch (const ServerStateException&) {
    unanswered.erase(request->Id());  // the loading sequence reads its outcome before the player can tap again
    throw;
  }
}

void GameApiClient::PublishTransaction(const std::string& source, const JsonDocument& response, LogicalTime sentAt) {
  // The server may have processed overlapping transactions in either order, so neither response is surely the newer.
  const bool overlapsAnother = sentAt < std::exchange(lastTransactionReceivedAt, LogicalTime::Now());
  if (overlapsAnother) Dispatch(InvalidateInventoryAndCurrenciesSignal{});
  Dispatch(InventoryAndCurrenciesSignal{response, sentAt, source});
}

// The server has processed it, and nobody knows with which result.
RequestFailureException GameApiClient::OnUnreadableTransaction(const Request& request, const JsonError& error) {
  unanswered.try_emplace(request.Id(), request.Key, request.FirstSentAt);
  Dispatch(InvalidateInventoryAndCurrenciesSignal{});
  RequestFailureException failure({.Status = 200, .Body = error.what()});
  failure.UnansweredKey = request.Key;
  return failure;
}

void GameApiClient::Forget(const std::string& unansweredKey) {
  std::erase_if(unanswered, [&](const auto& entry) { return entry.second.Key == unansweredKey; });
}

Task<JsonDocument> GameApiClient::GetProfile() {
  for (;;) {
    const LogicalTime sentAt = LogicalTime::Now();
    const JsonDocument profile = co_await Call(GetMe);
    if (sentAt < lastTransactionReceivedAt) continue;   // the response may lack what was bought meanwhile
    if (sentAt < lastProfileSentAt) co_return profile;  // the caches have a newer response
    lastProfileSentAt = sentAt;
    Dispatch(GetProfileResponseSignal{profile, sentAt});
    co_return profile;
  }
}

Task<ProfileInfo> GameApiClient::GetProfileInfo() { return Call(GetProfileRow); }

// A name from a social network can be anything, and a refusal of the first profile would lock the player out.
static std::string AcceptableName(std::string_view name) {
  constexpr std::size_t maxLength = 40;
  std::u32string characters = ToCharacters(name).substr(0, maxLength);
  std::ranges::replace_if(characters, IsControlCharacter, U' ');
  return FromCharacters(characters);
}

Task<> GameApiClient::PostProfileInfo(std::string name, std::string pictureUrl) {
  return Call(PostProfileRow, JsonObject("alias", AcceptableName(name), "picture", pictureUrl, "avatarFrame", ""));
}

Task<> GameApiClient::PostProfile(ProfileInfo info) { return Call(PostWholeProfileRow, ToJson(info)); }

Task<JsonDocument> GameApiClient::GetConfigJson() { return Call(GetConfigs); }

Task<RewardResponse> GameApiClient::ClaimVideoDailyAdReward() {
  const auto response = co_await Transact("DailyAdReward", ClaimDailyVideo);
  if (!response) throw response.error();
  co_return *response;
}

Task<> GameApiClient::ClaimVideoAdReward() {
  EarnedClaims::Note(ClaimVideo.Path, "{}");
  if (!co_await TryClaimVideoAdReward())
    GameServices::GetService<RouterService>().OpenRouter(RoutingSource::Disconnected);
}

// Also sends the claims of earlier videos that have failed.
Task<bool> GameApiClient::TryClaimVideoAdReward() {
  if (!EarnedClaims::Find(ClaimVideo.Path)) EarnedClaims::Note(ClaimVideo.Path, "{}");  // the last claim was refused
  for (const EarnedClaim& claim : EarnedClaims::OfSignedInPlayer())
    if (claim.Path == ClaimVideo.Path && !co_await TryClaim(claim)) co_return false;
  co_return true;
}

Task<bool> GameApiClient::TryClaim(EarnedClaim claim) {
  KvPlayerPrefs::Set(PlayerPrefsConstants::SHOULD_RETRY_CLAIM_AD_REWARD, true);
  try {
    co_await Call(ClaimVideo, claim);
  } catch (const RequestFailureException& failure) {
    if (failure.IsRefusal()) EarnedClaims::Settle(claim);
    if (failure.IsOfAnotherUser) KvPlayerPrefs::DeleteValue(PlayerPrefsConstants::SHOULD_RETRY_CLAIM_AD_REWARD);
    co_return false;
  }
  OnGranted(claim);
  co_return true;
}

void GameApiClient::OnGranted(const EarnedClaim& claim) {
  EarnedClaims::Settle(claim);
  if (claim.Path == ClaimVideo.Path) KvPlayerPrefs::Set(PlayerPrefsConstants::SHOULD_RETRY_CLAIM_AD_REWARD, false);
}

Task<> GameApiClient::RepeatClaims() try {
  for (const EarnedClaim& claim : EarnedClaims::OfSignedInPlayer()) {
    if (!claim.Chest.empty()) continue;  // the lobby reveals it
    if (claim.GameUserId != SignedInUser()) co_return;
    const GameCall<> call = {.Method = "POST", .Path = claim.Path};
    const auto response = co_await Transact("", call, claim);
    if (response) {
      OnGranted(claim);
      Dispatch(InvalidateInventoryAndCurrenciesSignal{});  // no screen waits for the reward: the top bar shows it
    } else if (response.error().IsRefusal()) {
      EarnedClaims::Settle(claim);
    }
  }
} catch (const ServerStateException&) {  // the router shows it
}

}  // namespace Gavelon
