/*
 * Checks how pieces leave storage and truck, what stacks are worth and which trophies a sale
 * earns. Prices, factors and trophies come from the game's content, so the expected numbers follow
 * it.
 */
#include "localservices/Items.h"

#include <functional>
#include <gtest/gtest.h>

#include "engine/data/Record.h"
#include "localservices/Balances.h"
#include "localservices/Refusal.h"
#include "localservices/Services.h"

namespace LocalServices {
namespace {

// Takes a std::function, because the lambda in the first test captures the case that it checks.
void WithNewPlayer(const std::function<void(Player&, const Transaction&)>& test) {
  Services({}).Transact("a test", [&](const Transaction& all) { test(all.Players.GetOrCreate("ann"), all); });
}

TEST(Items, AreTakenFromWhereTheyAre) {
  struct Case {
    TakeFrom Place;
    int Quantity;
    const char* Left;  // quantity and haulQuantity; null: refused
  };
  // The stack has 7 pieces: 3 in storage and 4 on the truck. Each place is tried at its limit and
  // one above it, and a negative quantity is refused too.
  const Case cases[] = {
      {TakeFrom::Storage, 3, "4 4"},  {TakeFrom::Storage, 4, nullptr},          {TakeFrom::Truck, 4, "3 0"},
      {TakeFrom::Truck, 5, nullptr},  {TakeFrom::StorageThenTruck, 5, "2 2"},   {TakeFrom::StorageThenTruck, 7, "none"},
      {TakeFrom::Truck, -1, nullptr}, {TakeFrom::StorageThenTruck, 8, nullptr},
  };
  for (const auto& [place, quantity, left] : cases)
    WithNewPlayer([&](Player& player, const Transaction&) {
      // The second stack is the same item in another condition. It must keep its 9 pieces, which
      // shows that the condition is part of the match.
      player.storage = {{.itemId = "item101", .quantity = 7, .haulQuantity = 4, .state = "NEW"},
                        {.itemId = "item101", .quantity = 9, .state = "OLD"}};
      const Stack stack{"item101", quantity, "NEW"};
      if (left)
        TakeItems(player, stack, place);
      else
        EXPECT_THROW(TakeItems(player, stack, place), Refusal);
      const StoredItem& first = player.storage.front();
      // When the NEW stack is used up it is erased, and the OLD one moves to the front.
      const std::string rest =
          first.state == "NEW" ? std::to_string(first.quantity) + " " + std::to_string(first.haulQuantity) : "none";
      // A refused case must leave the stack untouched, at 7 and 4.
      EXPECT_EQ(rest, left ? left : "7 4") << "taking " << quantity;
      EXPECT_EQ(player.storage.back().quantity, 9);
    });
}

TEST(Items, AreWorthWhatTheGameShows) {
  WithNewPlayer([](Player&, const Transaction& all) {
    // item101 costs 11, and item102 20.
    EXPECT_EQ(ValueOf(Stack{"item101", 5, "WORN"}, all.Content), 55);
    // Each piece is rounded first: 5 times 6 here, and 5 times 16 for NEW.
    EXPECT_EQ(ValueOf(Stack{"item101", 5, "OLD"}, all.Content), 30);
    EXPECT_EQ(ValueOf(Stack{"item101", 5, "NEW"}, all.Content), 80);
    const Stack stacks[] = {{"item101", 1, "WORN"}, {"item102", 2, "WORN"}};
    // One at 11 and two at 20 make 51.
    EXPECT_EQ(ValueOf(stacks, all.Content), 51);
  });
}

TEST(Items, EarnTrophiesThatRaiseTheRank) {
  WithNewPlayer([](Player& player, const Transaction& all) {
    const int rank = player.currencies.rank, trophies = player.currencies.trophies;
    const Stack legendary{"item121", 1, "WORN"}, common{"item101", 4, "OLD"};
    // Four common pieces earn 1 trophy each, too few for a new rank.
    EXPECT_EQ(ToJson(EarnTrophiesOfSale(player, std::vector{common}, all)), R"({"trophiesEarned":4,"ranksEarned":0})");
    // Forty stacks of one legendary piece earn 25 trophies each, the 1000 expected below.
    EXPECT_EQ(EarnTrophiesOfSale(player, std::vector(40, legendary), all).ranksEarned, player.currencies.rank - rank);
    EXPECT_GT(player.currencies.rank, rank);
    EXPECT_EQ(player.currencies.trophies, trophies + 4 + 1000);
    // Enough trophies for the last rank, after which a sale earns none.
    Credit(player, "trophies", 100'000'000, all);
    EXPECT_EQ(EarnTrophiesOfSale(player, std::vector{common}, all).trophiesEarned, 0);
  });
}

}  // namespace
}  // namespace LocalServices
