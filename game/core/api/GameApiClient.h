#pragma once

#include <expected>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

#include "engine/core/Owner.h"
#include "engine/data/DateTime.h"
#include "engine/data/Encoding.h"
#include "engine/data/Format.h"
#include "engine/data/Record.h"
#include "game/core/api/ApiRecords.h"
#include "game/core/api/GameApiAnalytics.h"
#include "game/core/api/LogicalTime.h"
#include "game/core/api/RequestFailure.h"

namespace Gavelon {

// Describes one operation of the game services. Each feature defines its calls beside its own model.
//
//   constexpr GameCall<PawnShopResponse> RefuseOffer = {.Method = "POST",
//                                                       .Path = "/pawnshop/{0}/actions/refusePawnOffer",
//                                                       .Events = GameApiAnalytics::ClaimItem,
//                                                       .Attempts = 3};
template <class Response = JsonDocument>  // a described record, the whole document, or void
struct GameCall {
  std::string_view Method = "GET";
  std::string_view Path;  // relative to the API's base address, with {0}, {1} ... for ids
  GameApiEvents Events = {};
  int Attempts = 1;  // see PerseveringRequestTask
};

// The REST client of the game services.
//
//   const PawnShopResponse shop = co_await api.Call(RefuseOffer, "{}", timerId);
//
//   const auto result = co_await api.Transact("EnergyPurchase", PurchaseEnergy, JsonObject("id", packId));
//   if (result) co_return NoError;
//   KvDebug::Log(result.error().Describe("EnergyModel"));
//   co_return result.error().HasErrorCode(ServerError::NotEnoughCurrency) ? NotEnoughCurrency : Unknown;
//
// Rules:
// - A call that fails throws a RequestFailureException. So does a 200 whose body is not JSON, such as the login page of
//   a network; only a GameCall<void> accepts an empty one. JSON that doesn't fit the record throws a JsonError.
// - RequiredUpdateException and ServerMaintenanceException are thrown after their signals, which open the router: let
//   them propagate.
// - A call belongs to the game user who started it. Once another has logged in, its next attempt fails with 401.
// - The client owns its calls: they go on when the screen that started them closes.
class GameApiClient : public Owner {
 public:
  template <class Response, class... Ids>
  Task<Response> Call(const GameCall<Response>& call, std::string body = {}, const Ids&... ids) {
    return Deserialize<Response>(Send(MakeRequest(call, std::move(body), ids...)));
  }

  // A call that changes the player's balances or items: a purchase, a sale, a claim. `source` names it in the
  // analytics. The caches have the new balances and items before the caller resumes. A RequestFailureException is
  // returned, not thrown or logged, also for JSON that doesn't fit the record. If the server may have processed the
  // request all the same, the caches are stale.
  template <class Response, class... Ids>
  Task<std::expected<Response, RequestFailureException>> Transact(std::string source, const GameCall<Response>& call,
                                                                  std::string body = "{}", const Ids&... ids) {
    return DeserializeOrFailure<Response>(
        SendTransaction(std::move(source), MakeRequest(call, std::move(body), ids...)));
  }

  // GET /me: everything about the player. The caches receive the response as a GetProfileResponseSignal.
  Task<JsonDocument> GetProfile();

  Task<ProfileInfo> GetProfileInfo();
  Task<> PostProfileInfo(std::string name, std::string pictureUrl);
  Task<> PostProfile(ProfileInfo info);

  Task<JsonDocument> GetConfigJson();

  // Claims the reward of a watched video. After a failure, the next loading sequence repeats the claim. The first
  // function then opens the router; the second only returns false.
  Task<> ClaimVideoAdReward();
  Task<bool> TryClaimVideoAdReward();
  Task<RewardResponse> ClaimVideoDailyAdReward();  // updates the caches as Transact() does, but throws

  // For a task that waits before it starts its call: note the user first, and check after the wait. The check throws
  // the same 401 as a retry does.
  static std::string SignedInUser();
  static void RequireSameUser(const std::string& user);

  // Converts a server timestamp to this device's clock, which may be wrong. Empty when the text is no timestamp.
  std::optional<DateTime> ToLocalTime(std::string_view serverTime) const;

  // The JSON of a response from any game server; throws as Call() does. For clients that send their own requests.
  static JsonDocument ParseResponse(const HttpResponse& response, const GameApiEvents& events = {},
                                    bool mayBeEmpty = false);

 private:
  struct Request {
    std::string Method;
    std::string Path;
    std::string Body;
    GameApiEvents Events;
    int Attempts;
    bool ResponseMayBeEmpty;
    std::string User = SignedInUser();
  };
  using TransactionResult = std::expected<JsonDocument, RequestFailureException>;

  // Ids may come from outside: encoding keeps each within its segment of the path.
  template <class Response, class... Ids>
  static Request MakeRequest(const GameCall<Response>& call, std::string body, const Ids&... ids) {
    return {.Method = std::string(call.Method),
            .Path = Format(call.Path, PercentEncode(ids)...),
            .Body = std::move(body),
            .Events = call.Events,
            .Attempts = call.Attempts,
            .ResponseMayBeEmpty = std::is_void_v<Response>};
  }

  Task<JsonDocument> Send(Request request);
  Task<JsonDocument> SendOnce(Request request);
  Task<TransactionResult> SendTransaction(std::string source, Request request);
  Task<JsonDocument> SendTransactionOnce(std::string source, Request request);
  void PublishTransaction(const std::string& source, const JsonDocument& response, LogicalTime sentAt);
  static RequestFailureException OnUnreadableTransaction(const JsonError& error);
  void ReadServerTime(const HttpResponse& response);

  template <class Response>
  Task<Response> Deserialize(Task<JsonDocument> sending) {
    const JsonDocument document = co_await std::move(sending);
    co_return ReadAs<Response>(document);
  }
  template <class Response>
  Task<std::expected<Response, RequestFailureException>> DeserializeOrFailure(Task<TransactionResult> sending) {
    const TransactionResult result = co_await std::move(sending);
    if (!result) co_return std::unexpected(result.error());
    try {
      if constexpr (std::is_void_v<Response>)
        co_return {};
      else
        co_return ReadAs<Response>(*result);
    } catch (const JsonError& error) {
      co_return std::unexpected(OnUnreadableTransaction(error));
    }
  }

  template <class Response>
  static Response ReadAs(const JsonDocument& document) {
    if constexpr (std::is_same_v<Response, JsonDocument>)
      return document;
    else if constexpr (!std::is_void_v<Response>)
      return FromJson<Response>(document.Root());
  }

  LogicalTime lastTransactionReceivedAt;
  LogicalTime lastProfileSentAt;       // of the newest GetProfileResponseSignal
  std::optional<TimeSpan> clockError;  // how far this device's clock is ahead of the server's
};

}  // namespace Gavelon
