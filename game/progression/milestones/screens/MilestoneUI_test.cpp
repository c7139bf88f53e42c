#include "game/progression/milestones/screens/MilestoneUI.h"

#include <gtest/gtest.h>

#include "engine/data/Format.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/progression/cities/CityConfig.h"
#include "game/progression/milestones/MilestoneProgressionModel.h"
#include "game/progression/milestones/screens/MilestonePanelUI.h"
#include "testing/ChestReveal.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

class MilestonesScreenTest : public testing::Test {
 protected:
  MilestonesScreenTest() { stage.LoadConfiguration(); }

  void Open(int rank, int trophies, int pending = 0) {
    stage.GetService<CurrencyModel>().Put(SerializedCurrencies{.trophies = trophies, .rank = rank});
    stage.GetService<MilestoneProgressionModel>().SetTrophiesEarned(pending);
    stage.Open(SceneNameConstants::MilestonesScreen);
    stage.Pass(0.4);
  }
  MilestonePanelUI& Panel(int level) { return stage.Get<MilestonePanelUI>(Format("Level {0}", level)); }
  bool IsInTheMiddle(int level) { return Panel(level).Bounds().Contains(stage.Find("Road")->Bounds().Center()); }

  Testing::GameStage stage;
};

TEST_F(MilestonesScreenTest, OpensAtTheNextLevelOrAtOneThatHasNotBeenPlayed) {
  for (const auto& [pending, middle] : {std::pair(0, 5), std::pair(5, 5), std::pair(30, 4)}) {
    Open(3, 110, pending);
    EXPECT_TRUE(IsInTheMiddle(middle)) << pending;
    std::string states;
    for (int level = 2; level <= 6; ++level) states += Panel(level).statusAnimator->State() + " ";
    EXPECT_EQ(states, "Collected Collected Collected Active Open ");
  }
  EXPECT_EQ(stage.Find("Level 1"), nullptr);
  EXPECT_GT(Panel(3).Bounds().y, Panel(2).Bounds().y);
  EXPECT_EQ(Panel(2).distanceText->Text(), "010");
  EXPECT_EQ(Panel(13).distanceText->Text(), "120");
}

TEST_F(MilestonesScreenTest, AtTheLastLevelItShowsTheEndOfTheRoad) {
  Open(30, 15000);
  EXPECT_EQ(stage.Get<ScrollView>("Road").Offset(), 0);
  EXPECT_EQ(Panel(31).statusAnimator->State(), "Collected");
}

TEST_F(MilestonesScreenTest, EachRewardHasItsOwnPictureAndText) {
  Open(2, 60);
  EXPECT_EQ(stage.TextOf("Level 4/LevelStar"), "4");
  EXPECT_EQ(stage.TextOf("Level 4/softCurrency"), "$430");
  EXPECT_EQ(stage.TextOf("Level 4/hardCurrency"), "$8");
  EXPECT_EQ(stage.TextOf("Level 3/City02"), "Mildew Beach");
  EXPECT_NE(stage.Get<Image>("Level 3/City02/Picture").Style.picture,
            stage.Get<Image>("Level 3/char2/Picture").Style.picture);
}

TEST_F(MilestonesScreenTest, ACityWithoutABadgeShowsItsNameWithoutTheLight) {
  stage.GetService<CityRepository>().AddConfig({.Id = "City02", .CityBadge = "Badge/none"});
  stage.ExpectLog("Failed to load city badge! City02 ");
  Open(1, 20);
  EXPECT_EQ(stage.TextOf("Level 3/City02"), "Mildew Beach");
  EXPECT_EQ(stage.Get<Image>("Level 3/City02/Picture").Style.picture, nullptr);
  EXPECT_EQ(Panel(3).spinLightGroup->Alpha, 0);
}

TEST_F(MilestonesScreenTest, OpensFromTheLobbysTrophyBarAndClosesByButtonAndBackKey) {
  stage.Open(SceneNameConstants::Lobby);
  for (const bool byButton : {true, false}) {
    stage.PassUntilShown("20 / 50");
    stage.Tap("Milestones");
    stage.PassUntilShown("010");
    byButton ? stage.Tap("Exit") : stage.PressBack();
    stage.PassUntilShown("Play");
    EXPECT_FALSE(System<Scenes>().IsLoaded(SceneNameConstants::MilestonesScreen));
  }
}

TEST_F(MilestonesScreenTest, TheLobbyPlaysPendingTrophiesBeforeItsButtonsWork) {
  stage.Credit("trophies", 40);
  stage.GetService<CurrencyModel>().InvalidateCache();
  stage.GetService<MilestoneProgressionModel>().SetTrophiesEarned(40);
  stage.Open(SceneNameConstants::Lobby);
  stage.PassUntilShown("Mildew Beach");
  stage.Tap("Collect");
  EXPECT_FALSE(stage.Find("Play")->IsInteractable());
  Testing::TapThroughReveal(stage);
  for (const char* line : {"Welcome to Mildew Beach!", "Every hut on this sand is mine"}) {
    stage.PassUntilShown(line);
    stage.Pass(1);
    stage.Tap("Continue");
  }
  stage.PassUntil([&] { return stage.Find("Play")->IsInteractable(); });
  EXPECT_EQ(stage.TextOf("TrophyBar/Trophies"), "60 / 100");
}

}  // namespace
}  // namespace Gavelon
