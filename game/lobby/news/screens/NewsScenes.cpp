#include "engine/core/Scenes.h"
#include "framework/core/signals/GameServices.h"
#include "framework/services/localization/Localize.h"
#include "game/core/analytics/AnalyticsService.h"
#include "game/core/constants/AnalyticsConstants.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/lobby/news/NewsService.h"
#include "game/lobby/news/SurveyService.h"
#include "game/lobby/news/screens/WebPagePopup.h"

namespace Gavelon {

namespace {

void BuildNewsPopup(Object& root) {
  AddWebPagePopup(root, Localized("LobbyNews"), NewsService::GetNewsUrl());
  GameServices::GetService<AnalyticsService>().UpdateCurrentScreen(ScreenAnalyticConstants::NewsPopup);
}

void BuildSurveyScene(Object& root) {
  AddWebPagePopup(root, Localized("LobbySurvey"), GameServices::GetService<SurveyService>().GetCurrentSurveyAddress());
}

}  // namespace

void RegisterNewsScenes(Scenes& scenes) {
  scenes.Register(SceneNameConstants::NewsPopup, BuildNewsPopup, Layer::Popup);
  scenes.Register(SceneNameConstants::SurveyScene, BuildSurveyScene, Layer::Popup);
}

}  // namespace Gavelon
