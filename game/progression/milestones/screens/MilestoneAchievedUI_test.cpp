#include "game/progression/milestones/screens/MilestoneAchievedUI.h"

#include <fmt/ranges.h>
#include <gtest/gtest.h>

#include "game/core/constants/SceneNameConstants.h"
#include "game/progression/cities/CityConfig.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

MilestoneConfig Level(int rank, std::vector<RewardConfig> rewards = {}, std::vector<std::string> unlocks = {}) {
  return {rank, 0, std::move(rewards), std::move(unlocks)};
}

class LevelUpPopupTest : public testing::Test {
 protected:
  LevelUpPopupTest() { stage.LoadConfiguration(); }

  static Task<std::optional<PopupClosed>> Show(const MilestoneConfig& milestone) {
    return ShowPopup(SceneNameConstants::MilestoneAchievedPopUp, MilestoneAchievedUIOpenSignal{&milestone});
  }
  // The texts of the popup when all prizes have arrived, without its title and its button.
  std::string TextsOf(const MilestoneConfig& milestone) {
    const auto popup = Show(milestone);
    stage.Pass(3, 0.05);
    std::vector<std::string> texts = stage.Texts();
    std::erase_if(texts, [](const std::string& text) { return text == "Level up!" || text == "Collect"; });
    stage.PressBack();
    stage.Await(popup);
    return fmt::format("{}", fmt::join(texts, " | "));
  }

  Testing::GameStage stage;
};

TEST_F(LevelUpPopupTest, ShowsWhatTheLevelUnlocksAndGives) {
  constexpr int plain = 16, withAvatarItem = 4;
  const std::pair<MilestoneConfig, std::string> cases[] = {
      {Level(plain, {{"City02", "city", 1}}), "17 | Unlocked | New city\nMildew Beach"},
      {Level(plain, {{"levelup", "gacha", 2}, {"softCurrency", "currency", 500}}), "17 | Rewards | 2x | $500"},
      {Level(plain, {{"char2", "character", 1}, {"char4", "characterToken", 15}, {"hardCurrency", "currency", 8}}),
       "17 | Rewards | 15 | 8"},
      {Level(plain, {{"pawnGachaLevel", "currency", 1}}), "17"},
      {Level(plain, {}, {"calculator", "catalog", "stop", "pawnshop", "haul"}),
       "17 | Unlocked | New power\nCalculator | New power\nBid Boom | Now open\nPawn shop | Now open\nHaul truck"},
      {Level(withAvatarItem), "5 | Unlocked | Now open\nNew avatar items"},
  };
  for (const auto& [milestone, texts] : cases) EXPECT_EQ(TextsOf(milestone), texts);
}

TEST_F(LevelUpPopupTest, TheAvatarPrizeIsShownOnce) {
  EXPECT_EQ(TextsOf(*stage.GetService<MilestoneRepository>().GetConfig("4")),
            "5 | Unlocked | New power\nBid Boom | Now open\nNew avatar items | Rewards | 20 | 1x | $430 | 3");
}

TEST_F(LevelUpPopupTest, PrizesDropInOneAfterTheOther) {
  Show(*stage.GetService<MilestoneRepository>().GetConfig("2"));
  stage.PassUntilShown("Pawn shop");
  stage.Pass(0.15);
  EXPECT_FALSE(stage.Has("Mildew Beach"));
  stage.PassUntilShown("Mildew Beach");
  stage.Pass(0.15);
  EXPECT_FALSE(stage.Has("$430"));
  stage.PassUntilShown("$430");
}

TEST_F(LevelUpPopupTest, ACityWithoutABadgeKeepsItsText) {
  stage.GetService<CityRepository>().AddConfig({.Id = "City02", .CityBadge = "Badge/none"});
  stage.ExpectLog("Failed to load city badge! City02 ");
  EXPECT_EQ(TextsOf(Level(16, {{"City02", "city", 1}})), "17 | Unlocked | New city\nMildew Beach");
}

TEST_F(LevelUpPopupTest, WithoutARecordItShowsTheCurrentLevel) {
  stage.Open(SceneNameConstants::MilestoneAchievedPopUp);
  stage.PassUntilShown("$700");
  EXPECT_EQ(stage.TextOf("Level"), "2");
}

}  // namespace
}  // namespace Gavelon
