/*
 * Empties the truck on request and sells extra slots for it. MoveAndSell reads the player's choice
 * and leaves the work to Move, which checks the slots, has Unload sort the truck into kept and
 * sold stacks, and credits the coins. UpgradeSlots raises haulSlotsTemporary, the count that Move
 * adds to the configured slots and then clears, and from which PriceOfSlots works out the next
 * price.
 */
#include <algorithm>
#include <cmath>

#include "engine/data/Rounding.h"
#include "localservices/Balances.h"
#include "localservices/Features.h"
#include "localservices/Items.h"

// What a player has won waits on the truck. The player keeps as many stacks as the truck has slots, and the rest is
// sold at once.

namespace LocalServices {
namespace {

std::vector<Stack> OnTruck(const Player& player) {
  std::vector<Stack> stacks;
  for (const StoredItem& item : player.storage)
    if (item.haulQuantity > 0) stacks.push_back({item.itemId, item.haulQuantity, item.state});
  return stacks;
}

// Moves the kept stacks into storage, and returns what else was on the truck.
std::vector<Stack> Unload(Player& player, const std::vector<Stack>& kept, const Content& content) {
  // The kept stacks leave the truck first, so OnTruck then finds just the rest. They come back as
  // plain storage at the end.
  for (const Stack& stack : kept) {
    RequireValidStack(stack, content);
    TakeItems(player, stack, TakeFrom::Truck);
  }
  const std::vector<Stack> rest = OnTruck(player);
  for (const Stack& stack : rest) TakeItems(player, stack, TakeFrom::Truck);
  for (const Stack& stack : kept) AddToStorage(player, stack.itemId, stack.state, stack.quantity);
  return rest;
}

struct Sale {
  int Value;  // of what was sold
  int Paid;
  double Modifier;
};

Sale Move(Player& player, const std::vector<Stack>& kept, bool withAd, const Call& call) {
  const JsonNode config = call.Content["haul"];
  // Each stack takes a slot, whatever its quantity, and the check comes before anything is moved.
  if (std::ssize(kept) > config["slotsAmount"].Int() + player.currencies.haulSlotsTemporary)
    throw Refusal(42200, "The truck has too few slots");

  const double modifier = config[withAd ? "autoSellModifierWithAds" : "autoSellModifier"].Number(1);
  const int value = ValueOf(Unload(player, kept, call.Content), call.Content);
  // The fraction of a coin is dropped: 4522 at a modifier of 1.1 is 4974.2 and pays 4974.
  const int paid = Truncate(value * modifier);
  Credit(player, "softCurrency", paid, call);
  player.currencies.haulSlotsTemporary = 0;
  return {.Value = value, .Paid = paid, .Modifier = modifier};
}

std::string MoveAndSell(Player& player, const Call& call) {
  const Sale sale = Move(player, call.Require<std::vector<Stack>>("items"), call.Require<bool>("ads"), call);
  return JsonObject("storage", player.storage, "currencies", player.currencies, "haulRawSellAmount", sale.Value,
                    "haulModifierSellAmount", sale.Paid, "haulModifierApplied", sale.Modifier);
}

// Doubles with each purchase for the same truckload.
int PriceOfSlots(const Player& player, JsonNode config) {
  // With 2 slots per purchase and a price of 8, 4 temporary slots mean 2 purchases, so the next
  // costs 8 * 4 = 32, unless the maximum is lower. The std::max keeps the divisor from being 0.
  const int purchases = player.currencies.haulSlotsTemporary / std::max(1, config["upgradeSlots"].Int());
  return Truncate(std::min(config["upgradePrice"].Int() * std::exp2(purchases), config["upgradePriceMax"].Number()));
}

std::string UpgradeSlots(Player& player, const Call& call) {
  const JsonNode config = call.Content["haul"];
  if (OnTruck(player).empty()) throw Refusal(42200, "The truck is empty");
  // The price has to be worked out before the credit, as the new slots would raise it.
  Pay(player, config["upgradePriceType"].Text(), PriceOfSlots(player, config));
  Credit(player, "haulSlotsTemporary", config["upgradeSlots"].Int(), call);
  return JsonObject("currencies", player.currencies);
}

}  // namespace

std::vector<Route> HaulRoutes() {
  return {{"POST", "/haul/move-and-sell-excess-v2", MoveAndSell, {.Body = R"({"items":[],"ads":false})"}},
          {"POST", "/haul/upgrade-slots", UpgradeSlots, {.Body = "{}"}}};
}

}  // namespace LocalServices
