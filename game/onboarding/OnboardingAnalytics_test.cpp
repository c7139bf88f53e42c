#include "game/onboarding/OnboardingAnalytics.h"

#include <gtest/gtest.h>

#include "engine/data/Format.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

using enum OnboardingActions;

TEST(OnboardingAnalytics, SendsTheNumberAndNameOfEachStep) {
  Testing::GameStage stage;
  OnboardingAnalytics::TriggerAction(FTUEIntro_AcceptGDPR);
  OnboardingAnalytics::TriggerOptionalAction(FTUEAuct1_InspectTap);
  OnboardingAnalytics::TriggerAction(FTUEHUB_Play);
  OnboardingAnalytics::LogAction(FTUEPower_Calc_stop, true);
  const auto event = [](int number, const char* name, int optional) {
    return Format("onboarding_step_finished step_number={0} step_name={1} optional={2} onboarding_version=4", number,
                  name, optional);
  };
  EXPECT_EQ(stage.Events, (std::vector{event(1, "FTUEIntro_AcceptGDPR", 0), event(10, "FTUEAuct1_InspectTap", 1),
                                       event(39, "FTUEHUB_Play", 0), event(70, "FTUEPower_Calc_stop", 1)}));
}

TEST(OnboardingAnalytics, OnlyWarnsOfAnUnassignedStep) {
  Testing::GameStage stage;
  OnboardingAnalytics::TriggerAction(Unassigned);
  EXPECT_TRUE(stage.Events.empty());
  EXPECT_TRUE(stage.Log().back().contains("Trying to log an unassigned Onboarding Action!"));
}

}  // namespace
}  // namespace Gavelon
