/*
 * Prices stacks of items, checks them and removes them from a player's storage, with the limits
 * and factors read from the content. RequireValidStack vets what a request asks for, TakeItems
 * removes the pieces, and ValueOf and EarnTrophiesOfSale work out the proceeds. Sums are made in
 * long long and cut to the range of int at the end. Only trophies are credited here; the coins are
 * left to the caller.
 */
#include "localservices/Items.h"

#include <algorithm>
#include <limits>

#include "engine/data/Rounding.h"
#include "localservices/Balances.h"
#include "localservices/Refusal.h"

namespace LocalServices {
namespace {

// Two steps: the item names its rarity, and that name finds the record in the list of rarities.
JsonNode RarityOf(std::string_view itemId, const Content& content) {
  return Find(content["rarities"], Find(content["items"], itemId)["rarity"].Text());
}

int PriceOfOne(const Stack& stack, const Content& content) {
  const double modifier = stack.state == "OLD"   ? content["game"]["oldItemStatePriceModifier"].Number()
                          : stack.state == "NEW" ? content["game"]["newItemStatePriceModifier"].Number()
                                                 : 1;
  // Rounds the price of one piece, before the quantity comes in. An OLD item with a list price of
  // 11 is worth 6, so five are worth 30.
  return Truncate(Find(content["items"], stack.itemId)["price"].Int() * modifier);
}

int Capped(long long amount) { return static_cast<int>(std::min<long long>(amount, std::numeric_limits<int>::max())); }

}  // namespace

int StackSizeOf(std::string_view itemId, const Content& content) {
  // At least 1, so that a single piece is a valid stack whatever the content says.
  return std::max(1, RarityOf(itemId, content)["pawnStackAmount"].Int());
}

void RequireValidStack(const Stack& stack, const Content& content) {
  // Comes first, because the stack size below is looked up through the item.
  if (!Find(content["items"], stack.itemId)) throw Refusal(40400, "There is no such item");
  if (stack.state != "OLD" && stack.state != "WORN" && stack.state != "NEW")
    throw Refusal(42200, "There is no such condition");
  if (stack.quantity < 1 || stack.quantity > StackSizeOf(stack.itemId, content))
    throw Refusal(42200, "The stack has a wrong size");
}

int ValueOf(const Stack& stack, const Content& content) {
  // Widened before the multiplication, which could overflow an int.
  return Capped(static_cast<long long>(PriceOfOne(stack, content)) * stack.quantity);
}

int ValueOf(std::span<const Stack> stacks, const Content& content) {
  long long sum = 0;
  for (const Stack& stack : stacks) sum += ValueOf(stack, content);
  return Capped(sum);
}

void TakeItems(Player& player, const Stack& stack, TakeFrom place) {
  const auto isWanted = [&](const StoredItem& item) {
    return item.itemId == stack.itemId && item.state == stack.state;
  };
  const auto item = std::ranges::find_if(player.storage, isWanted);
  // The quantity of a stored item includes the pieces on the truck, so what is in storage is the
  // difference.
  const int onTruck = item == player.storage.end() ? 0 : item->haulQuantity;
  const int inStorage = item == player.storage.end() ? 0 : item->quantity - onTruck;
  const int available = place == TakeFrom::Storage ? inStorage
                        : place == TakeFrom::Truck ? onTruck
                                                   : inStorage + onTruck;
  if (stack.quantity < 0 || stack.quantity > available) throw Refusal(42200, "The player has too few pieces");
  // Must return before the item is touched: with nothing stored, the iterator is the end of the
  // list. A quantity above 0 that passed the check proves that the item exists.
  if (stack.quantity == 0) return;
  const int fromStorage = place == TakeFrom::Truck ? 0 : std::min(stack.quantity, inStorage);
  // Storage gives first and the truck the rest. With 7 pieces, 4 of them on the truck, taking 5
  // uses the 3 in storage and 2 from the truck, which leaves 2, both on the truck.
  item->haulQuantity -= stack.quantity - fromStorage;
  item->quantity -= stack.quantity;
  if (item->quantity == 0) player.storage.erase(item);
}

RankProgression EarnTrophiesOfSale(Player& player, std::span<const Stack> sold, const Transaction& transaction) {
  // Kept from before the sale, since Credit may raise the rank.
  const int rank = player.currencies.rank;
  const JsonNode milestones = transaction.Content["milestonesV2"];
  // Reads the last rank from the last milestone, so the list must rise by rank.
  if (rank >= milestones[milestones.Size() - 1]["rank"].Int()) return {};
  long long trophies = 0;
  for (const Stack& stack : sold)
    trophies +=
        static_cast<long long>(RarityOf(stack.itemId, transaction.Content)["sellTrophies"].Int()) * stack.quantity;
  const int earned = Capped(trophies);
  Credit(player, "trophies", earned, transaction);
  return {.trophiesEarned = earned, .ranksEarned = player.currencies.rank - rank};
}

}  // namespace LocalServices
