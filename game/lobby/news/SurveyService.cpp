#include "game/lobby/news/SurveyService.h"

#include <fmt/format.h>

#include "engine/core/Scenes.h"
#include "engine/data/Json.h"
#include "framework/core/analytics/KvAnalytics.h"
#include "framework/core/app/KvApp.h"
#include "framework/services/remoteconfig/IRemoteConfig.h"
#include "game/core/constants/RemoteConfigKeys.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/progression/milestones/MilestoneProgressionModel.h"

namespace Gavelon {

SurveyService::SurveyService(MilestoneProgressionModel& milestones) : progression(milestones) { ConfigSurvey(0); }

bool SurveyService::ConfigSurvey(int milestone) {
  const JsonDocument surveys(KvApp::RemoteConfig().GetValue(RemoteConfigKeys::Survey));
  surveyAddress = surveys[GetSurveyKey(milestone)].Text();
  return !surveyAddress.empty();
}

void SurveyService::DisplaySurvey(int milestone) {
  if (!ConfigSurvey(milestone)) return;
  System<Scenes>().LoadAdditive(SceneNameConstants::SurveyScene);
  KvAnalytics::Instance().SendEvent("survey_button_click", {{"survey_title", GetSurveyKey(milestone)}});
}

Task<> SurveyService::DisplayCurrentSurvey() { DisplaySurvey(co_await progression.GetCurrentRank()); }

std::string SurveyService::GetSurveyKey(int milestone) { return fmt::format("milestone_{:02}_survey_link", milestone); }

}  // namespace Gavelon
