#pragma once

#include <expected>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

#include "engine/core/Event.h"
#include "engine/core/Owner.h"
#include "engine/core/Runtime.h"
#include "engine/data/Encoding.h"
#include "engine/data/Format.h"
#include "engine/data/Random.h"
#include "engine/data/Record.h"
#include "game/core/api/ApiRecords.h"
#include "game/core/api/EarnedClaims.h"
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

// The body of a request. A caller gives it a key to send it again later, perhaps in another run of the game: a payment,
// the reward of a video. All other requests get theirs from the client.
struct RequestBody {
  RequestBody() = default;
  RequestBody(std::string text, std::string key = {}) : Text(std::move(text)), Key(std::move(key)) {}
  RequestBody(const char* text) : Text(text) {}
  RequestBody(const EarnedClaim& claim) : Text(claim.Body), Key(claim.Key), FirstSentAt(claim.NotedAt) {}

  std::string Text;
  std::string Key;  // a GUID
  // For a transaction that can be made again: what the player sees of it when they tap, such as how often the wheel has
  // turned. As long as that is the same, another tap repeats a transaction that got no answer.
  std::string Seen;
  // A key may have been sent in an earlier run. The balances in the response are then old.
  LogicalTime FirstSentAt = Key.empty() ? LogicalTime::Now() : LogicalTime();
};

// The REST client of the game services.
//
//   const PawnShopResponse shop = co_await api.Call(RefuseOffer, "{}", timerId);
//
//   const auto sale = co_await api.Transact("haul", Move, JsonObject("items", moves, "ads", false));
//   if (!sale) KvDebug::LogError(sale.error().Describe("HaulModel"));
//
// docs/requests.md says which function to call for what. Rules:
// - A call that fails throws a RequestFailureException. So does a 200 whose body is not JSON, such as the login page of
//   a network; only a GameCall<void> accepts an empty one. JSON that doesn't fit the record throws a JsonError.
// - RequiredUpdateException and ServerMaintenanceException are thrown after their signals, which open the router: let
//   them propagate.
// - A call belongs to the game user who started it. Once another has logged in, it fails with 401. So does a POST whose
//   response arrives later, so that nothing is shown to the wrong player.
// - Each POST and PUT has a key, in the header "Idempotency-Key", which all of its attempts share. A server that knows
//   the key has carried the request out already, and sends the first response again. So nothing is charged twice.
class GameApiClient : public Owner {
 public:
  template <class Response, class... Ids>
  Task<Response> Call(const GameCall<Response>& call, RequestBody body = {}, const Ids&... ids) {
    return Deserialize<Response>(Send(MakeRequest(call, std::move(body), ids...)));
  }

  // A call that changes the player's balances or items: a purchase, a sale, a claim. `source` names it in the
  // analytics. The caches have the new balances and items before the caller resumes. A RequestFailureException is
  // returned, not thrown or logged, also for JSON that doesn't fit the record.
  //
  // If the failure MayBeProcessed(), the caches are stale, and the same call again is the same transaction: it gets the
  // same key. That ends when the player can see that it has worked: RequestBody::Seen is another, or CurrencyModel::Buy
  // calls Forget().
  template <class Response, class... Ids>
  Task<std::expected<Response, RequestFailureException>> Transact(std::string source, const GameCall<Response>& call,
                                                                  RequestBody body = "{}", const Ids&... ids) {
    const auto request = MakeRequest(call, std::move(body), ids...);
    return DeserializeOrFailure<Response>(SendTransaction(std::move(source), request), request);
  }

  // Transact() for what the player has earned already, such as by watching a video. The claim is kept on the device
  // from before its first attempt until the server has answered it.
  template <class Response>
  Task<std::expected<Response, RequestFailureException>> Claim(std::string source, GameCall<Response> call,
                                                               std::string body) {
    const EarnedClaim claim = EarnedClaims::Note(call.Path, std::move(body));
    auto response = co_await Transact(std::move(source), call, claim);
    if (response || response.error().IsRefusal()) EarnedClaims::Settle(claim);
    co_return response;
  }
  // Sends the claims again that got no answer, perhaps in an earlier run. The loading sequence calls it. So does the
  // client, a minute after a transaction that got no clear answer, if it CanRepeat().
  Task<> RepeatClaims();
  Event<> OnRepeat;  // raised at that moment: request again what else the player is owed

  // Call this when the player can see that an unanswered transaction has worked: the same call again is a new one.
  void Forget(const std::string& unansweredKey);

  // Whether a transaction can be repeated without harm. Otherwise a second one might charge again, or open another
  // chest.
  bool CanRepeat() const { return knowsKeys; }

