#include <gtest/gtest.h>

#include "engine/data/Format.h"
#include "engine/ui/Widgets.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/core/signals/SignalBoard.h"
#include "game/auction/results/ResultsRules.h"
#include "game/auction/room/AuctionSignals.h"
#include "game/core/constants/AssetConstants.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/core/items/IInventoryModel.h"
#include "game/core/profile/ProfileSignals.h"
#include "game/core/router/RouterService.h"
#include "game/progression/gacha/GachaController.h"
#include "game/progression/milestones/MilestoneProgressionModel.h"
#include "game/progression/milestones/MilestoneSignals.h"
#include "localservices/TestPlayer.h"
#include "testing/ChestReveal.h"
#include "testing/MatchStage.h"

namespace Gavelon {
namespace {

using Texts = std::vector<std::string>;

constexpr int LeagueTrophies = 260;  // of the rank that unlocks the league

class ResultsTest : public testing::Test {
 protected:
  ResultsTest() { LoadBalances(); }

  void LoadBalances() {
    stage.GetService<CurrencyModel>().InvalidateCache();
    stage.Await(stage.GetService<CurrencyModel>().Get());
  }
  void StartWithTrophies(int trophies) {
    stage.Credit("trophies", trophies - stage.StoredPlayer().currencies.trophies);
    LoadBalances();
  }
  // The server has counted them before the rewards are reported.
  void Earn(int trophies) {
    room->State().players["me"].trophiesEarned = trophies;
    stage.Credit("trophies", trophies);
  }

  // Each of the players buys one lot, without things, with this profit.
  void PlayToResults(const std::vector<std::pair<std::string, int>>& profits = {{"ada", 100}}) {
    room->State().lots.clear();
    for (const auto& [buyer, profit] : profits)
      room->State().lots.push_back({.nextBidValue = 400, .lotItemsPrice = 400 + profit});
    stage.OpenScriptedMatch();
    for (int lot = 0; lot < std::ssize(profits); ++lot) room->SellLot(lot, profits[lot].first);
    room->SendRewards();
    for (int step = 0; step < 300 && !System<Scenes>().IsLoaded("ResultsScene"); ++step) stage.Pass(0.1, 0.1);
    ASSERT_TRUE(System<Scenes>().IsLoaded("ResultsScene"));
  }
  void PassUntilRowsStand() { stage.Pass(3, 0.1); }
  void PassUntilOk() {
    stage.PassUntil([&] { return stage.Find("Results/Ok")->Interactable; });
  }
  Texts Column(std::string_view widget) {
    Texts texts;
    for (int place = 1; place <= 4; ++place)
      if (const std::string path = Format("Place{0}/{1}", place, widget); stage.Find(path))
        texts.push_back(stage.TextOf(path));
    return texts;
  }
  void RunLeague(const std::string& id, const std::string& status = "ACTIVE") {
    const std::string league = JsonObject("id", id, "status", status);
    stage.Services.Add({.Path = "/league/player", .Status = 200, .Body = R"({"league": )" + league + "}"});
  }
  bool IsRouterOpen() { return System<Scenes>().IsLoadedOrLoading(RouterService::SceneName); }

