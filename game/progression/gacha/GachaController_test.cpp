#include "game/progression/gacha/GachaController.h"

#include <fmt/ranges.h>
#include <gtest/gtest.h>

#include "engine/core/AppEvents.h"
#include "engine/core/Clock.h"
#include "game/characters/roster/CharacterModel.h"
#include "game/core/api/RequestSignals.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/progression/milestones/MilestoneProgressionModel.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

using Texts = std::vector<std::string>;

struct GachaTest : testing::Test {
  GachaTest() {
    stage.LoadConfiguration();
    Give({"basic", "wooden"});
  }

  // Locked chests, with the ids "1", "2" and so on.
  void Give(const Texts& chestIds) {
    stage.ChangePlayer([&](LocalServices::Player& player) {
      player.chestSlots.clear();
      for (const std::string& chest : chestIds)
        player.chestSlots.push_back(
            {std::to_string(player.chestSlots.size() + 1), player.id, chest, "LOCKED", DateTime()});
    });
    chests.InvalidateCache();
  }
  void GiveCounted(const std::map<std::string, int>& amounts) {
    stage.ChangePlayer([&](LocalServices::Player& player) { player.chests = amounts; });
    chests.InvalidateCache();
  }

  // The chests' events, without the rewards, which are drawn.
  Texts Events() {
    Texts events;
    for (const std::string& event : stage.Events)
      if (event.starts_with("gacha_")) events.push_back(event.substr(0, event.find(" rewarded_type")) + Tail(event));
    stage.Events.clear();
    return events;
  }
  static std::string Tail(const std::string& event) {
    const auto start = event.find(" standard_time");
    return event.starts_with("gacha_open") ? event.substr(start) : "";
  }
  int Coins() { return stage.Await(stage.GetService<CurrencyModel>().Get())->SoftCurrency; }
  bool IsUpToDate() { return Coins() == stage.StoredPlayer().currencies.softCurrency; }
  int Posts(const std::string& path) const { return stage.Http.Count("POST", path); }

  Testing::GameStage stage;
  GachaController& chests = stage.GetService<GachaController>();
};

TEST_F(GachaTest, AChestIsUnlockedAndOpensWhenItsTimeHasPassed) {
  EXPECT_TRUE(stage.Await(chests.UnlockGachaTimerById("1")));
  EXPECT_TRUE(stage.Await(chests.IsTimerOpening()));
  stage.ExpectLog("or they're not expired yet");
  EXPECT_FALSE(stage.Await(chests.OpenGachaTimerById("1", false)));
  stage.Pass(3 * 60);
  EXPECT_EQ(stage.Await(chests.GetOpenPrice("1")), 0);
  const auto opened = stage.Await(chests.OpenGachaTimerById("1", false));
  ASSERT_TRUE(opened);
  EXPECT_EQ(opened->Config.id, "basic");
  EXPECT_EQ(opened->Rewards.gachaRewards.size(), 2u);
  EXPECT_TRUE(IsUpToDate());
  EXPECT_EQ(stage.Await(chests.GetGachaTimers()).size(), 1u);
  EXPECT_EQ(stage.Http.Count("GET", "/gacha-timer"), 1) << "each response brings the slots";
  EXPECT_EQ(Posts("/gacha-timer/1/actions/open"), 1);
  EXPECT_EQ(Events(), (Texts{"gacha_start_unlock gacha_id=basic gacha_type=timed standard_time=180 gacha_unique_id=1 "
                             "gachas_slots_states=basic,wooden",
                             "gacha_open gacha_id=basic gacha_type=timed gacha_stash=0 standard_time=180 "
                             "opening_time=180 other_gacha_opening=0 currency_paid=hardCurrency currency_value=0"}));
}

