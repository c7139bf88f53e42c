#include "game/onboarding/OnboardingDAO.h"

#include <gtest/gtest.h>

#include "testing/Stage.h"

namespace Gavelon {
namespace {

TEST(OnboardingDAO, ProgressIsKeptAndABadValueStartsAnew) {
  Testing::Stage stage;
  OnboardingDAO progress;
  EXPECT_FALSE(progress.HasFinishedOnboarding());
  EXPECT_EQ(progress.GetCurrentStep(), OnboardingSteps::FirstAuction);

  progress.SetCurrentStep(OnboardingSteps::Finished);
  progress.FinishOnboarding();
  EXPECT_TRUE(OnboardingDAO().HasFinishedOnboarding());
  EXPECT_EQ(OnboardingDAO().GetCurrentStep(), OnboardingSteps::Finished);
  EXPECT_EQ(KvPlayerPrefs::Get("CURRENT_TUTORIAL_STEP", 0), 100);

  KvPlayerPrefs::Set("CURRENT_TUTORIAL_STEP", "soon");
  stage.ExpectLog("CURRENT_TUTORIAL_STEP can't be read");
  EXPECT_EQ(progress.GetCurrentStep(), OnboardingSteps::FirstAuction);
}

}  // namespace
}  // namespace Gavelon
