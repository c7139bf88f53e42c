/*
 * Sells the offers of the store. Purchase finds the offer, lets PayFor check and charge it, and
 * grants the rewards only if nothing was refused on the way. Offers with real money skip the
 * checks of sale, rank and daily limit.
 */
#include "engine/data/Text.h"
#include "localservices/Balances.h"
#include "localservices/Features.h"

namespace LocalServices {

static bool IsRankRule(JsonNode rule) { return rule["property"].Text() == "rank"; }

static bool Holds(JsonNode rule, int rank) {
  const std::string condition = rule["condition"].Text();
  // Both bounds are included: "above" 5 and "below" 5 both hold at rank 5. An unknown condition
  // doesn't hold.
  return (condition == "above" && rank >= rule["value"].Int()) || (condition == "below" && rank <= rule["value"].Int());
}

static void RequireOnSale(JsonNode offer, int rank, DateTime now) {
  // Without a readable end date the offer doesn't expire. At the very moment of its end it is
  // still on sale.
  const auto end = DateTime::Parse(offer["endDate"].Text());
  if (!offer["active"].Bool() || (end && end->ToUtc() < now)) throw Refusal(40300, "The offer is not on sale");
  const JsonNode activate = offer["activate"], deactivate = offer["deactivate"];
  if ((IsRankRule(activate) && !Holds(activate, rank)) || (IsRankRule(deactivate) && Holds(deactivate, rank)))
    throw Refusal(40300, "The offer is not for this rank");
}

static void CountAgainstDailyLimit(Player& player, JsonNode offer, DateTime today) {
  const int limit = offer["purchaseDailyTimes"].Int();
  if (limit <= 0) return;
  DailyPurchases& purchases = player.dailyPurchases[offer["id"].Text()];
  // A new day starts again from 0. With a limit of 2, the counts 1 and 2 pass and 3 is refused.
  if (purchases.day != today) purchases = {.day = today};
  if (++purchases.count > limit) throw Refusal(40300, "The offer's daily limit is reached");
}

static void PayFor(JsonNode offer, Player& player, const Call& call) {
  const std::string priceType = offer["priceType"].Text();
  // The app store has the money, perhaps since days. The game takes it whatever the letter case.
  if (EqualsIgnoreCase(priceType, "iap")) return;
  // Checked before the price type is used as the name of a currency, so an offer can't be paid
  // with trophies, for example.
  if (priceType != "ads" && priceType != "softCurrency" && priceType != "hardCurrency")
    throw Refusal(42200, "The offer can't be paid for");
  RequireOnSale(offer, player.currencies.rank, call.Now);
  CountAgainstDailyLimit(player, offer, call.Now.Date());
  if (priceType != "ads") Pay(player, priceType, offer["price"].RequireInt());
}

static std::string Purchase(Player& player, const Call& call) {
  const JsonNode offer = Find(call.Content["storeItems"], call.Require<std::string>("storeItemId"));
  if (!offer) throw Refusal(40400, "There is no such offer");
  // Refused before PayFor, so the player isn't charged for nothing.
  if (offer["rewards"].Size() == 0) throw Refusal(42200, "The offer has no rewards");
  PayFor(offer, player, call);
  const std::vector<Reward> rewards = Grant(player, offer["rewards"], call);
  return JsonObject("rewards", rewards, "currencies", player.currencies);
}

std::vector<Route> StoreRoutes() {
  return {{.Method = "POST",
           .Path = "/purchases",
           .Handler = Purchase,
           .Example = {.Body = R"({"store":"google","storeItemId":"gems1"})"},
           .DeliversPayments = true}};
}

}  // namespace LocalServices
