/*
 * Feeds MatchAnalytics from a scripted room with four lots and compares whole event lines, so the
 * order and the spelling of the parameters are checked along with their values. The fixture picks
 * a character and a city and starts the connection 7.5 seconds ago, which gives the durations in
 * the expected lines.
 */
#include "game/auction/match/MatchAnalytics.h"

#include <gtest/gtest.h>

#include "engine/core/Clock.h"
#include "framework/core/signals/SignalBoard.h"
#include "game/auction/match/InspectAnalyticsSignal.h"
#include "game/characters/roster/CharacterModel.h"
#include "game/core/currencies/CurrencyModel.h"
#include "testing/GameStage.h"
#include "testing/ScriptedRoom.h"

namespace Gavelon {
namespace {

class MatchAnalyticsTest : public testing::Test {
 protected:
  // The configuration has to be loaded before the character's name can be read from it. Events are
  // cleared last, so that the tests see only their own.
  MatchAnalyticsTest() {
    stage.LoadConfiguration();
    stage.GetService<CharacterModel>().SetSelectedCharacter("char1");
    character = "character_picked=" + stage.GetService<CharacterRepository>().GetConfig("char1")->Name;
    room.Connection = {.StartTime = System<Clock>().UtcNow() - TimeSpan::FromSeconds(7.5), .CityId = "City01"};
    stage.Events.clear();
  }

  using Lines = std::vector<std::string>;
  // Empties the list, so each check sees only what was sent since the one before.
  Lines TakeEvents() { return std::exchange(stage.Events, {}); }

