#include <algorithm>
#include <gtest/gtest.h>

#include "framework/core/signals/SignalDispatcher.h"
#include "game/auction/match/PowerUseSignals.h"
#include "game/characters/powers/PowerConfig.h"
#include "testing/MatchStage.h"

namespace Gavelon {
namespace {

using Strings = std::vector<std::string>;

class PowersInAMatch : public testing::Test {
 protected:
  PowersInAMatch() {
    Record<StopPowerEnemySelectionBeginSignal>("begin");
    Record<StopPowerEnemySelectionEndSignal>("end");
    Record<CalculatorScanSignal>("scan");
    Record<CooldownFinishedSignal>("ready");
  }

  template <class Signal>
  void Record(std::string name) {
    listeners.push_back(
        stage.GetService<SignalDispatcher>().AddListener<Signal>([=, this] { signals.push_back(name); }));
  }

  void Give(const std::string& playerId, const std::string& powerId, int uses) {
    room.State().players[playerId].powers[powerId] = {.id = powerId, .amount = uses};
  }
  void StartBidding(int lot = 0) {
    if (lot == 0) stage.OpenScriptedMatch();
    room.OpenLot(lot);
    room.StartBidding();
    stage.Pass(0.6);
    room.Sent.clear();
  }

  // These two change the state as the server does.
  void Use(const std::string& playerId, const std::string& powerId, const std::string& targetId, int value = 0) {
    PowerState& power = room.State().players[playerId].powers[powerId];
    power = {.id = powerId, .expiration = power.expiration + 1, .amount = power.amount - 1};
    room.State().players[targetId].effects[powerId] = {powerId, playerId, targetId, power.expiration, value};
    room.Announce();
  }
  void EndEffects(const std::string& playerId) {
    room.State().players[playerId].effects.clear();
    room.Announce();
  }

  bool CanFire() const { return stage.Find("PowerButton")->IsInteractable(); }
  // Whether a finger on the bid button sends a bid.
  bool CanBid() {
    const size_t sent = room.Sent.size();
    stage.TapAt(stage.Find("BidButton")->ScreenBounds().Center());
    return room.Sent.size() > sent;
  }

