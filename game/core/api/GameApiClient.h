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
#include "game/core/api/Moment.h"
#include "game/core/api/RequestFailure.h"

namespace Gavelon {

// One operation of the game services, as a row. Features keep theirs beside their own client.
//
//   constexpr GameCall<PawnShopResponse> RefuseOffer = {.Method = "POST",
//                                                       .Path = "/pawnshop/{0}/actions/refusePawnOffer",
//                                                       .Events = GameApiAnalytics::ClaimItem,
//                                                       .Attempts = 3};
template <class Answer = JsonDocument>  // a described record, the whole document, or void
struct GameCall {
  std::string_view Method = "GET";
  std::string_view Path;  // below the game services, with {0}, {1} ... for ids
  GameApiEvents Events = {};
  int Attempts = 1;  // see PerseveringRequestTask
};

// The game's road to its services.
//
//   const PawnShopResponse shop = co_await api.Call(RefuseOffer, "{}", timerId);
//
//   const auto answer = co_await api.Transact("EnergyPurchase", PurchaseEnergy, JsonObject("id", packId));
//   if (!answer) co_return answer.error().Says(ServerError::NotEnoughCurrency) ? NotEnoughCurrency : Unknown;
//
// Rules:
// - A call that fails throws a RequestFailureException; an answer that isn't what was asked for, a JsonError.
// - RequiredUpdateException and ServerMaintenanceException come after their signals, which open the router: let them
//   pass.
// - Calls end with the game, not with the screen that asked.
class GameApiClient : public Owner {
 public:
  template <class Answer, class... Ids>
  Task<Answer> Call(const GameCall<Answer>& call, std::string body = {}, const Ids&... ids) {
    return Read<Answer>(Send(RequestOf(call, std::move(body), ids...)));
  }

  // A purchase, a sale, a claim: whatever changes what the player has. The source names the reason of the change in the
  // analytics. The new balances and items reach the game's caches before the caller goes on; a refusal is a result.
  template <class Answer, class... Ids>
  Task<std::expected<Answer, RequestFailureException>> Transact(std::string source, const GameCall<Answer>& call,
                                                                std::string body = "{}", const Ids&... ids) {
    return ReadExpected<Answer>(Settle(std::move(source), RequestOf(call, std::move(body), ids...)));
  }

  // GET /me: everything about the player. Who keeps a part of it hears of the answer by GetProfileResponseSignal.
  Task<JsonDocument> GetProfile();

  Task<ProfileInfo> GetProfileInfo();
  Task<> PostProfileInfo(std::string name, std::string pictureUrl);
  Task<> PostProfile(ProfileInfo info);

  Task<JsonDocument> GetConfigJson();

  // The reward of a watched video. One that can't be claimed now sends the player to the router, and is claimed again
  // while the game loads: the second call only says whether it was.
  Task<> ClaimVideoAdReward();
  Task<bool> TryClaimVideoAdReward();
  Task<RewardResponse> ClaimVideoDailyAdReward();

  // A time that the game services have told, by this device's clock, which may be wrong. Nothing when it isn't a time.
  std::optional<DateTime> ToLocalTime(std::string_view serverTime) const;

  // What a finished request of any game server has brought; fails as a call does.
  static JsonDocument TakeAnswer(const HttpResponse& response, const GameApiEvents& events = {});

 private:
  struct Request {
    std::string Method;
    std::string Path;
    std::string Body;
    GameApiEvents Events;
    int Attempts;
  };
  using Settled = std::expected<JsonDocument, RequestFailureException>;

  // Ids may come from outside: they stay within their part of the path.
  template <class Answer, class... Ids>
  static Request RequestOf(const GameCall<Answer>& call, std::string body, const Ids&... ids) {
    return {std::string(call.Method), Format(call.Path, PercentEncode(ids)...), std::move(body), call.Events,
            call.Attempts};
  }

  Task<JsonDocument> Send(Request request);
  Task<JsonDocument> SendOnce(Request request);
  Task<Settled> Settle(std::string source, Request request);
  void ReadServerTime(const HttpResponse& answer);

  template <class Answer>
  Task<Answer> Read(Task<JsonDocument> answer) {
    const JsonDocument document = co_await std::move(answer);
    co_return ReadAs<Answer>(document);
  }
  template <class Answer>
  Task<std::expected<Answer, RequestFailureException>> ReadExpected(Task<Settled> answer) {
    const Settled settled = co_await std::move(answer);
    if (!settled) co_return std::unexpected(settled.error());
    co_return ReadAs<Answer>(*settled);
  }

  template <class Answer>
  static Answer ReadAs(const JsonDocument& document) {
    if constexpr (std::is_same_v<Answer, JsonDocument>) {
      return document;
    } else if constexpr (!std::is_void_v<Answer>) {
      if (!document) throw JsonError(document.Error());
      return FromJson<Answer>(document.Root());
    }
  }

  Moment settledAt;                    // the last transaction
  std::optional<TimeSpan> clockError;  // how far this device's clock is ahead of the server's
};

}  // namespace Gavelon
