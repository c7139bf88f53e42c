#include "game/progression/milestones/MilestoneProgressionModel.h"

#include <gtest/gtest.h>

#include "framework/core/persistence/KvPlayerPrefs.h"
#include "game/core/api/RequestSignals.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/core/profile/ProfileSignals.h"
#include "game/progression/milestones/MilestoneSignals.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

class MilestoneTest : public testing::Test, public Owner {
 protected:
  MilestoneTest() {
    Configure(R"([{"rank": 0, "trophies": 0}, {"rank": 1, "trophies": 100, "unlocks": ["Haul"]},
                  {"rank": 2, "trophies": 250, "unlocks": ["Pawnshop", "STOP"]}, {"rank": 3, "trophies": 500}])");
  }
  void Configure(std::string_view section) {
    const JsonDocument document(section);
    stage.GetService<MilestoneRepository>().ReadSection(document.Root());
  }
  // Balances arrive with a response.
  void Receive(int rank, int trophies) {
    stage.GetService<CurrencyModel>().Put(SerializedCurrencies{.trophies = trophies, .rank = rank});
  }
  MilestoneProgressionModel& Model() { return stage.GetService<MilestoneProgressionModel>(); }

  Testing::GameStage stage;
};

TEST_F(MilestoneTest, JoinsTheBalancesWithTheConfiguration) {
  stage.ChangePlayer([](auto& player) { player.currencies.trophies = 180; });
  const auto first = Model().GetMilestones(), second = Model().GetMilestones();
  EXPECT_EQ(stage.Await(first), stage.Await(second));
  EXPECT_EQ(stage.Http.Count("GET", "/me"), 1);

  std::string rows;
  for (const Milestone& row : *first.Result())
    rows +=
        Format("{0} {1} {2} {3}; ", row.Unlocked, row.RequiredTrophies, row.TrophiesToNextRank, row.CollectedTrophies);
  EXPECT_EQ(rows, "True 0 100 180; True 100 250 80; False 250 500 -70; False 500 0 -320; ");
  EXPECT_EQ(stage.Await(Model().GetCurrentMilestone())->Config->rank, 1);
  EXPECT_TRUE(Model().IsUnlocked("haul") && Model().IsUnlocked("HAUL"));
  EXPECT_FALSE(Model().IsUnlocked("pawnshop"));
  EXPECT_EQ(Model().GetLevelUnlock("PawnShop"), 3);
  EXPECT_EQ(Model().GetLevelUnlock("catalog"), 0);
}

TEST_F(MilestoneTest, FollowsBalancesThatArriveWithAResponse) {
  Receive(1, 180);
  const auto before = Model().CachedMilestones();
  Receive(1, 180);
  EXPECT_EQ(Model().CachedMilestones(), before);
  Receive(1, 200);
  EXPECT_EQ(Model().CachedMilestones()->at(1).CollectedTrophies, 100);
  Receive(2, 260);
  EXPECT_TRUE(Model().IsUnlocked("stop"));

  stage.GetService<CurrencyModel>().InvalidateCache();
  EXPECT_FALSE(Model().CachedMilestones());
  EXPECT_TRUE(Model().IsUnlocked("stop")) << "until the next list is built";
  EXPECT_EQ(stage.Await(Model().GetCurrentMilestone())->Config->rank, 1);
  EXPECT_FALSE(Model().IsUnlocked("stop"));
}

TEST_F(MilestoneTest, FailsWithoutBalancesAndTriesAgain) {
  stage.Services.Add({.Path = "/me", .Status = 403});
  EXPECT_THROW(stage.Await(Model().GetMilestones()), RequestFailureException);
  EXPECT_EQ(stage.Await(Model().GetMilestones())->size(), 4);
}

TEST_F(MilestoneTest, CountsTheRanksOfThePendingTrophies) {
  const struct {
    int rank, trophies, pending, gained;
    bool wasAtTheTop;
  } cases[] = {{3, 520, 300, 2, false}, {3, 520, 20, 0, true},   {3, 520, 21, 1, false}, {3, 520, 0, 0, true},
               {0, 50, 50, 0, false},   {2, 260, 999, 0, false}, {9, 900, 500, 1, false}};
  for (const auto& [rank, trophies, pending, gained, wasAtTheTop] : cases) {
    SCOPED_TRACE(Format("{0} of {1}", pending, trophies));
    Receive(rank, trophies);
    Model().SetTrophiesEarned(pending);
    EXPECT_EQ(stage.Await(Model().GetNewRanks()), gained);
    EXPECT_EQ(stage.Await(Model().HasNewRank()), gained > 0);
    EXPECT_EQ(stage.Await(Model().HasAlreadyReachedMaxRank()), wasAtTheTop);
  }
  stage.GetService<CurrencyModel>().InvalidateCache();
  EXPECT_EQ(Model().GetNewRanks(520, 300, 3), 2) << "it needs no cached list";
}

