/*
 * Exercises payments, rewards and ranks on a new player inside a real transaction. The expected
 * numbers rest on the game's content and on what a new player starts with, so a change to either
 * can break them. Each test gets its own Services, so no balance carries over from one to the
 * next.
 */
#include "localservices/Balances.h"

#include <climits>
#include <gtest/gtest.h>

#include "engine/data/Record.h"
#include "localservices/Refusal.h"
#include "localservices/Services.h"

namespace LocalServices {
namespace {

// The temporary Services lives until the whole statement ends, so the player and the transaction
// stay valid while the test runs. A plain function pointer is enough, as the lambdas passed here
// capture nothing.
void WithNewPlayer(void (*test)(Player&, const Transaction&)) {
  Services({}).Transact("a test", [&](const Transaction& all) { test(all.Players.GetOrCreate("ann"), all); });
}

TEST(Balances, StayInRange) {
  WithNewPlayer([](Player& player, const Transaction& all) {
    // One more than the 30 that a new player has.
    EXPECT_THROW(Pay(player, "hardCurrency", 31), Refusal);
    EXPECT_THROW(Pay(player, "hardCurrency", -1), std::invalid_argument);
    EXPECT_THROW(Credit(player, "hardCurrency", -1, all), std::invalid_argument);
    EXPECT_THROW(Pay(player, "rank", 1), std::invalid_argument);
    // Still 30 after two refused payments and a refused credit of this currency: a failure changes
    // nothing.
    EXPECT_EQ(Balance(player, "hardCurrency"), 30);
    // Takes the 30 that are there and doesn't refuse the missing one.
    PayUpTo(player, "hardCurrency", 31);
    EXPECT_EQ(Balance(player, "hardCurrency"), 0);
    Credit(player, "softCurrency", INT_MAX, all);
    EXPECT_EQ(Balance(player, "softCurrency"), INT_MAX);
  });
}

TEST(Balances, GrantEveryKindOfRewardAgainAndAgain) {
  WithNewPlayer([](Player& player, const Transaction& all) {
    const Reward rewards[] = {{"stopPower", "currency", 2},    {"City03", "city", 1},
                              {"crown-wood", "avatarItem", 1}, {"char2", "character", 1},
                              {"char3", "characterToken", 4},  {"levelup", "gacha", 2},
                              {"item111", "item", 3}};
    // The second round shows what repeats: amounts add up, the city stays single, and the
    // character and the avatar item are swapped for something else.
    for (int round = 0; round < 2; ++round)
      for (const Reward& reward : rewards) Grant(player, reward, all);
    // Two rounds of 2 on top of the 3 at the start.
    EXPECT_EQ(player.currencies.stopPower, 7);
    EXPECT_EQ(ToJson(player.currencies.cities), R"(["City01","City03"])");
    EXPECT_EQ(ToJson(player.currencies.avatarItems), R"(["crown-wood"])");
    EXPECT_EQ(ToJson(player.characters["char2"]), R"({"level":1,"tokens":10})") << "the second one becomes tokens";
    EXPECT_EQ(ToJson(player.characters["char3"]), R"({"level":0,"tokens":8})");
    EXPECT_EQ(player.chests["levelup"], 4);
    ASSERT_EQ(player.storage.size(), 1);
    // Both rounds of 3 went into one stack.
    EXPECT_EQ(player.storage[0].quantity, 6);
    EXPECT_THROW(Grant(player, Reward{"x", "unheardOf", 1}, all), std::invalid_argument);
  });
}

TEST(Balances, GemsTakeThePlaceOfWhatThePlayerCannotUse) {
  WithNewPlayer([](Player& player, const Transaction& all) {
    const auto received = [&](const Reward& reward) { return ToJson(Grant(player, reward, all)); };
    const std::string tokens = R"({"rewardId":"char1","rewardType":"characterToken","amount":10})";
    // One level below the last, with no tokens: the 10 are still of use and arrive unchanged.
    player.characters["char1"] = {.level = 9, .tokens = 0};
    EXPECT_EQ(received({"char1", "characterToken", 10}), tokens);
    player.characters["char1"].tokens = 999;  // more than the last level costs
    const std::string gems = R"({"rewardId":"hardCurrency","rewardType":"currency","amount":2})";
    EXPECT_EQ(received({"char1", "characterToken", 10}), gems);
    player.characters["char1"] = {.level = 10, .tokens = 0};
    // Goes through both swaps: the owned character becomes the 10 tokens of its first level, and
    // as level 10 needs none, these become 2 gems.
    EXPECT_EQ(received({"char1", "character", 1}), gems);
    EXPECT_EQ(player.currencies.hardCurrency, 30 + 2 + 2);
    received({"head-top", "avatarItem", 1});
    EXPECT_EQ(player.currencies.hardCurrency, 34);
    // The first one was kept as an item and left the gems at 34. The second is worth 20 gems.
    received({"head-top", "avatarItem", 1});
    EXPECT_EQ(player.currencies.hardCurrency, 54);
  });
}

TEST(Balances, TrophiesGrantEachMilestoneOnce) {
  WithNewPlayer([](Player& player, const Transaction& all) {
    const auto summary = [&] { return std::pair(player.currencies.rank, player.currencies.softCurrency); };
    Credit(player, "trophies", 29, all);
    EXPECT_EQ(summary(), std::pair(1, 2000));
    // Makes 80 trophies in all, which passes two milestones in a single credit.
    Credit(player, "trophies", 51, all);
    EXPECT_EQ(summary(), std::pair(3, 2860));
    // One more trophy reaches no milestone, and those already passed pay nothing again.
    Credit(player, "trophies", 1, all);
    EXPECT_EQ(summary(), std::pair(3, 2860));
    // The balance is capped at INT_MAX, which is enough for every milestone.
    Credit(player, "trophies", INT_MAX, all);
    // Ranks count from 0, so the last one is the size of the list less 1.
    EXPECT_EQ(player.currencies.rank + 1, all.Content["milestonesV2"].Size());
    EXPECT_EQ(player.currencies.cities.size(), all.Content["cities"].Size());
  });
}

}  // namespace
}  // namespace LocalServices