  // The stage is declared first because `analytics` is fetched from it when the members are
  // initialised.
  Testing::GameStage stage;
  Testing::ScriptedRoom room{4};
  MatchAnalytics& analytics = stage.GetService<MatchAnalytics>();
  std::string character;
};

TEST_F(MatchAnalyticsTest, ReportTheRequestAndTheStart) {
  analytics.LogMatchStarted(room);  // as after a restart: no request came before it
  analytics.LogMatchRequest("City01");
  EXPECT_EQ(TakeEvents(), (Lines{"match_started arena=City01 session_id=me room_id=scripted entry_fee=600 "
                                 "matchmaking_time=7.5 number_of_lockers=4 " +
                                     character,
                                 "match_request arena=City01 entry_fee=600 " + character}));

  stage.ChangePlayer([](auto& player) { player.currencies.calculatorPower = 2, player.currencies.stopPower = 5; });
  // The balances were changed behind the model's back, so its cache must go before the event reads
  // them.
  stage.GetService<CurrencyModel>().InvalidateCache();
  stage.Await(analytics.LogPowerSelectAnalytics("stop", "City01", "r1"));
  EXPECT_EQ(TakeEvents().back(),
            "powerup_select power_up_1=stop arena=City01 room_id=r1 calculator_have=2 bidboom_have=5");
}

TEST_F(MatchAnalyticsTest, ReportTheWonLotsAndThePlace) {
  // The player wins the lots 0 and 2, with 3 + 1 + 1 = 5 and 3 + 1 + 2 = 6 counted items, 11 in
  // all. The profit is the value less the price, 436 - 80 = 356.
  auto& lots = room.State().lots;
  lots[2].items["legendary"] = {"item121", "NEW"};
  lots[2].items["unknown"] = {"item-of-tomorrow", "NEW"};
  lots[2].boxes["1"].itemId = "item118";
  lots[1].lotItemsPrice = 900;  // Ada is ahead
  lots[3].lotItemsPrice = 396;  // Bo has the same profit as the player
  room.State().players["me"].trophiesEarned = 15;
  // Sells the lots in turn: 0 to me, 1 to ada, 2 to me, 3 to bo. The event counts them from 1,
  // hence "1,3".
  for (int lot = 0; const char* winner : {"me", "ada", "me", "bo"}) room.SellLot(lot++, winner);
  for (int lot : {2, 2, 2, 0}) analytics.LogSkipCollect(lot);

  analytics.LogMatchFinished(room);
  EXPECT_EQ(TakeEvents(),
            Lines{"match_finished arena=City01 session_id=me room_id=scripted entry_fee=30 items_unit_1=3,1,1 "
                  "items_unit_2=0,0,0 items_unit_3=3,1,2 items_unit_4=0,0,0 unique_lockers_purchased=1,3 "
                  "lockers_purchased=2 number_of_lockers=4 profit_ammount=356 total_cash_paid=80 total_cash_value=436 "
                  "number_of_items=11 final_position=2 auction_duration=7.5 collect_skipped=2 " +
                  character + " base_xp_amount=12 bonus_xp_amount=3"});

  // Lot 0 was also the last one skipped before. It counts again only because LogMatchFinished has
  // forgotten it.
  analytics.LogSkipCollect(0);  // the next match counts anew
  analytics.LogMatchFinished(room);
  EXPECT_TRUE(TakeEvents().at(0).contains("collect_skipped=1 "));
}

// The inspection event doesn't depend on the connection. It stays out here because no signal lies
// on the board.
TEST_F(MatchAnalyticsTest, SendNothingForARoomWithoutAConnection) {
  room.Connection.reset();
  analytics.LogMatchStarted(room);
  analytics.LogMatchFinished(room);
  analytics.LogInspectAnalytics(room, true);
  EXPECT_EQ(TakeEvents(), Lines{});
}

// Lot 0 shows that a rarity without a count still gives the lot its key, and lot 1 that a lot
// without inspections has none. The second call must add no event.
TEST_F(MatchAnalyticsTest, ReportTheInspectionsOnce) {
  InspectAnalyticsSignal inspected{.repeatedInspects = 2};
  inspected.AddInspectByRarity(0, "Legendary", 1);
  for (const char* rarity : {"Epic", "Common", "Epic"}) inspected.AddInspectByRarity(2, rarity, 1);
  for (const char* id : {"b", "a", "b"}) inspected.AddInspectedItemId(id);
  stage.GetService<SignalBoard>().Publish(inspected);
  analytics.LogInspectAnalytics(room, false);
  analytics.LogInspectAnalytics(room, false);
  EXPECT_EQ(TakeEvents(), Lines{"auction_inspect arena=City01 room_id=scripted inspect_unit_1=0,0,0 "
                                "inspect_unit_3=1,0,2 repeated_inspects=2 items_id_inspected=b,a"});
}

TEST_F(MatchAnalyticsTest, ReportThePowersOfTheFirstFourLots) {
  // Three lots are too few, so this call sends nothing and the expected list holds one event.
  analytics.LogPowerUsed({{}, {}, {}}, "me", "City01", "r1");
  // The use in the fifth lot must not show up, and a use by cy counts as an opponent's.
  analytics.LogPowerUsed(
      {{{"stop", "me"}, {"stop", "bo"}, {"calculator", "me"}}, {}, {}, {{"calculator", "cy"}}, {{"stop", "me"}}}, "me",
      "City01", "r1");
  EXPECT_EQ(TakeEvents(), Lines{"powerup_used unit1_player_powerup=stop,calculator unit2_player_powerup= "
                                "unit3_player_powerup= unit4_player_powerup= unit1_opponent_powerup=stop "
                                "unit2_opponent_powerup= unit3_opponent_powerup= unit4_opponent_powerup=calculator "
                                "arena=City01 room_id=r1"});
}

TEST_F(MatchAnalyticsTest, NameTheChoicesOfThePopupForPowers) {
  // The values -1 and 3 lie just outside the list, on either side.
  for (int value : {-1, 0, 2, 3}) analytics.LogPowerUpPopupChoices(value);
  EXPECT_EQ(TakeEvents(), (Lines{"powerups_popup option=none", "powerups_popup option=no_powerups",
                                 "powerups_popup option=yes_powerups_yes_notification", "powerups_popup option=none"}));
}

}  // namespace
}  // namespace Gavelon
