// The whole tutorial, from an empty device to the real pawn shop.

#include <gtest/gtest.h>

#include "engine/core/Scenes.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/onboarding/OnboardingDAO.h"
#include "game/onboarding/screens/InitNewLevelAnimationController.h"
#include "game/onboarding/screens/OnboardingHighlightController.h"
#include "testing/GameStage.h"
#include "testing/TutorialTap.h"

namespace Gavelon {
namespace {

class TutorialJourney : public testing::Test {
 protected:
  static bool IsOpen(std::string_view scene) { return System<Scenes>().IsLoaded(scene); }

  // Taps what the tutorial points at. Without a guide, the player uses the only button that goes on.
  void Obey() {
    if (IsOpen(SceneNameConstants::GachaOpen)) return stage.TapAt({540, 1000});  // a chest of the new level
    if (!IsOpen(OnboardingHighlightController::SceneName)) {
      for (const char* button :
           {"Collect/Skip", "Results/Ok", "MilestoneAchievedPopUp/Collect", "UnlockNewCity/Continue"})
        if (const Widget* found = stage.Find(button); found && found->IsInteractable())
          return stage.TapAt(found->ScreenBounds().Center());
      return;
    }
    if (const auto place = Testing::TutorialTap()) stage.TapAt(*place);
  }
  void ObeyUntil(const std::function<bool()>& condition, double limit = 400) {
    constexpr double pause = 0.5;
    for (double time = 0; !condition(); time += pause) {
      ASSERT_LT(time, limit) << "stuck at: " << testing::PrintToString(stage.Texts());
      Obey();
      stage.Pass(pause, 0.1);
    }
  }
  int Coins() { return stage.Await(stage.GetService<CurrencyModel>().Get())->SoftCurrency; }

  Testing::GameStage stage{Testing::StartAt::FirstFrame};
};

TEST_F(TutorialJourney, LeadsAPlayerWhoTapsOnlyWhatIsPointedAtIntoTheRealGame) {
  for (const char* button : {"Accept", "PlayAsGuest"}) {
    stage.PassUntil([&] { return stage.Find(button); }, 60);
    stage.Pass(0.5);
    stage.Tap(button);
  }
  stage.PassUntil([] { return IsOpen(SceneNameConstants::GameMainOffline); }, 60);
  const std::string account = ToJson(stage.StoredPlayer().currencies);
  ASSERT_NO_FATAL_FAILURE(ObeyUntil([] { return OnboardingDAO().GetCurrentStep() == OnboardingSteps::Finished; }));
  EXPECT_EQ(ToJson(stage.StoredPlayer().currencies), account);
  EXPECT_EQ(Coins(), 2000);
  EXPECT_EQ(stage.TextOf("SoftCurrency"), "2000");
  EXPECT_TRUE(IsOpen(SceneNameConstants::ProgressionUI));

  stage.Credit("trophies", 30);  // the real matches
  stage.Restart();
  stage.PassUntil([] { return IsOpen(InitNewLevelAnimationController::SceneName); }, 60);
  ASSERT_NO_FATAL_FAILURE(ObeyUntil([this] { return stage.Has("Your pawn shop is open!"); }));
  const std::string before = ToJson(stage.StoredPlayer().currencies);
  ASSERT_NO_FATAL_FAILURE(ObeyUntil([] { return OnboardingDAO().HasFinishedOnboarding(); }));
  EXPECT_EQ(ToJson(stage.StoredPlayer().currencies), before);
  EXPECT_EQ(Coins(), stage.StoredPlayer().currencies.softCurrency);
  stage.Pass(1);
  stage.Tap("PawnShop");
  stage.PassUntil([] { return IsOpen(SceneNameConstants::PawnShopController); });
}

}  // namespace
}  // namespace Gavelon