TEST_F(GachaTest, HurryingAndOpeningALockedChestReportWhatWasPaid) {
  stage.ChangePlayer([](auto& player) { player.currencies.hardCurrency = 7; });
  stage.Await(chests.UnlockGachaTimerById("2"));
  stage.Pass(5 * 60);
  EXPECT_EQ(stage.Await(chests.GetOpenPrice("2")), 1);
  EXPECT_TRUE(stage.Await(chests.CanAffordGachaTimerOpen("2")));
  Events();
  EXPECT_TRUE(stage.Await(chests.OpenGachaTimerById("2", true)));
  EXPECT_TRUE(stage.Await(chests.OpenGachaTimerById("1", true)));
  EXPECT_EQ(Events(), (Texts{"gacha_open gacha_id=wooden gacha_type=timed gacha_stash=0 standard_time=480 "
                             "opening_time=300 other_gacha_opening=0 currency_paid=hardCurrency currency_value=1",
                             "gacha_start_unlock gacha_id=basic gacha_type=timed standard_time=180 gacha_unique_id=1 "
                             "gachas_slots_states=basic",
                             "gacha_open gacha_id=basic gacha_type=timed gacha_stash=0 standard_time=180 "
                             "opening_time=0 other_gacha_opening=1 currency_paid=hardCurrency currency_value=1"}));
  EXPECT_EQ(stage.Await(stage.GetService<CurrencyModel>().Get())->HardCurrency, 5);
}

TEST_F(GachaTest, OpeningsTakeTurnsAndPayOnce) {
  const auto first = chests.OpenGachaTimerById("1", true), again = chests.OpenGachaTimerById("1", true),
             other = chests.OpenGachaTimerById("2", true);
  stage.ExpectLog("User does not have timers with id=1");
  EXPECT_TRUE(stage.Await(first));
  EXPECT_FALSE(stage.Await(again));
  EXPECT_TRUE(stage.Await(other));
  EXPECT_EQ(Posts("/gacha-timer/1/actions/open"), 1);
}

TEST_F(GachaTest, TheServersClockDecidesWhenAChestIsReady) {
  Give({"basic", "steamer"});
  stage.ServerAhead = TimeSpan::FromMinutes(50);
  stage.Await(chests.UnlockGachaTimerById("2"));
  for (const double hours : {0.0, -24.0, 9000.0}) {  // the player sets the date, and travels
    System<Clock>().SetUtcNow(System<Clock>().UtcNow() + TimeSpan::FromHours(hours));
    SetLocalOffset(TimeSpan::FromHours(hours < 0 ? -8 : 5));
    EXPECT_EQ(stage.Await(chests.GetOpenPrice("2")), 6) << hours;
  }
  SetLocalOffset({});
  System<Clock>().Sleep(TimeSpan::FromMinutes(31));
  EXPECT_EQ(stage.Await(chests.GetOpenPrice("2")), 3);
}

TEST_F(GachaTest, AfterAnAbsenceTheSlotsAreReadAgain) {
  Give({});
  stage.Await(chests.GetGachaTimers());
  stage.ChangePlayer([](auto& player) { player.chestSlots = {{"1", player.id, "basic", "LOCKED", DateTime()}}; });
  System<AppEvents>().LostFocus();
  System<AppEvents>().GotFocus();
  EXPECT_EQ(stage.Await(chests.GetGachaTimers()).size(), 1u) << "won on another phone";
}

TEST_F(GachaTest, AnOpeningWhoseResponseIsLostIsRepeatedWhenTheBalancesCanBeRead) {
  Coins();
  stage.Services.Add({.Path = "/gacha-timer/1/actions/open", .Times = 4, .Drop = true});
  stage.Services.Add({.Path = "/me", .Times = 4, .Status = 503});
  stage.AllowLog("Request Failure!");
  EXPECT_TRUE(stage.Await(chests.OpenGachaTimerById("1", true), 60));
  EXPECT_EQ(stage.Await(chests.GetGachaTimers()).size(), 1u);
  EXPECT_TRUE(IsUpToDate());
}

TEST_F(GachaTest, AnOpeningIsSentOnceToAServerThatKnowsNoKeys) {
  auto& api = stage.GetService<GameApiClient>();
  stage.Await(chests.GetGachaTimers());
  const JsonDocument me = stage.Await(api.GetProfile());
  stage.Services.Add(
      {.Path = "/me", .Times = LocalServices::Trouble::Always, .Status = 200, .Body = ToJson(me.Root())});
  stage.Await(api.GetProfile());
  stage.Services.Add({.Path = "/gacha-timer/1/actions/open", .Drop = true});
  stage.ExpectLog("Request Failure!");
  EXPECT_FALSE(stage.Await(chests.OpenGachaTimerById("1", true), 60));
  EXPECT_EQ(stage.Http.Count("POST", "/gacha-timer/1/actions/open"), 1);
}

