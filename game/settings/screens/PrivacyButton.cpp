#include "game/settings/screens/PrivacyButton.h"

#include "engine/data/Format.h"
#include "engine/data/Text.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/services/localization/Localize.h"
#include "framework/services/remoteconfig/IRemoteConfig.h"
#include "game/core/constants/RemoteConfigKeys.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/popups/screens/BasicPopup.h"

namespace Gavelon {

static bool IsEnabled() {
  const std::string value = KvApp::RemoteConfig().GetValue(RemoteConfigKeys::PrivacyOnLoginScreen);
  const std::string flag = ToLower(Trim(Replace(value, "\"", "")));
  if (!flag.empty() && flag != "true" && flag != "false")
    KvDebug::LogError(Format("{0} is neither true nor false", RemoteConfigKeys::PrivacyOnLoginScreen));
  return !flag.empty() && flag != "false";
}

void AddPrivacyButton(WidgetParent login) {
  if (!IsEnabled()) return;
  Button& button = AddButton(login, "Privacy", Localized("SettingsPrivacy"), ButtonKind::Plain);
  button.Size.y = 84;
  CaptionOf(button).Filling().Style.size = Theme::Body;
  button.Clicked.Listen(button, [] {
    KvApp::Audio().PlaySound("sfx_button_select");
    ShowPopup(SceneNameConstants::GdprPopup);
  });
}

}  // namespace Gavelon
