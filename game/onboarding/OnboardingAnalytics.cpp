#include "game/onboarding/OnboardingAnalytics.h"

#include <string>
#include <utility>

#include "engine/core/Console.h"
#include "engine/data/Text.h"
#include "framework/core/analytics/KvAnalytics.h"

namespace Gavelon {

static std::string NameOf(OnboardingActions action) {
  return std::string(Trim(Split(OnboardingActionNames, ',').at(std::to_underlying(action))));
}

void OnboardingAnalytics::LogAction(OnboardingActions action, bool optional) {
  if (action == OnboardingActions::Unassigned) return LogWarning("Trying to log an unassigned Onboarding Action!");
  KvAnalytics::Instance().SendEvent("onboarding_step_finished", {{"step_number", std::to_underlying(action)},
                                                                 {"step_name", NameOf(action)},
                                                                 {"optional", optional},
                                                                 {"onboarding_version", ONBOARDING_VERSION}});
}

}  // namespace Gavelon