  Testing::MatchStage stage;
  std::shared_ptr<Testing::ScriptedRoom>& room = stage.Script;
  MilestoneProgressionModel& progression = stage.GetService<MilestoneProgressionModel>();
};

TEST_F(ResultsTest, RanksThePlayersByProfitAndEqualProfitsShareAPlace) {
  room->State().players["bo"].name = "<b>Bo";
  room->State().players["ada"].trophiesEarned = 12;
  room->State().players["cy"].trophiesEarned = -3;
  PlayToResults({{"cy", -50}, {"bo", 300}, {"me", 100}, {"ada", 300}});
  stage.Pass(1, 0.1);
  EXPECT_TRUE(stage.Has("$ -50") && !stage.Has("$ 300")) << "the last place comes first";
  PassUntilRowsStand();

  EXPECT_EQ(Column("Name"), (Texts{"Ada", "<b>Bo", "Me", "Cy"}));
  EXPECT_EQ(Column("Place"), (Texts{"#1", "#1", "#3", "#4"}));
  EXPECT_EQ(Column("Profit"), (Texts{"$ 300", "$ 300", "$ 100", "$ -50"}));
  EXPECT_EQ(Column("Trophies"), (Texts{"+12", "0", "0", "-3"}));
  EXPECT_EQ(stage.Get<Label>("Place1/Profit").Style.color, Theme::Good);
  EXPECT_EQ(stage.Get<Label>("Place4/Profit").Style.color, Theme::Bad);
  EXPECT_EQ(stage.Find("Glow"), stage.Find("Place3/Glow"));
  EXPECT_FALSE(stage.Find("Place1/Glow") || stage.Find("Place2/Glow"));
  EXPECT_EQ(stage.Find("Chest")->GetObject().Motion.Opacity, 1) << "losers see the chest too";
}

TEST_F(ResultsTest, TheWinnerSeesTheChestThatHeGot) {
  stage.LoadConfiguration();
  const auto win = [&](const char* chest, int pending) {
    stage.ChangePlayer([&](LocalServices::Player& player) {
      const std::string id = std::to_string(player.chestSlots.size());
      player.chestSlots.push_back({id, player.id, chest, "LOCKED", DateTime()});
      player.pendingChest = pending;
    });
    room = std::make_shared<Testing::ScriptedRoom>();
    PlayToResults({{"me", 100}});
    stage.Pass(4, 0.1);
    return stage.Get<Image>("Chest/Picture").Style.picture->Key;
  };
  EXPECT_EQ(win("wooden", -1), "Gacha/UI/wooden_icon");
  win("basic", -1);
  EXPECT_EQ(win("strongbox", -1), "Gacha/UI/strongbox_icon");
  EXPECT_EQ(win("basic", 4), "Gacha/UI/steamer_icon");
}

TEST_F(ResultsTest, ShowsARowForEachPlayerOfASmallMatchAndTheBestFourOfALargeOne) {
  room->State().players["di"] = {.id = "di", .name = "Di", .character = "unknown"};
  PlayToResults({{"di", 5}, {"me", -5}});
  PassUntilRowsStand();
  EXPECT_EQ(Column("Name"), (Texts{"Di", "Ada", "Bo", "Cy"}));

  room = std::make_shared<Testing::ScriptedRoom>();
  room->State().players = {};
  room->State().players["me"] = {.id = "me", .name = "Me", .character = "char1"};
  PlayToResults({{"", 0}});
  PassUntilRowsStand();
  EXPECT_EQ(Column("Name"), Texts{"Me"});
  EXPECT_EQ(stage.Get<Label>("Place1/Profit").Style.color, Theme::Ink);
}

TEST_F(ResultsTest, TheEndWaitsForTheRewardsThenLeavesTheRoomAndRecordsTheMatch) {
  int inventoryChanges = 0, newRank = 0;
  auto& signals = stage.GetService<SignalDispatcher>();
  const Subscription inventory = signals.AddListener<InvalidateInventoryItems>([&] { ++inventoryChanges; });
  const Subscription ranks =
      signals.AddListener<MilestoneProgressionNewRankSignal>([&](const auto& signal) { newRank = signal.newRank; });
  room->State().lots.resize(1);
  stage.OpenScriptedMatch().SellLot(0, "ada");
  stage.Pass(8, 0.1);
  EXPECT_FALSE(std::ranges::count(room->Sent, "leave") || System<Scenes>().IsLoaded("ResultsScene"));

  progression.SetTrophiesEarned(30);  // by a sale that the lobby hasn't celebrated yet
  Earn(12);
  room->SendRewards();
  stage.Pass(0.5, 0.1);
  EXPECT_EQ(room->Sent.back(), "leave");
  EXPECT_TRUE(System<Scenes>().IsLoaded("ResultsScene") && KvApp::Audio().IsSoundPlaying(BGMFiles::Results));
  EXPECT_EQ(KvPlayerPrefs::Get("LAST_ROOM_ID", ""), "scripted");
  EXPECT_EQ(progression.GetNewTrophies(), 42);
  EXPECT_EQ(stage.Await(progression.GetCurrentTrophies()), 32);
  EXPECT_EQ(inventoryChanges + newRank, 0);
  EXPECT_TRUE(std::ranges::any_of(stage.Events, [](const std::string& event) {
    return event.starts_with("kv_virtual_transaction") && event.contains("=Auction");
  }));

  room = std::make_shared<Testing::ScriptedRoom>();
  room->NewRank = 2;
  PlayToResults({{"me", 0}});
  EXPECT_EQ(inventoryChanges, 1);
  EXPECT_EQ(newRank, 2);
}

TEST_F(ResultsTest, APlayerAtTheLastRankEarnsNoTrophies) {
  StartWithTrophies(1'000'000);
  room->State().players["me"].trophiesEarned = room->State().players["ada"].trophiesEarned = 12;
  PlayToResults();
  EXPECT_FALSE(progression.HasNewTrophies());
  PassUntilRowsStand();
  EXPECT_EQ(Column("Trophies"), (Texts{"+12", "0", "0", "0"}));
}

TEST_F(ResultsTest, LeaguePointsFollowFromOneRequestAndTheMatchIsCounted) {
  StartWithTrophies(LeagueTrophies);
  KvPlayerPrefs::Set("last_count_played_auction_league_id", "s7");
  KvPlayerPrefs::Set("count_of_played_auction", 4);
  stage.Pass(0.1);
  stage.Http.Requests.clear();  // the notifications have asked for the league, too
  stage.Services.Add(
      {.Path = "/league/player", .Status = 200, .Body = R"({"league": {"id": "s7", "status": "ACTIVE"}})", .Delay = 4});
  PlayToResults({{"ada", 300}, {"bo", -250}});
  PassUntilRowsStand();
  EXPECT_EQ(Column("Profit"), (Texts{"$ 300", "$ 0", "$ 0", "$ -250"}));
  EXPECT_EQ(Column("LeaguePoints"), Texts{});

  stage.Pass(2, 0.1);
  EXPECT_EQ(Column("LeaguePoints"), (Texts{"300", "0", "0", "0"}));
  EXPECT_EQ(stage.Http.Count("GET", "/league/player"), 1);
  EXPECT_EQ(KvPlayerPrefs::Get("count_of_played_auction", 0), 5);
  EXPECT_FALSE(KvPlayerPrefs::HasKey("should_log_start_league"));
}

TEST_F(ResultsTest, ANewSeasonStartsTheCountAgain) {
  StartWithTrophies(LeagueTrophies);
  KvPlayerPrefs::Set("last_count_played_auction_league_id", "s7");
  KvPlayerPrefs::Set("count_of_played_auction", 4);
  RunLeague("s8");
  PlayToResults();
  PassUntilRowsStand();
  EXPECT_EQ(KvPlayerPrefs::Get("count_of_played_auction", 0), 1);
  EXPECT_EQ(KvPlayerPrefs::Get("last_count_played_auction_league_id", ""), "s8");
  EXPECT_TRUE(KvPlayerPrefs::Get("should_log_start_league", false));
}

struct NoLeague {
  const char* Name;
  int Trophies;
  const char* Status;
  const char* Trouble = nullptr;
  const char* Error = nullptr;
};

class ResultsWithoutLeague : public ResultsTest, public testing::WithParamInterface<NoLeague> {};

TEST_P(ResultsWithoutLeague, ShowsTheRowsAndOkWorks) {
  StartWithTrophies(GetParam().Trophies);
  if (GetParam().Trouble) stage.Services.Add(LocalServices::ParseTrouble(GetParam().Trouble));
  if (GetParam().Error) stage.ExpectLog(GetParam().Error);
  RunLeague("s7", GetParam().Status);
  PlayToResults();
  PassUntilRowsStand();
  stage.Pass(20, 0.1);
  EXPECT_EQ(Column("Name").size(), 4);
  EXPECT_EQ(Column("LeaguePoints"), Texts{});
  EXPECT_FALSE(KvPlayerPrefs::HasKey("count_of_played_auction"));
  EXPECT_TRUE(stage.Find("Results/Ok")->Interactable);
}

INSTANTIATE_TEST_SUITE_P(, ResultsWithoutLeague,
                         testing::Values(NoLeague{"RankTooLow", LeagueTrophies - 1, "ACTIVE"},
                                         NoLeague{"SeasonNotStarted", LeagueTrophies, "SCHEDULED"},
                                         NoLeague{"LeagueDown", LeagueTrophies, "ACTIVE",
                                                  "/league/player status=404 always"},
                                         NoLeague{"ServerDown", LeagueTrophies, "ACTIVE", "* status=404 always",
                                                  "The trophy sequence failed"}),
                         [](const auto& test) { return test.param.Name; });

TEST_F(ResultsTest, OnlyAnEventsMatchReportsThePlaceToTheLobby) {
  auto& board = stage.GetService<SignalBoard>();
  board.Publish(AuctionArenaParams{"City01", false});
  PlayToResults();
  PassUntilRowsStand();
  EXPECT_FALSE(board.HasPublishedSignal<EventAuctionResults>());

  board.Publish(AuctionArenaParams{"Event01", true});
  room = std::make_shared<Testing::ScriptedRoom>();
  Earn(5);
  PlayToResults();
  stage.Pass(1, 0.1);
  const auto result = board.Look<EventAuctionResults>();
  ASSERT_TRUE(result);
  EXPECT_EQ(result->PlayerPosition, 1);
  EXPECT_EQ(result->EventId, "Event01");
  EXPECT_TRUE(std::ranges::any_of(stage.Events, [](const std::string& event) { return event.contains("=Event"); }));
}

TEST_F(ResultsTest, TheTrophiesAndALevelUpPlayBeforeOk) {
  Earn(35);  // from 20 to 55, past the 50 of the next level
  PlayToResults();
  PassUntilRowsStand();
  EXPECT_TRUE(stage.Has("20 / 50"));
  stage.PassUntil([] { return System<Scenes>().IsLoaded("MilestoneAchievedPopUp"); });
  stage.Pass(5, 0.1);
  EXPECT_FALSE(stage.Find("Results/Ok")->Interactable);

  stage.PressBack();
  Testing::TapThroughReveal(stage);  // the level has brought a chest
  PassUntilOk();
  EXPECT_TRUE(stage.Has("55 / 100"));
  EXPECT_FALSE(progression.HasNewTrophies() || IsRouterOpen());
  stage.Tap("Results/Ok");
  EXPECT_TRUE(IsRouterOpen());
}

TEST_F(ResultsTest, AWinnerWithoutASlotForTheChestIsToldSo) {
  const struct {
    int slots, pending;
    bool isFull;
  } cases[] = {{4, 0, true}, {4, -1, false}, {3, -1, false}};
  for (const auto& [slots, pending, isFull] : cases) {
    room = std::make_shared<Testing::ScriptedRoom>();
    stage.ChangePlayer([&](LocalServices::Player& player) {
      player.chestSlots.clear();
      for (int i = 0; i < slots; ++i)
        player.chestSlots.push_back({std::to_string(i), player.id, "basic", "LOCKED", DateTime()});
      player.pendingChest = pending;
    });
    stage.GetService<GachaController>().InvalidateCache();
    PlayToResults({{"me", 100}});
    PassUntilOk();
    EXPECT_EQ(stage.Has("Slots full!"), isFull) << slots << " " << pending;
  }
}

TEST_F(ResultsTest, OkAndTheBackKeyWaitForTheShowAndLeaveOnce) {
  stage.GetService<SignalBoard>().Publish(AuctionArenaParams{"City01"});
  PlayToResults();
  PassUntilRowsStand();
  stage.PressBack();
  EXPECT_FALSE(IsRouterOpen());

  PassUntilOk();
  const Ref<Button> ok = stage.Get<Button>("Results/Ok");
  ok->Clicked.Listen(*ok, [&] { EXPECT_FALSE(ok->Interactable); });
  stage.PressBack();
  EXPECT_TRUE(IsRouterOpen());
  EXPECT_FALSE(stage.GetService<SignalBoard>().HasPublishedSignal<AuctionArenaParams>());
}

}  // namespace
}  // namespace Gavelon
