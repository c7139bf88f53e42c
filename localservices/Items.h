#pragma once

#include <boost/describe/class.hpp>
#include <span>
#include <string>
#include <string_view>

#include "localservices/Transaction.h"

// What players own and sell: how it is cut into stacks, what it is worth, and how it leaves their storage.
//
//   for (const Stack& stack : call.Require<std::vector<Stack>>("items")) {
//     RequireValidStack(stack, call.Content);
//     TakeItems(player, stack, TakeFrom::Storage);
//   }
//   Credit(player, "softCurrency", ValueOf(stacks, call.Content), call);

namespace LocalServices {

struct Stack {
  std::string itemId;
  int quantity = 0;
  std::string state;  // OLD, WORN or NEW
};
BOOST_DESCRIBE_STRUCT(Stack, (), (itemId, quantity, state))

// The pieces that fit on one shelf, or on one place of the truck.
int StackSizeOf(std::string_view itemId, const Content& content);
// Refuses an unknown item or condition, and a quantity below 1 or above the stack's size.
void RequireValidStack(const Stack& stack, const Content& content);

// In coins, by the item's list price and its condition.
int ValueOf(const Stack& stack, const Content& content);
int ValueOf(std::span<const Stack> stacks, const Content& content);

// A player's items are in storage, or still on the truck that has brought them from a match.
enum class TakeFrom { Storage, Truck, StorageThenTruck };
// Refuses, and takes nothing, when there are too few pieces.
void TakeItems(Player& player, const Stack& stack, TakeFrom place);

// Each piece that is sold earns trophies by its rarity, and these may raise the rank. The last rank earns none, as in a
// match.
struct RankProgression {
  int trophiesEarned = 0;
  int ranksEarned = 0;
};
BOOST_DESCRIBE_STRUCT(RankProgression, (), (trophiesEarned, ranksEarned))
RankProgression EarnTrophiesOfSale(Player& player, std::span<const Stack> sold, const Transaction& transaction);

}  // namespace LocalServices
