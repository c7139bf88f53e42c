#pragma once

#include "engine/data/Enum.h"
#include "framework/core/analytics/KvAnalytics.h"
#include "game/Gavelon.h"

namespace Gavelon {

// What a new player has done, step by step. Names and numbers are those of the reports.
enum class OnboardingActions { FTUEIntro_AcceptGDPR = 1, FTUEIntro_Play = 6 };
BOOST_DESCRIBE_ENUM(OnboardingActions, FTUEIntro_AcceptGDPR, FTUEIntro_Play)

class OnboardingAnalytics {
 public:
  static constexpr int ONBOARDING_VERSION = 4;

  static void TriggerAction(OnboardingActions action) {
    KvAnalytics::Instance().SendEvent("onboarding_step_finished", {{"step_number", static_cast<int>(action)},
                                                                   {"step_name", std::string(EnumName(action))},
                                                                   {"optional", false},
                                                                   {"onboarding_version", ONBOARDING_VERSION}});
  }
};

}  // namespace Gavelon
