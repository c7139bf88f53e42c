#include "game/characters/roster/screens/CharacterUI.h"

#include <gtest/gtest.h>

#include "engine/core/Scenes.h"
#include "framework/services/localization/Localization.h"
#include "game/characters/roster/SkillConfig.h"
#include "game/characters/roster/screens/SkillUpgradePanel.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/currencies/CurrencyModel.h"
#include "testing/MatchStage.h"

namespace Gavelon {
namespace {

bool IsOpen(std::string_view scene) { return System<Scenes>().IsLoaded(scene); }

// Taps through the character screen. The player has the characters and coins that a test gives them.
class CharacterScreen : public testing::Test {
 protected:
  using Characters = decltype(LocalServices::Player::characters);

  void Become(Characters characters, int coins) {
    stage.ChangePlayer([&](auto& player) {
      player.characters = std::move(characters);
      player.currencies.softCurrency = coins;
    });
    stage.GetService<CharacterModel>().InvalidateCachedCharacterList();
    stage.GetService<CurrencyModel>().InvalidateCache();
    PassUntilUnlocked();
  }
  // The lobby first presents what is new.
  void PassUntilUnlocked() {
    stage.PassUntil([&] { return stage.Find("Characters")->IsInteractable(); }, 60);
    stage.Pass(1);
  }
  void OpenScreen() {
    stage.Tap("Characters");
    stage.PassUntil([&] { return stage.Find("char1"); });
    stage.Pass(0.5);
  }
  void CloseIntroduction() {
    stage.PassUntilShown("Every bidder has a knack.");
    for (int page = 0; page < 3; ++page) {
      stage.Pass(0.5);
      stage.Tap("Next");
    }
    stage.PassUntil([] { return !IsOpen(SceneNameConstants::CharacterOnboardingPopup); });
  }
  void OpenDetails(const std::string& id) {
    stage.Tap(id);
    stage.PassUntil([&] { return stage.Find("Stage"); });
    stage.Pass(0.5);
  }
  void CloseDetails() {
    stage.PressBack();
    stage.PassUntil([] { return !IsOpen(SceneNameConstants::CharSelect); });
  }
  bool CanTap(std::string_view button) const { return stage.Find(button)->IsInteractable(); }
  std::string PictureOf(std::string_view image) const {
    const PicturePtr& picture = stage.Get<Image>(image).Style.picture;
    return picture ? picture->Key : "";
  }