  // GET /me: everything about the player. The caches receive the response as a GetProfileResponseSignal.
  Task<JsonDocument> GetProfile();

  Task<ProfileInfo> GetProfileInfo();
  Task<> PostProfileInfo(std::string name, std::string pictureUrl);
  Task<> PostProfile(ProfileInfo info);

  Task<JsonDocument> GetConfigJson();

  // Claims the reward of a watched video. After a failure, this opens the router, whose loading sequence repeats the
  // claim with the second function.
  Task<> ClaimVideoAdReward();
  Task<bool> TryClaimVideoAdReward();
  Task<RewardResponse> ClaimVideoDailyAdReward();  // updates the caches as Transact() does, but throws

  // For a task that waits before it starts its call: note the user first, and check after the wait. The check throws
  // the same 401 as a retry does.
  static std::string SignedInUser();
  static void RequireSameUser(const std::string& user);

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
    std::string OwnKey;  // the caller's
    std::string Seen;
    std::string Key = OwnKey.empty() ? Random().Guid() : OwnKey;
    std::string User = SignedInUser();
    LogicalTime FirstSentAt;
    bool IsKeyKnown = false;       // to the server or proxy that has responded last
    bool HasLostResponse = false;  // an attempt may have been carried out, and got no clear answer

    std::string Id() const { return User + " " + Method + " " + Path + " " + OwnKey + "\n" + Seen + "\n" + Body; }
  };
  // A transaction of which nobody knows whether it was carried out.
  struct Unanswered {
    std::string Key;
    LogicalTime FirstSentAt;
  };
  using TransactionResult = std::expected<JsonDocument, RequestFailureException>;

  // Ids may come from outside: encoding keeps each within its segment of the path.
  template <class Response, class... Ids>
  std::shared_ptr<Request> MakeRequest(const GameCall<Response>& call, RequestBody body, const Ids&... ids) {
    return std::make_shared<Request>(Request{.Method = std::string(call.Method),
                                             .Path = Format(call.Path, PercentEncode(ids)...),
                                             .Body = std::move(body.Text),
                                             .Events = call.Events,
                                             .Attempts = call.Attempts,
                                             .ResponseMayBeEmpty = std::is_void_v<Response>,
                                             .OwnKey = std::move(body.Key),
                                             .Seen = std::move(body.Seen),
                                             .FirstSentAt = body.FirstSentAt});
  }

  Task<bool> TryClaim(EarnedClaim claim);
  static void OnGranted(const EarnedClaim& claim);
  Task<JsonDocument> Send(std::shared_ptr<Request> request);
  Task<JsonDocument> SendOnce(std::shared_ptr<Request> request);
  Task<JsonDocument> Exchange(std::shared_ptr<Request> request);
  Task<TransactionResult> SendTransaction(std::string source, std::shared_ptr<Request> request);
  Task<> RepeatLater();
  void PublishTransaction(const std::string& source, const JsonDocument& response, LogicalTime sentAt);
  RequestFailureException OnUnreadableTransaction(const Request& request, const JsonError& error);
  static void ReadServerTime(const HttpResponse& response);

  template <class Response>
  Task<Response> Deserialize(Task<JsonDocument> sending) {
    const JsonDocument document = co_await std::move(sending);
    co_return ReadAs<Response>(document);
  }
  template <class Response>
  Task<std::expected<Response, RequestFailureException>> DeserializeOrFailure(Task<TransactionResult> sending,
                                                                              std::shared_ptr<Request> request) {
    const TransactionResult result = co_await std::move(sending);
    if (!result) co_return std::unexpected(result.error());
    try {
      if constexpr (std::is_void_v<Response>)
        co_return {};
      else
        co_return ReadAs<Response>(*result);
    } catch (const JsonError& error) {
      co_return std::unexpected(OnUnreadableTransaction(*request, error));
    }
  }

  template <class Response>
  static Response ReadAs(const JsonDocument& document) {
    if constexpr (std::is_same_v<Response, JsonDocument>)
      return document;
    else if constexpr (!std::is_void_v<Response>)
      return FromJson<Response>(document.Root());
  }

  std::map<std::string, Unanswered> unanswered;  // by Request::Id()
  Task<> repeating, claiming;                    // see RepeatLater()
  bool knowsKeys = false;                        // whether the last successful response had the server's key header
  LogicalTime lastTransactionReceivedAt;
  LogicalTime lastProfileSentAt;  // of the newest GetProfileResponseSignal
};

}  // namespace Gavelon
