#include "game/lobby/news/NewsService.h"

#include "engine/core/Scenes.h"
#include "engine/data/Json.h"
#include "engine/data/Text.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/services/remoteconfig/IRemoteConfig.h"
#include "game/core/constants/PlayerPrefsConstants.h"
#include "game/core/constants/RemoteConfigKeys.h"
#include "game/core/constants/SceneNameConstants.h"

namespace Gavelon {

static JsonDocument CurrentNews() {
  return JsonDocument(KvApp::RemoteConfig().GetValue(RemoteConfigKeys::CurrentNews));
}

std::string NewsService::GetNewsUrl() {
  const JsonDocument news = CurrentNews();
  return std::string(Trim(news["URL"].Text()));
}

float NewsService::GetNewsCurrentVersion() {
  const JsonDocument news = CurrentNews();
  return static_cast<float>(news["version"].Number());
}

bool NewsService::HaveUnseenNews() {
  return KvPlayerPrefs::GetOrDefault(PlayerPrefsConstants::LAST_SHOWN_NEWS_VERSION, 0.0f) < GetNewsCurrentVersion();
}

void NewsService::DisplayNews() {
  KvPlayerPrefs::Set(PlayerPrefsConstants::LAST_SHOWN_NEWS_VERSION, GetNewsCurrentVersion());
  System<Scenes>().LoadAdditive(SceneNameConstants::NewsPopup);
}

}  // namespace Gavelon
