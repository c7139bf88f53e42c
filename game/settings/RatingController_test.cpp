#include "game/settings/RatingController.h"

#include <gtest/gtest.h>

#include "framework/core/persistence/KvPlayerPrefs.h"
#include "game/characters/roster/CharacterModel.h"
#include "game/core/constants/PlayerPrefsConstants.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/core/popups/screens/BasicPopup.h"
#include "game/core/router/RouterService.h"
#include "game/settings/screens/RatingView.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

bool IsOpen(std::string_view scene) { return System<Scenes>().IsLoaded(scene); }

class RatingTest : public testing::Test {
 protected:
  void SetRank(int rank) {
    stage.ChangePlayer([&](LocalServices::Player& player) { player.currencies.rank = rank; });
    stage.GetService<CurrencyModel>().InvalidateCache();
  }
  // Until the prompt is shown, or the lobby's buttons are unlocked without it.
  bool AsksInLobby() {
    stage.LoadConfiguration();
    stage.Open(SceneNameConstants::Lobby);
    stage.PassUntil([&] { return IsOpen(SceneNameConstants::RatingPopup) || CanPlay(); });
    stage.Pass(1.5, 0.05);
    return IsOpen(SceneNameConstants::RatingPopup);
  }
  bool CanPlay() const { return stage.Find("Play") && stage.Find("Play")->IsInteractable(); }
  void Answer(std::initializer_list<const char*> buttons) {
    for (const char* button : buttons) {
      EXPECT_FALSE(CanPlay());
      stage.Tap(button);
      stage.Pass(1.2, 0.05);
    }
    EXPECT_FALSE(IsOpen(SceneNameConstants::RatingPopup));
    EXPECT_TRUE(CanPlay());
  }

  RatingTest() {
    stage.WaitingFrame = 0.05;
    for (const char* key : {PlayerPrefsConstants::HAS_RATED_KEY, PlayerPrefsConstants::RATED_VERSION})
      KvPlayerPrefs::DeleteValue(key);
    Configure(R"({"enabled": true, "triggerRank": 5, "triggerCharLevel": 4})");
  }

  void Configure(std::string config) {
    stage.RemoteValues["PopupRatingConfig"] = std::move(config);
    stage.Restart();
  }

  Testing::GameStage stage;
};

TEST_F(RatingTest, TheLobbyAsksFromARankOnUntilThePlayerHasAnswered) {
  SetRank(4);
  EXPECT_FALSE(AsksInLobby());
  SetRank(5);
  EXPECT_TRUE(AsksInLobby());
  System<Scenes>().FindFirst<RatingView>()->Cancel();
  EXPECT_TRUE(AsksInLobby()) << "later";
  Answer({"Yes", "Rate"});
  EXPECT_EQ(System<PlatformInfo>().OpenedAddresses.size(), 1);
  EXPECT_FALSE(AsksInLobby());
  EXPECT_TRUE(stage.GetService<RatingController>().ShowRatingPopup(true));
}

TEST_F(RatingTest, ARefusalCountsUntilTheVersionChanges) {
  SetRank(5);
  EXPECT_TRUE(AsksInLobby());
  Answer({"No"});
  EXPECT_FALSE(AsksInLobby());
  System<PlatformInfo>().AppVersion = "1.1.0";
  EXPECT_TRUE(AsksInLobby());
  stage.PressBack();
  stage.Pass(1);
  EXPECT_FALSE(AsksInLobby());
  EXPECT_TRUE(System<PlatformInfo>().OpenedAddresses.empty());
}

TEST_F(RatingTest, APromptThatTheRouterTakesAwayComesBackInTheNextLobby) {
  SetRank(5);
  EXPECT_TRUE(AsksInLobby());
  stage.GetService<RouterService>().OpenRouter(RoutingSource::ResultSend);
  stage.PassUntil([] { return !IsOpen(SceneNameConstants::RatingPopup); });
  EXPECT_TRUE(AsksInLobby());
  Answer({"Yes", "Never"});
}

TEST_F(RatingTest, ASecondTapOnYesRefusesNothing) {
  stage.Open(SceneNameConstants::RatingPopup);
  stage.Pass(1);
  const Vector2 yes = stage.Find("Yes")->ScreenBounds().Center();
  for (int tap = 0; tap < 2; ++tap) {
    stage.TapAt(yes);
    stage.Pass(0.5);
  }
  EXPECT_TRUE(stage.Find("Rate"));
}

TEST_F(RatingTest, SwitchedOffItWritesNothing) {
  Configure(R"({"enabled": "false"})");
  auto& rating = stage.GetService<RatingController>();
  EXPECT_EQ(rating.TriggerRankUp, 0);
  EXPECT_FALSE(rating.ShowRatingPopup(false));
  EXPECT_FALSE(KvPlayerPrefs::HasKey(PlayerPrefsConstants::RATED_VERSION));
  EXPECT_TRUE(rating.ShowRatingPopup(true));
}

TEST_F(RatingTest, ALevelUpAsksAfterItsCelebrationForTheFirstLevelAndFromTheFourthOn) {
  stage.LoadConfiguration();
  const CharacterConfig config = stage.GetService<CharacterRepository>().GetAllConfigs().front();
  for (const auto& [levelBefore, asks] : {std::pair{0, true}, {1, false}, {2, false}, {3, true}}) {
    stage.ChangePlayer([&](LocalServices::Player& player) {
      player.currencies.softCurrency = 1'000'000;
      player.characters[config.Id] = {.level = levelBefore, .tokens = 10'000};
    });
    stage.GetService<CurrencyModel>().InvalidateCache();
    stage.GetService<CharacterModel>().InvalidateCachedCharacterList();
    ShowPopup(SceneNameConstants::CharSelect, config);
    stage.PassUntil([&] { return stage.Find("LevelUp") && stage.Find("LevelUp")->IsInteractable(); });
    stage.Pass(0.5);
    stage.Tap("LevelUp");
    stage.PassUntilShown(Format("Level {0}", levelBefore + 1));
    stage.Pass(2);
    EXPECT_FALSE(IsOpen(SceneNameConstants::RatingPopup)) << "the confetti is still falling";
    if (asks) {
      stage.Tap("LevelUp");
      stage.Pass(2);
      EXPECT_FALSE(IsOpen(SceneNameConstants::RatingPopup)) << "so is that of the next level";
    }
    stage.Pass(1.5);
    EXPECT_EQ(IsOpen(SceneNameConstants::RatingPopup), asks) << levelBefore;
    if (asks) System<Scenes>().FindFirst<RatingView>()->Cancel();
    stage.Pass(1);
    stage.PressBack();
    stage.Pass(1);
  }
}

}  // namespace
}  // namespace Gavelon
