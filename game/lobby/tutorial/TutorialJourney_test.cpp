// The whole tutorial, from an empty device to the real pawn shop.

#include <gtest/gtest.h>

#include "engine/core/Scenes.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/onboarding/OnboardingDAO.h"
#include "game/progression/cities/screens/InitNewLevelAnimationController.h"
#include "testing/FirstWeek.h"

namespace Gavelon {
namespace {

class TutorialJourney : public testing::Test {
 protected:
  static bool IsOpen(std::string_view scene) { return System<Scenes>().IsLoaded(scene); }

  auto Balances() { return stage.Await(stage.GetService<CurrencyModel>().Get()); }
  int Coins() { return Balances()->SoftCurrency; }

  Testing::GameStage stage{Testing::StartAt::FirstFrame};
  Testing::FirstWeek player{stage};
};

TEST_F(TutorialJourney, LeadsAPlayerWhoTapsOnlyWhatIsPointedAtIntoTheRealGame) {
  player.GoOnUntil("begin", [] { return IsOpen(SceneNameConstants::GameMainOffline); });
  const std::string account = ToJson(stage.StoredPlayer().currencies);
  player.GoOnUntil("level up", [this] { return stage.Has("Your first level-up! The prizes are yours already."); });
  player.GoOnUntil("know the lobby", [] { return OnboardingDAO().GetCurrentStep() == OnboardingSteps::Finished; });
  EXPECT_EQ(ToJson(stage.StoredPlayer().currencies), account);
  EXPECT_EQ(Coins(), 2000);
  EXPECT_EQ(stage.TextOf("SoftCurrency"), "2000");
  EXPECT_TRUE(IsOpen(SceneNameConstants::ProgressionUI));

  stage.Credit("trophies", 30);  // the real matches
  stage.Restart();
  stage.PassUntil([] { return IsOpen(InitNewLevelAnimationController::SceneName); }, 60);
  player.GoOnUntil("enter the pawn shop", [this] { return stage.Has("Your pawn shop is open!"); });
  const std::string before = ToJson(stage.StoredPlayer().currencies);
  const int coins = stage.StoredPlayer().currencies.softCurrency;
  EXPECT_EQ(Coins(), coins);
  EXPECT_EQ(Balances()->Energy, 10);
  player.GoOnUntil("sell something", [] { return OnboardingDAO().HasFinishedOnboarding(); });
  EXPECT_EQ(ToJson(stage.StoredPlayer().currencies), before);
  EXPECT_EQ(Coins(), coins);
  EXPECT_EQ(Balances()->Energy, 10);
  stage.Pass(1);
  stage.Tap("PawnShop");
  stage.PassUntil([] { return IsOpen(SceneNameConstants::PawnShopController); });
}

}  // namespace
}  // namespace Gavelon