TEST_F(GachaTest, AnOpeningThatNeverGetsAResponseLeavesNothingStale) {
  Coins();
  stage.Await(stage.GetService<CharacterModel>().GetCharacters());
  stage.Services.Add({.Path = "/gacha-timer/1/actions/open", .Times = 8, .Drop = true});
  stage.AllowLog("Request Failure!");
  EXPECT_FALSE(stage.Await(chests.OpenGachaTimerById("1", true), 60));
  EXPECT_EQ(stage.Await(chests.GetGachaTimers()).size(), 1u);
  EXPECT_TRUE(IsUpToDate());
  const auto roster = stage.Await(stage.GetService<CharacterModel>().GetCharacters());
  for (const CharacterResponse& character : *roster)
    EXPECT_EQ(character.tokens, stage.StoredPlayer().characters[character.id].tokens) << character.id;
}

TEST_F(GachaTest, AFailureReportsNothingAndLeavesTheSlotsAsTheyWere) {
  stage.Services.Add({.Path = "/gacha-timer/1/actions/unlock", .Times = 3, .Status = 500});
  stage.ExpectLog("retrying");
  stage.ExpectLog("retrying");
  stage.ExpectLog("Request Failure!");
  EXPECT_FALSE(stage.Await(chests.UnlockGachaTimerById("1")));
  EXPECT_EQ(Events(), Texts());

  stage.Services.Add({.Path = "/gacha-timer", .Status = 500});
  stage.ExpectLog("Request Failure!");
  EXPECT_EQ(stage.Await(chests.GetGachaTimers()).size(), 2u) << "as last known";
  stage.ChangePlayer([](auto& player) { player.currencies.hardCurrency = 0; });
  stage.ExpectLog("Not enough hardcurrency.");
  EXPECT_FALSE(stage.Await(chests.OpenGachaTimerById("1", true)));
  EXPECT_EQ(Posts("/gacha-timer/1/actions/open"), 1);
}

TEST_F(GachaTest, ThePendingChestIsOpenedOrDiscarded) {
  Give({"basic", "basic", "basic", "basic"});
  const auto setPending = [&](int index) {
    stage.ChangePlayer([&](auto& player) { player.pendingChest = index; });
    chests.InvalidateCache();
  };
  EXPECT_TRUE(stage.Await(chests.IsSlotsFull()));
  EXPECT_FALSE(stage.Await(chests.GetPendingChest()));
  setPending(1);
  EXPECT_EQ(stage.Await(chests.GetPendingChest())->id, "wooden");
  EXPECT_EQ(stage.Await(chests.OpenPendingGachaChest())->Config.id, "wooden");
  EXPECT_EQ(stage.StoredPlayer().currencies.hardCurrency, 30 - 1);
  EXPECT_EQ(Events(), Texts{"gacha_open gacha_id=wooden gacha_type=timed gacha_stash=0 standard_time=480 "
                            "opening_time=0 other_gacha_opening=0 currency_paid=hardCurrency currency_value=0"});
  stage.ExpectLog("Invalid pending gacha.");
  EXPECT_FALSE(stage.Await(chests.OpenPendingGachaChest()));
  setPending(0);
  EXPECT_TRUE(stage.Await(chests.DiscardPendingGachaChest()));
  EXPECT_FALSE(stage.Await(chests.GetPendingChest()));
  setPending(99);
  stage.ExpectLog("There is no pending chest with index=99");
  EXPECT_FALSE(stage.Await(chests.GetPendingChest()));
}

TEST_F(GachaTest, CountedChestsAreOpenedByTypeAndAnUnknownOneHidesNone) {
  GiveCounted({{"storelarge", 0}, {"storesmall", 2}, {"unheardOf", 1}});
  for (const char* operation : {"GetGachaAmount", "OpenGachaChest", "GetGachaAmount", "GetGachaAmount"})
    stage.ExpectLog(fmt::format("[{}] Could not f", operation));
  EXPECT_EQ(stage.Await(chests.GetGachaTypeAmount("store")), 2);
  EXPECT_EQ(stage.Await(chests.OpenGachaChest("store"))->Config.id, "storesmall");
  EXPECT_EQ(Events(), Texts{"gacha_open gacha_id=storesmall gacha_type=store gacha_stash=2 standard_time=-1 "
                            "opening_time=0 other_gacha_opening=0 currency_paid=hardCurrency currency_value=0"});
  EXPECT_EQ(stage.Await(chests.GetGachaTypeAmount("store")), 1);
  EXPECT_FALSE(stage.Await(chests.OpenGachaChest("instant")));
  for (const char* id : {"storelarge", "unheardOf"}) {
    stage.ExpectLog(std::string("id=") + id);
    EXPECT_FALSE(stage.Await(chests.OpenGachaById(id))) << id;
  }
}

