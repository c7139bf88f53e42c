#include "game/settings/FakeDoor.h"

#include "engine/data/Text.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/services/remoteconfig/IRemoteConfig.h"
#include "game/core/constants/PlayerPrefsConstants.h"
#include "game/core/constants/RemoteConfigKeys.h"

namespace Gavelon {

static std::string PreferenceOf(const FakeDoor& door) {
  return PlayerPrefsConstants::HAS_CLICKED_FAKE_DOOR + door.toggleKey;
}

bool FakeDoor::IsShown() const {
  const JsonDocument config(KvApp::RemoteConfig().GetValue(RemoteConfigKeys::FakeDoor));
  return IsSwitchedOn(config[toggleKey]) && !KvPlayerPrefs::GetOrDefault(PreferenceOf(*this), false);
}

void FakeDoor::Hide() const { KvPlayerPrefs::Set(PreferenceOf(*this), true); }

bool FakeDoor::IsSwitchedOn(JsonNode value) {
  const std::string text = value.Text();
  return !text.empty() && !EqualsIgnoreCase(text, "false");
}

}  // namespace Gavelon
