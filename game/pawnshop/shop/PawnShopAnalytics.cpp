/*
 * Sends one analytics event for each placement, sale, refusal or negotiation of a stack. Every
 * method first looks the item up with FindItem and returns without an event when there is none,
 * then builds its parameters from the record it was given and passes them to KvAnalytics. The two
 * older events share OlderParameters and append their own. Whether a value goes out as text or as
 * a number is part of the event, so keep each std::to_string as it is.
 */
#include "game/pawnshop/shop/PawnShopAnalytics.h"

#include <algorithm>
#include <string>

#include "engine/core/Clock.h"
#include "engine/data/Enum.h"
#include "framework/core/analytics/KvAnalytics.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/signals/GameServices.h"
#include "game/core/api/ServerClock.h"
#include "game/core/config/RarityConfig.h"
#include "game/core/items/ItemConfig.h"
#include "game/core/items/ItemPriceCalculator.h"

namespace Gavelon {

namespace {

// Returns null for an unknown id, after logging it. Callers must check before they read the item.
// The configuration belongs to the repository.
const ItemConfig* FindItem(const std::string& id) {
  const ItemConfig* item = GameServices::GetService<ItemRepository>().GetConfig(id);
  if (!item) KvDebug::LogWarning("[PawnShopAnalytics] There is no item " + id);
  return item;
}

// The reports receive the enumerator's own name, such as "WORN", so renaming an enumerator changes
// the reported value.
std::string NameOf(auto value) { return std::string(EnumName(value)); }

// Integer division drops the remainder: 100 for 3 pieces is 33 each. A quantity of 0 counts as 1,
// which avoids a division by zero.
int OfferOfOne(const SellTimerStatus& timer) { return timer.OfferValue / std::max(1, timer.Quantity); }

}  // namespace

void PawnShopAnalytics::LogItemPlaced(const ItemSellingStatus& stack) {
  const ItemConfig* item = FindItem(stack.Id);
  if (!item) return;
  // This is the price of one piece in its condition, sent as a number. The other events send the
  // item's configured price as text, whatever its condition.
  const int price = GameServices::GetService<ItemPriceCalculator>().CalculateItemPrice(stack.Id, stack.State);
  KvAnalytics::Instance().SendEvent("pawn_item_placed",
                                    {{"item_value", price},
                                     {"item_id", item->Id},
                                     {"item_state", NameOf(stack.State)},
                                     {"time_to_sale", item->pawnTimerSeconds},
                                     {"amount", stack.Quantity},
                                     {"shelf_type", stack.SlotType == SlotTypes::Temporary ? "ads" : "common"}});
}

void PawnShopAnalytics::LogItemSoldV2(const SellTimerStatus& timer, int trophiesEarned) {
  const ItemConfig* item = FindItem(timer.ItemId);
  if (!item) return;
  const RarityConfig* rarity = GameServices::GetService<RarityRepository>().GetConfig(item->Rarity);
  // The base is what a single piece earns, even for a larger stack, and the rest is reported as
  // the bonus: 3 trophies at 1 a piece make a base of 1 and a bonus of 2. Without a rarity the
  // base is 0 and everything is bonus.
  const int trophiesOfOne = rarity ? rarity->sellTrophies : 0;
  // The time to collect runs from PawnTime, which is converted to UTC to match the clock it is
  // subtracted from. One renewed offer is enough to make the sale a "Roulette" one.
  KvAnalytics::Instance().SendEvent(
      "pawn_item_sold_v2", {{"item_value", std::to_string(item->Price)},
                            {"offer_profit", OfferOfOne(timer)},
                            {"offers_refused", timer.OffersRefused},
                            {"item_transaction_id", timer.TimerId},
                            {"sale_type", timer.NextOfferCount > 0 ? "Roulette" : "Normal"},
                            {"item_id", item->Id},
                            {"time_to_collect", (System<Clock>().UtcNow() - timer.PawnTime.ToUtc()).TotalSeconds()},
                            {"item_state", NameOf(timer.ItemState)},
                            {"customer_id", timer.CustomerId},
                            {"base_xp_amount", trophiesOfOne},
                            {"bonus_xp_amount", trophiesEarned - trophiesOfOne}});
}

void PawnShopAnalytics::LogPawnShopNegotiation(const SellTimerStatus& timer, NegotiationResult result) {
  const ItemConfig* item = FindItem(timer.ItemId);
  if (!item) return;
  // The last offer is reported for the whole stack here, not divided by OfferOfOne as in the
  // sales.
  KvAnalytics::Instance().SendEvent("customer_negotiation", {{"customer_id", timer.CustomerId},
                                                             {"item_transaction_id", timer.TimerId},
                                                             {"negotiation_result", NameOf(result)},
                                                             {"item_id", item->Id},
                                                             {"item_value", std::to_string(item->Price)},
                                                             {"last_customer_offer", timer.OfferValue},
                                                             {"roulette_spin", timer.NextOfferCount},
                                                             {"energy_spent", timer.RenewEnergySpent},
                                                             {"hc_spent", timer.RenewHCSpent}});
}

// The parameters that both older events start with.
static IAnalytics::Parameters OlderParameters(const ItemConfig& item, const SellTimerStatus& timer) {
  // The time to collect is worked out from the end of the timer: the seconds since then plus the
  // item's configured selling time. A timer that ended 30 seconds ago for an item of 20 seconds
  // gives 50. PawnTime plays no part in it.
  return {{"item_value", std::to_string(item.Price)},
          {"item_id", item.Id},
          {"item_state", NameOf(timer.ItemState)},
          {"time_to_sale", item.pawnTimerSeconds},
          {"time_to_collect", (System<ServerClock>().UtcNow() - timer.TimerEnd).TotalSeconds() + item.pawnTimerSeconds},
          {"amount", timer.Quantity},
          {"offer_profit", OfferOfOne(timer)}};
}

void PawnShopAnalytics::LogItemSold(const SellTimerStatus& timer) {
  const ItemConfig* item = FindItem(timer.ItemId);
  if (!item) return;
  IAnalytics::Parameters parameters = OlderParameters(*item, timer);
  // Only the sale reports this count; LogOfferRefused sends the same parameters without it.
  parameters.emplace_back("offers_refused", timer.OffersRefused);
  parameters.emplace_back("fast_offer", timer.FastOffer);
  parameters.emplace_back("fast_offer_cost", timer.BestOfferCost);
  KvAnalytics::Instance().SendEvent("pawn_item_sold", parameters);
}

void PawnShopAnalytics::LogOfferRefused(const SellTimerStatus& timer) {
  const ItemConfig* item = FindItem(timer.ItemId);
  if (!item) return;
  IAnalytics::Parameters parameters = OlderParameters(*item, timer);
  parameters.emplace_back("fast_offer", timer.FastOffer);
  parameters.emplace_back("fast_offer_cost", timer.BestOfferCost);
  KvAnalytics::Instance().SendEvent("offer_refused", parameters);
}

}  // namespace Gavelon
