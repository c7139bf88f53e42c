#include <gtest/gtest.h>

#include "framework/core/persistence/KvPlayerPrefs.h"
#include "game/core/constants/PlayerPrefsConstants.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/items/ItemPriceCalculator.h"
#include "game/core/scenes/WithRecord.h"
#include "game/onboarding/OfflineConfig.h"
#include "game/onboarding/screens/OnboardingHighlightController.h"
#include "game/pawnshop/haul/HaulSignals.h"
#include "game/pawnshop/haul/screens/HaulOnboardingController.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

class HaulTutorial : public testing::Test {
 protected:
  HaulTutorial() {
    stage.LoadConfiguration();
    KvPlayerPrefs::Set(PlayerPrefsConstants::HAS_SHOWN_HAUL_TRUCK_ONBOARDING, false);
  }

  void OpenHaul(bool isOnboarding) {
    KvPlayerPrefs::Set(PlayerPrefsConstants::HAS_SHOWN_TUTORIAL, !isOnboarding);
    System<Scenes>().LoadAdditive(SceneNameConstants::Haul,
                                  WithRecord(OnHaulOpenedSignal{.isOnboarding = isOnboarding}));
  }
  void TapOn(std::string_view text) {
    stage.PassUntilShown(text);
    stage.Pass(0.6);
    stage.TapAt({540, 900});
  }

  Testing::GameStage stage;
};

// A new player begins on the server with what the tutorial has brought.
TEST_F(HaulTutorial, TheFirstSaleLeavesThePlayerWithTheServersCoins) {
  stage.GetService<ItemPriceCalculator>().SwitchToOfflineDao(
      [](std::string_view id, ItemQualityState state) { return TutorialPrices().GetItemPrice(id, state); });
  stage.RemoteValues["HaulRemoteConfig"] = "{}";  // no ads
  // A tester may begin again after the pawn shop.
  KvPlayerPrefs::Set(PlayerPrefsConstants::HAS_SHOWN_PAWNSHOP_ONBOARDING, true);
  const std::string before = ToJson(stage.StoredPlayer());
  const int coins = stage.StoredPlayer().currencies.softCurrency;
  OpenHaul(true);
  TapOn("All of this is yours now!");
  EXPECT_EQ(stage.TextOf("SoftCurrency"), "1400");
  EXPECT_TRUE(stage.Has("Sell for $500") && stage.Has("Ad: sell for $600"));
  stage.PressBack();  // would sell without the bonus
  TapOn("A dealer takes the lot.");
  stage.Pass(0.6);
  stage.TapAt(stage.Find("Sell")->ScreenBounds().Center());
  stage.Tap("SellWithAd");
  stage.PassUntilShown("Sold at 120%");
  stage.PassUntil([&] { return stage.TextOf("SoftCurrency") == std::to_string(coins); });
  stage.PassUntil([] { return !System<Scenes>().IsLoaded(SceneNameConstants::Haul); });
  EXPECT_FALSE(System<Scenes>().IsLoaded(OnboardingHighlightController::SceneName));
  EXPECT_EQ(ToJson(stage.StoredPlayer()), before);
  std::string actions;
  for (const std::string& event : stage.Events)
    if (event.starts_with("onboarding_step_finished")) actions += event.substr(37, 3);
  EXPECT_EQ(actions, "28 29 30 ");
}

TEST_F(HaulTutorial, TheSpeakerIsOutsideUntilTheFirstLine) {
  OpenHaul(true);
  stage.PassUntil([&] { return stage.Find("Speaker/Bubble"); });
  const Rect bubble = stage.Find("Speaker/Bubble")->ScreenBounds();
  EXPECT_LT(bubble.x + bubble.width, 0);
}

TEST_F(HaulTutorial, TheBonusIsSoldByTheTapAfterTheOneThatEndsTheSpeech) {
  OpenHaul(true);
  TapOn("All of this is yours now!");
  stage.PassUntilShown("A dealer takes the lot.");
  const Vector2 button = stage.Find("SellWithAd")->ScreenBounds().Center();
  for (int tap = 0; tap < 2; ++tap) {
    stage.Pass(0.6);
    stage.TapAt(button);
  }
  stage.PassUntilShown("Sold at 120%");
}

TEST_F(HaulTutorial, TheTruckIsExplainedOnceAndThenThePlayerIsFree) {
  stage.ChangePlayer([](auto& player) {
    player.storage.push_back({.itemId = "item101", .quantity = 1, .haulQuantity = 1, .state = "WORN"});
  });
  OpenHaul(false);
  TapOn("The truck is small.");
  TapOn("The rest is sold on the spot");
  stage.Pass(1);
  stage.Tap("Item 0");
  stage.Await(System<Scenes>().Unload(SceneNameConstants::Haul));
  OpenHaul(false);
  stage.PassUntil([&] { return stage.Find("Collect") && stage.Find("Collect")->IsInteractable(); });
  stage.Pass(0.2);
  EXPECT_FALSE(System<Scenes>().IsLoaded(OnboardingHighlightController::SceneName));
}

}  // namespace
}  // namespace Gavelon
