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

TEST(OnboardingDAO, AnAccountThatLogsInResumesByItsRank) {
  using enum OnboardingSteps;
  Testing::Stage stage;
  constexpr int pawnShopLevel = 3;
  const std::tuple<int, OnboardingSteps, bool> cases[] = {
      {0, FirstAuction, false}, {1, FirstAuction, false}, {2, PawnShop, false},
      {3, PawnShop, false},     {4, Finished, true},
  };
  for (const auto& [rank, step, isFinished] : cases) {
    OnboardingDAO progress;
    KvPlayerPrefs::Set(PlayerPrefsConstants::HAS_SHOWN_PAWNSHOP_ONBOARDING, true);  // with another account
    progress.ResumeAt(rank, pawnShopLevel);
    EXPECT_EQ(progress.GetCurrentStep(), step) << rank;
    EXPECT_EQ(progress.HasFinishedOnboarding(), isFinished) << rank;
    EXPECT_EQ(KvPlayerPrefs::Get(PlayerPrefsConstants::HAS_SHOWN_PAWNSHOP_ONBOARDING, true), step != FirstAuction);
  }
}

}  // namespace
}  // namespace Gavelon