TEST_F(GachaTest, AFailedReadOfTheCountedChestsIsForgotten) {
  GiveCounted({{"storesmall", 2}});
  for (const char* trouble : {"/gacha status=500", "/gacha status=200 body=[]"}) {
    stage.Services.Add(LocalServices::ParseTrouble(trouble));
    stage.ExpectLog(std::string_view(trouble).contains("500") ? "Request Failure!" : "Could not parse");
    EXPECT_EQ(stage.Await(chests.GetGachaTypeAmount("store")), 0) << trouble;
    EXPECT_EQ(stage.Await(chests.GetGachaTypeAmount("store")), 2) << trouble;
    chests.InvalidateCache();
  }
}

TEST_F(GachaTest, MalformedTimersAreLeftOut) {
  const auto timer = [](const char* id, const char* chest, const char* state, const char* expiration) {
    return JsonObject("id", id, "chest", chest, "state", state, "expiration", expiration);
  };
  const Texts timers = {
      timer("a", "basic", "LOCKED", ""),      timer("b", "unheardOf", "LOCKED", ""),
      timer("c", "basic", "opening", ""),     timer("a", "wooden", "LOCKED", ""),
      timer("d", "basic", "OPENING", "soon"), timer("e", "wooden", "OPENING", "2026-06-01T12:30:00Z")};
  stage.Services.Add({.Path = "/gacha-timer",
                      .Status = 200,
                      .Body = fmt::format(R"({{"gachaTimers": [{}]}})", fmt::join(timers, ","))});
  for (const char* id : {"b", "c", "a", "d"}) stage.ExpectLog(std::string("malformed timer with id=") + id);
  Texts ids;
  for (const GachaTimer& each : stage.Await(chests.GetGachaTimers())) ids.push_back(each.Id + " " + each.ChestId);
  EXPECT_EQ(ids, (Texts{"a basic", "e wooden"}));
}

TEST_F(GachaTest, ANewRankCountsItsChests) {
  GiveCounted({{"pawnbag", 3}});
  stage.GetService<MilestoneProgressionModel>().SetNewRank(2);
  stage.Pass(1);
  EXPECT_EQ(Events(), Texts{"gacha_caught gacha_stash=3"});
}

TEST_F(GachaTest, ATransactionWhoseResponseIsLostMayHaveBroughtAChest) {
  EXPECT_EQ(stage.Await(chests.GetGachaAmount("levelup")), 0);
  stage.AllowLog("Error on request");
  stage.Services.Add({.Path = "/purchases", .Drop = true});
  stage.ChangePlayer([](LocalServices::Player& player) { player.chests = {{"levelup", 1}}; });
  stage.Await(stage.GetService<GameApiClient>().Transact("", GameCall<>{.Method = "POST", .Path = "/purchases"}));
  EXPECT_EQ(stage.Await(chests.GetGachaAmount("levelup")), 1);
}

TEST_F(GachaTest, NothingStaysOfAnotherPlayerOrOffline) {
  EXPECT_EQ(stage.Await(chests.GetGachaTimers()).size(), 2u);
  stage.GetService<SignalDispatcher>().Dispatch<GameUserChangedSignal>();
  stage.Services.Add({.Path = "/gacha-timer", .Status = 500});
  stage.ExpectLog("Request Failure!");
  EXPECT_TRUE(stage.Await(chests.GetGachaTimers()).empty());

  chests.SwitchToOfflineModel();
  for (int i = 0; i < 3; ++i) stage.ExpectLog("The chests are offline");
  EXPECT_TRUE(stage.Await(chests.GetGachaTimers()).empty());
  EXPECT_EQ(stage.Await(chests.GetGachaTypeAmount("store")), 0);
  EXPECT_FALSE(stage.Await(chests.DiscardPendingGachaChest()));
  chests.SwitchToOnlineModel();
  EXPECT_EQ(stage.Await(chests.GetGachaTimers()).size(), 2u);
}

}  // namespace
}  // namespace Gavelon
