#include "game/settings/RatingController.h"

#include "engine/core/PlatformInfo.h"
#include "engine/core/Scenes.h"
#include "engine/core/Waits.h"
#include "framework/core/app/IRatingProvider.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/services/remoteconfig/IRemoteConfig.h"
#include "game/core/constants/PlayerPrefsConstants.h"
#include "game/core/constants/RemoteConfigKeys.h"
#include "game/core/constants/SceneNameConstants.h"

namespace Gavelon {

using Prefs = PlayerPrefsConstants;

RatingController::RatingController()
    : RatingController(JsonDocument(KvApp::RemoteConfig().GetValue(RemoteConfigKeys::PopupRating))) {}

RatingController::RatingController(const JsonDocument& config)
    : TriggerRankUp(config["triggerRank"].Int()),
      TriggerCharLevelUp(config["triggerCharLevel"].Int()),
      isEnabled(!config["enabled"] || config["enabled"].Bool()) {}

bool RatingController::ShowRatingPopup(bool force) {
  if (!isEnabled && !force) return false;
  const std::string& version = System<PlatformInfo>().AppVersion;
  if (KvPlayerPrefs::GetOrDefault(Prefs::RATED_VERSION, "1.0") != version) {
    KvPlayerPrefs::Set(Prefs::HAS_RATED_KEY, false);
    KvPlayerPrefs::Set(Prefs::IS_FIRST_TIME_RATING, true);
  }
  KvPlayerPrefs::Set(Prefs::RATED_VERSION, version);
  if (KvPlayerPrefs::GetOrDefault(Prefs::HAS_RATED_KEY, false) && !force) return false;
  if (!IsOpen()) prompt = OpenPrompt();
  return true;
}

Task<> RatingController::OpenPrompt() {
  const Ref<Object> popup = co_await System<Scenes>().LoadAdditive(SceneNameConstants::RatingPopup);
  co_await Until([=] { return !popup; });
}

void RatingController::GoToRating() {
  KvPlayerPrefs::Set(Prefs::HAS_RATED_KEY, true);
  KvPlayerPrefs::Set(Prefs::IS_FIRST_TIME_RATING, false);
  KvApp::Rating().RateButton();
}

void RatingController::DismissRating() {
  KvPlayerPrefs::Set(Prefs::IS_FIRST_TIME_RATING, false);
  KvApp::Rating().LaterButton();
}

void RatingController::NeverRate() {
  KvPlayerPrefs::Set(Prefs::HAS_RATED_KEY, true);
  KvApp::Rating().NeverButton();
}

}  // namespace Gavelon