TEST_F(MilestoneTest, KeepsPendingTrophiesAndShownUnlocksOverAKill) {
  Model().SetTrophiesEarned(50);
  Model().SetTrophiesEarned(100);
  Model().ConsumeTrophies(40);
  EXPECT_FALSE(Model().GetHasShownUnlock("Stop"));
  Model().SetHasShownUnlock("STOP");
  stage.Kill();
  EXPECT_EQ(Model().GetNewTrophies(), 60);
  EXPECT_TRUE(Model().GetHasShownUnlock("stop"));
  EXPECT_FALSE(Model().GetHasShownUnlock("haul"));
  Model().ConsumeTrophies(70);
  EXPECT_EQ(Model().GetNewTrophies(), 0);
  Model().ConsumeTrophies();
  EXPECT_FALSE(Model().HasNewTrophies());
}

// The game is killed during a match or a sale, which the server settles meanwhile.
TEST_F(MilestoneTest, FindsTheTrophiesThatItHasMissed) {
  stage.Credit("trophies", 70);
  const int known = stage.Await(Model().GetCurrentTrophies());
  Model().AddTrophiesEarned(5);  // of another sale, and already in the balances
  Model().ExpectTrophies();
  stage.Credit("trophies", 12);
  stage.Kill();
  stage.Await(Model().AddMissedTrophies());
  EXPECT_EQ(stage.Await(Model().GetCurrentTrophies()), known + 12);
  EXPECT_EQ(Model().GetNewTrophies(), 5 + 12);

  Model().ExpectTrophies();
  Model().AddTrophiesEarned(3);
  stage.Credit("trophies", 100);  // on another device, where the player has seen them
  stage.Kill();
  stage.Await(Model().AddMissedTrophies());
  EXPECT_EQ(Model().GetNewTrophies(), 5 + 12 + 3);
}

TEST_F(MilestoneTest, AnnouncesANewRankAndItsOwnFeatures) {
  std::string announced;
  auto& signals = stage.GetService<SignalDispatcher>();
  signals.AddListener<MilestoneProgressionNewRankSignal>(
      *this, [&](auto& signal) { announced += Format("{0} ", signal.newRank); });
  signals.AddListener<MilestoneUnlockedSignal>(*this, [&](auto& signal) { announced += signal.unlockedId + " "; });
  Receive(0, 0);
  Model().ConsumeLogMilestoneAnalytics();
  Model().SetNewRank(2);
  Model().SetNewRank(2);
  EXPECT_EQ(announced, "2 pawnshop stop 2 ");
  EXPECT_TRUE(Model().IsUnlocked("stop"));
  EXPECT_FALSE(Model().HasLoggedMilestoneAnalytics());

  stage.LoadConfiguration();
  Model().SetNewRank(29);
  EXPECT_FALSE(KvPlayerPrefs::HasKey("HAS_NEW_AVATAR"));
  Model().SetNewRank(3);
  EXPECT_TRUE(KvPlayerPrefs::Get("HAS_NEW_AVATAR", false));
  stage.ExpectLog("Invalid MilestoneConfig Id=99");
  Model().SetNewRank(99);
}

TEST_F(MilestoneTest, TheLowerOfTwoMilestonesUnlocksAFeature) {
  Configure(R"([{"rank": 3, "trophies": 500, "unlocks": ["haul"]}])");
  stage.ExpectLog("Trying to add unlock level for id haul more than once");
  Receive(1, 100);
  EXPECT_EQ(Model().GetLevelUnlock("haul"), 2);
}

TEST_F(MilestoneTest, SortsTheRewardsForDisplay) {
  Configure(R"([{"rank": 0, "rewards": [
    {"rewardId": "hardCurrency", "rewardType": "currency", "amount": 1},
    {"rewardId": "softCurrency", "rewardType": "currency", "amount": "25"},
    {"rewardId": "z", "rewardType": "gacha", "amount": 1}, {"rewardId": "a", "rewardType": "gacha", "amount": 1},
    {"rewardId": "item", "rewardType": "item", "amount": 1}, {"rewardId": "token", "rewardType": "characterToken", "amount": 1},
    {"rewardId": "person", "rewardType": "character", "amount": 1}, {"rewardId": "city", "rewardType": "city", "amount": 1}]}])");
  std::string order;
  for (const RewardConfig& reward : stage.Await(Model().GetMilestones())->front().Config->rewards)
    order += Format("{0} {1}, ", reward.amount, reward.rewardId);
  EXPECT_EQ(order, "1 city, 1 person, 1 token, 1 z, 1 a, 1 item, 25 softCurrency, 1 hardCurrency, ");
}

}  // namespace
}  // namespace Gavelon