  Testing::MatchStage stage{Testing::StartAt::FirstFrame};
};

TEST_F(CharacterScreen, AnUnlockedCharacterIsSelectedAndPlaysTheNextMatchEvenAfterAKill) {
  Become({{"char1", {1, 0}}, {"char5", {0, 15}}}, 1500);
  OpenScreen();
  CloseIntroduction();
  EXPECT_TRUE(stage.Has("Professor Lintz")) << "the list opens where somebody can be unlocked";
  OpenDetails("char5");
  EXPECT_EQ(stage.TextOf("Upgrade"), "Unlock");
  EXPECT_EQ(stage.TextOf("Upgrade/Tokens"), "15/15");
  EXPECT_FALSE(CanTap("Select"));
  stage.Tap("LevelUp");
  stage.PassUntilShown("Level up");
  stage.Pass(1);
  EXPECT_EQ(stage.TextOf("Stage/Level"), "Level 1");
  EXPECT_EQ(stage.TextOf("Upgrade/Tokens"), "0/8");
  EXPECT_FALSE(CanTap("LevelUp"));
  EXPECT_EQ(stage.TextOf("SoftCurrency"), "1000");
  stage.Tap("Select");
  stage.PassUntil([] { return !IsOpen(SceneNameConstants::CharSelect); });
  EXPECT_EQ(stage.TextOf("char5/Level"), "Level 1");
  EXPECT_TRUE(stage.Find("char5/Selected"));
  EXPECT_FALSE(stage.Find("char1/Selected"));
  stage.PressBack();
  stage.Pass(1);
  EXPECT_EQ(PictureOf("MainView/Character"), "Characters/Full/char05");

  stage.Kill();
  stage.PlayToLobby();
  PassUntilUnlocked();
  EXPECT_EQ(PictureOf("MainView/Character"), "Characters/Full/char05");
  OpenScreen();
  stage.Pass(1);
  EXPECT_FALSE(IsOpen(SceneNameConstants::CharacterOnboardingPopup)) << "it is shown once";
  stage.JoinMatch();
  EXPECT_EQ(stage.Room().GetLocalPlayerData().PlayerCharacter, "char5");
}

TEST_F(CharacterScreen, ListsOwnedCharactersFirstAndRarerOnesHigher) {
  Become({{"char1", {1, 0}}, {"char9", {2, 5}}, {"char5", {0, 3}}}, 0);
  OpenScreen();
  CloseIntroduction();
  const char* order[] = {"char9", "char1", "char12", "char10", "char5", "char2"};
  for (const auto* id = order; id + 1 != std::end(order); ++id)
    EXPECT_GT(stage.Find(*id)->Bounds().Top(), stage.Find(id[1])->Bounds().Top()) << *id;
  EXPECT_EQ(stage.TextOf("char9/Skills"), "Cardboard Vision");
}

TEST_F(CharacterScreen, OpensAtTheFirstWhoCanBeUpgraded) {
  Become({{"char1", {1, 99}}, {"char9", {1, 0}}, {"char2", {0, 99}}}, 99);  // coins for nobody
  OpenScreen();
  CloseIntroduction();
  EXPECT_EQ(stage.Get<ScrollView>("Scroll").Offset(), 0);
  stage.PressBack();
  stage.Pass(1);
  Become({{"char1", {1, 0}}, {"char9", {1, 0}}, {"char4", {0, 99}}}, 100);
  OpenScreen();
  const Rect list = stage.Find("Scroll")->Bounds(), card = stage.Find("char4")->Bounds();
  EXPECT_GT(stage.Get<ScrollView>("Scroll").Offset(), 0);
  EXPECT_TRUE(card.Top() <= list.Top() && card.y >= list.y);
}

TEST_F(CharacterScreen, AnArrowMarksWhoCanBeUpgradedAndAPriceWhoLacksOnlyCoins) {
  Become({{"char1", {1, 12}}, {"char2", {1, 12}}, {"char3", {1, 11}}, {"char4", {0, 99}}}, 300);  // coins for one
  OpenScreen();
  CloseIntroduction();
  const auto marked = [&] {
    std::string ids;
    for (const char* id : {"char1", "char2", "char3", "char4"})
      if (stage.Find(std::string(id) + "/CanLevelUp")) ids += id;
    return ids;
  };
  EXPECT_EQ(marked(), "char1char2");
  OpenDetails("char1");
  stage.Tap("LevelUp");
  stage.PassUntilShown("Level 2");
  stage.Pass(1);
  CloseDetails();
  EXPECT_EQ(marked(), "");
  EXPECT_EQ(stage.TextOf("char2/NextLevelPrice"), "250");
  for (const char* lacksTokens : {"char1", "char3"})
    EXPECT_FALSE(stage.Find(std::string(lacksTokens) + "/NextLevelPrice")) << lacksTokens;
}

// One that costs too much, one whose second tap comes at once, and one that the server refuses.
TEST_F(CharacterScreen, NothingIsPaidTwiceOrWithoutALevel) {
  Become({{"char1", {1, 20}}, {"char2", {0, 40}}, {"char3", {10, 999}}}, 150);
  OpenScreen();
  CloseIntroduction();

  OpenDetails("char1");
  EXPECT_EQ(stage.TextOf("LevelUp"), "250");
  EXPECT_FALSE(CanTap("LevelUp"));
  CloseDetails();

  OpenDetails("char3");
  EXPECT_EQ(stage.TextOf("Upgrade"), "Max level");
  EXPECT_FALSE(stage.Find("LevelUp"));
  CloseDetails();

  OpenDetails("char2");
  stage.ChangePlayer([](auto& player) { player.characters["char2"].tokens = 9; });  // spent on another device
  const std::string before = ToJson(stage.StoredPlayer());
  stage.ExpectLog("errors/42259");
  stage.Tap("LevelUp");
  stage.Pass(1);
  EXPECT_EQ(stage.TextOf("Upgrade"), "Unlock");
  EXPECT_EQ(stage.TextOf("Upgrade/Tokens"), "9/10");
  EXPECT_FALSE(CanTap("Select"));
  EXPECT_EQ(ToJson(stage.StoredPlayer()), before);
  CloseDetails();

  stage.ChangePlayer([](auto& player) {
    player.characters["char2"].tokens = 40;
    player.currencies.softCurrency = 900;
  });
  stage.GetService<CharacterModel>().InvalidateCachedCharacterList();
  stage.GetService<CurrencyModel>().InvalidateCache();
  OpenDetails("char2");
  stage.Http.Latency = 0.5;
  stage.Tap("LevelUp");
  stage.PressBack();
  stage.PassUntilShown("Level up");
  const Vector2 button = stage.Find("LevelUp")->Bounds().Center();
  stage.TapAt(button);  // by a finger that was too fast
  stage.Pass(4);
  EXPECT_TRUE(IsOpen(SceneNameConstants::CharSelect)) << "the back key waits for the response";
  EXPECT_EQ(ToJson(stage.StoredPlayer().characters["char2"]), R"({"level":1,"tokens":30})");
}

TEST_F(CharacterScreen, ASilentLevelUpLetsThePlayerLeaveAfterTenSeconds) {
  Become({{"char1", {1, 20}}}, 900);
  OpenScreen();
  CloseIntroduction();
  OpenDetails("char1");
  stage.Services.Add({.Path = "/level-up", .Delay = 25});
  stage.Tap("LevelUp");
  for (const bool canLeave : {false, true}) {
    stage.Pass(9);
    EXPECT_EQ(CanTap(SceneNameConstants::CharSelect + std::string("/Close")), canLeave);
    EXPECT_FALSE(CanTap("LevelUp") || CanTap("Select"));
  }
}

TEST(SkillUpgradePanel, ShowsTheChanceNowAndAtTheNextLevelInEveryLanguage) {
  Testing::GameStage stage;
  stage.LoadConfiguration();
  int level = 0;
  System<Scenes>().Register("Skills", [&](Object& root) {
    Stack& column = AddColumn(root, "Column").Sized(824 - Display::Width, 0);
    for (const SkillConfig& skill : stage.GetService<SkillRepository>().GetAllConfigs())
      AddSkillUpgradePanel(column, skill, level);
  });
  for (const char* language : {"ja", "ru", "en"}) {
    Localization::SetCurrentLanguage(language);
    level = 3;
    stage.Open("Skills");
    stage.Pass(0.1);
  }
  EXPECT_EQ(stage.TextOf("xrayPeek/Description"), "14% chance to see what one closed box hides.");
  EXPECT_EQ(stage.TextOf("xrayPeek/Current"), "14%");
  EXPECT_EQ(stage.TextOf("xrayPeek/Next"), "16%");
  for (const int unchanged : {0, 10}) {
    level = unchanged;
    stage.Open("Skills");
    EXPECT_FALSE(stage.Find("Upgrade")) << "no better chance than at this level: " << unchanged;
  }
}

}  // namespace
}  // namespace Gavelon