  Testing::MatchStage stage;
  Testing::ScriptedRoom& room = *stage.Script;
  Strings signals;
  std::vector<Subscription> listeners;
};

TEST_F(PowersInAMatch, StopAsksForAFreeTargetCanBeCancelledAndIsSentOnce) {
  Give("me", "stop", 2);
  Give("bo", "calculator", 1);
  StartBidding();
  stage.Tap("Enemy 1/Powers");
  stage.Tap("PowerButton");
  EXPECT_TRUE(stage.HasPlayed("sfx_powers_player_activate_bomb"));
  stage.PassUntilShown("Pick a rival!");
  EXPECT_FALSE(CanBid()) << "a tap anywhere else cancels";
  EXPECT_TRUE(stage.HasPlayed("sfx_powers_available_for_use"));
  stage.Pass(0.3);
  EXPECT_FALSE(stage.Has("Pick a rival!"));
  EXPECT_EQ(signals, (Strings{"begin", "end"}));

  stage.Tap("PowerButton");
  Use("bo", "calculator", "bo");
  stage.Tap("Enemy 2/Powers");
  stage.Pass(1);
  stage.Tap("Enemy 2/Powers");
  stage.Pass(2.8);
  EXPECT_TRUE(stage.Has("Already affected"));
  stage.PassUntilShown("Pick a rival!", 0.3);
  EXPECT_EQ(room.Sent, Strings{});

  EndEffects("bo");
  stage.Tap("Enemy 2/Powers");
  stage.Tap("Enemy 2/Powers");
  EXPECT_EQ(room.Sent, Strings{"power stop bo"});
  EXPECT_FALSE(CanFire());
  EXPECT_TRUE(stage.HasPlayed("sfx_powers_player_use_bomb"));
  Use("me", "stop", "bo");
  EXPECT_FALSE(stage.HasPlayed("sfx_powers_opponents_use_bomb_at_player"));
  stage.PassUntilShown("BOOM! Bo can't bid.");
  stage.PassUntil([&] { return stage.Find("Enemy 2/Stopped"); });
  EXPECT_TRUE(CanBid());
  EXPECT_EQ(stage.TextOf("PowerButton/Uses"), "1");
}

TEST_F(PowersInAMatch, TheCalculatorTellsItsValueOnlyToItsUser) {
  Give("me", "calculator", 1);
  Give("me", "stop", 1);
  Give("ada", "calculator", 1);
  StartBidding();
  Use("ada", "calculator", "ada", 777);
  EXPECT_TRUE(stage.HasPlayed("sfx_powers_opponents_use_calc"));
  stage.PassUntilShown("Ada is doing the maths.");
  stage.Pass(2);
  EXPECT_FALSE(stage.Has("777"));
  EXPECT_FALSE(stage.Has("maths"));
  EXPECT_EQ(signals, Strings{});

  stage.Tap("PowerButton");
  EXPECT_EQ(room.Sent, Strings{"power calculator"});
  EXPECT_TRUE(stage.HasPlayed("sfx_powers_player_use_calc"));
  Use("me", "calculator", "me", 1234);
  stage.Pass(1.2);
  EXPECT_TRUE(stage.Has("Adding it all up"));
  EXPECT_FALSE(stage.Has("1234"));
  stage.PassUntilShown("About $1234", 0.3);
  EndEffects("ada");
  room.State().players["me"].effects["calculator"].expiration = 99;  // reported again
  room.Announce();
  stage.Pass(1.5);
  EXPECT_TRUE(stage.Has("About $1234"));
  EXPECT_EQ(signals, Strings{"scan"});
  EndEffects("me");
  stage.Pass(0.3);
  EXPECT_FALSE(stage.Has("1234"));
}

TEST_F(PowersInAMatch, TheButtonReturnsAfterCooldownAndDurationButNotAfterTheLastUse) {
  PowerConfig calculator = *stage.GetService<PowerRepository>().GetConfig("calculator");
  calculator.cooldownMs = 2000;
  calculator.durationMs = 1500;
  stage.GetService<PowerRepository>().AddConfig(calculator);
  Give("me", "calculator", 2);
  Give("ada", "calculator", 1);
  stage.OpenScriptedMatch();
  room.OpenLot(0);
  stage.PassUntil([&] { return stage.Find("PowerButton"); });
  EXPECT_FALSE(CanFire()) << "the room would ignore it during the inspection";
  room.StartBidding();
  Use("ada", "calculator", "ada");
  stage.Pass(1);

  for (const bool returns : {true, false}) {
    stage.Tap("PowerButton");
    Use("me", "calculator", "me");
    stage.Pass(2.9);
    EXPECT_FALSE(CanFire());
    EXPECT_TRUE(stage.Find("Own panel/Cooldown"));
    stage.Pass(0.2);
    EXPECT_EQ(CanFire(), returns);
    EXPECT_FALSE(stage.Find("Own panel/Cooldown"));
  }
  room.Sell();
  StartBidding(1);
  EXPECT_FALSE(CanFire());
}

TEST_F(PowersInAMatch, TheButtonReturnsWhenTheRoomIgnoresAPower) {
  const auto expectReturn = [&] {
    stage.Pass(2.8);
    EXPECT_FALSE(CanFire());
    stage.Pass(0.4);
    EXPECT_TRUE(CanFire());
  };
  Give("me", "calculator", 2);
  StartBidding();
  stage.Tap("PowerButton");
  expectReturn();
  Use("me", "calculator", "me");
  stage.Pass(0.1);
  EXPECT_FALSE(CanFire()) << "the report was only late";

  room.Sell();
  room.State().players["me"].powers = {};
  Give("me", "stop", 1);
  StartBidding(1);
  stage.Tap("PowerButton");
  stage.Pass(5);
  EXPECT_FALSE(CanFire()) << "the choice of a target may take its time";
  stage.Tap("Enemy 2/Powers");
  expectReturn();
}

TEST_F(PowersInAMatch, ABombBreaksTheBidButtonOfItsTargetUntilTheEffectEnds) {
  room.State().players["ada"].name = "<b>Ada";
  room.Start();
  room.OpenLot(0);
  room.StartBidding();
  stage.OpenScriptedMatch(Testing::MatchStage::MatchKind::Online);  // as after a restart
  stage.Pass(5);
  EXPECT_FALSE(stage.Find("PowerButton"));
  Use("bo", "stop", "cy");
  EXPECT_TRUE(stage.HasPlayed("sfx_powers_opponents_use_bomb_at_player"));
  stage.PassUntilShown("Bo boomed Cy!");
  stage.Pass(0.8);
  Use("ada", "stop", "me");
  stage.Pass(0.8);
  EXPECT_TRUE(stage.Has("<b>Ada boomed you!")) << "the first bomb's landing leaves the second one's line";
  stage.Pass(1);
  EXPECT_FALSE(CanBid());
  EXPECT_FALSE(stage.Find("Flying stop"));
  EndEffects("me");
  stage.Pass(0.3);
  EXPECT_TRUE(CanBid());
  EXPECT_FALSE(stage.Find("Own panel/Stopped"));
  EXPECT_TRUE(stage.Find("Enemy 3/Stopped"));
}

TEST_F(PowersInAMatch, EffectsThatBeganBeforeTheHudAreShownUntilTheyEnd) {
  room.Start();
  room.OpenLot(1);
  room.StartBidding();
  Use("ada", "stop", "me");
  stage.OpenScriptedMatch(Testing::MatchStage::MatchKind::Online);  // as after a restart
  stage.Pass(2, 0.05);
  EXPECT_FALSE(CanBid());
  EndEffects("me");
  stage.Pass(0.3);
  EXPECT_TRUE(CanBid());

  Use("ada", "stop", "bo");
  room.IsCut = true;  // until Bo has been stopped again in the next lot
  room.Sell();
  room.OpenLot(2);
  room.StartBidding();
  Use("cy", "stop", "bo");
  room.IsCut = false;
  room.Announce();
  stage.PassUntilShown("Cy boomed Bo!", 1);
  stage.PassUntil([&] { return stage.Find("Enemy 2/Stopped"); }, 2);
}

TEST_F(PowersInAMatch, AnEffectThatEndsInMidFlightLeavesNothingBehind) {
  StartBidding();
  Use("ada", "stop", "me");
  Use("me", "calculator", "me", 1234);
  stage.Pass(0.5);
  EndEffects("me");
  stage.Pass(1.5);
  EXPECT_TRUE(CanBid());
  EXPECT_FALSE(stage.Has("1234"));
}

TEST_F(PowersInAMatch, TheEndOfALotEndsTheChoiceTheEffectsAndTheCooldowns) {
  Give("me", "stop", 2);
  StartBidding();
  Use("ada", "stop", "bo");
  stage.Pass(1.5);
  Use("cy", "stop", "ada");
  stage.Tap("PowerButton");
  room.Sell();
  EXPECT_EQ(signals, (Strings{"begin", "end"}));
  stage.Pass(0.3);
  EXPECT_FALSE(stage.Find("Flying stop"));

  StartBidding(1);
  room.State().players["cy"].effects["calculator"] = {"calculator", "cy", "cy"};
  room.Announce();  // a change of effects refreshes a choice that is open
  for (const char* left : {"CancelPower", "Stopped", "Cooldown"}) EXPECT_FALSE(stage.Find(left)) << left;
  stage.Tap("Enemy 2/Powers");
  EXPECT_EQ(room.Sent, Strings{});
  EXPECT_TRUE(CanFire());
  stage.Pass(50, 0.5);
  EXPECT_EQ(signals, (Strings{"begin", "end"}));
}

TEST_F(PowersInAMatch, UsesAreReportedByLotEvenWithoutAHud) {
  Give("me", "stop", 3);
  stage.OpenScriptedMatch();
  for (int lot = 0; lot < 5; ++lot) {
    room.OpenLot(lot);
    room.StartBidding();
    if (lot == 0) Use("me", "stop", "ada");
    if (lot == 1) Use("ada", "teleport", "ada");
    if (lot == 1) Use("ada", "calculator", "ada");
    room.State().players["me"].powers["stop"].amount += 3;  // a purchase is no use
    room.Announce();
    room.Sell();
  }
  EXPECT_EQ(std::ranges::count(stage.Events,
                               "powerup_used unit1_player_powerup=stop unit2_player_powerup= unit3_player_powerup= "
                               "unit4_player_powerup= unit1_opponent_powerup= unit2_opponent_powerup=calculator "
                               "unit3_opponent_powerup= unit4_opponent_powerup= arena=City01 room_id=scripted"),
            1)
      << stage.Events.back();
}

TEST(PowersOnline, ABombReachesABotAndCostsOneUse) {
  Testing::MatchStage stage;
  stage.ChangePlayer([](auto& player) { player.currencies.rank = 4; });
  stage.JoinMatch("City01", "stop");
  stage.PassUntilLot(0, LotStatus::PLAY);
  stage.Tap("PowerButton");
  stage.Tap("Enemy 3/Powers");
  stage.PassUntil([&] { return stage.Find("Enemy 3/Stopped"); }, 2);
  EXPECT_EQ(stage.TextOf("PowerButton/Uses"), "2");
  stage.PassUntil([&] { return !stage.Find("Enemy 3/Stopped"); }, 5.1);
}

}  // namespace
}  // namespace Gavelon
