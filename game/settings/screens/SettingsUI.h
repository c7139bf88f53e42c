#pragma once

#include "engine/ui/Widgets.h"
#include "game/core/popups/screens/BasicPopup.h"

namespace Gavelon {

// The player's settings: language, sound, notifications, privacy and support. Every change takes effect at once.
class SettingsUI final : public BasicPopup {
 public:
  Ref<Button> nextLanguageButton;
  Ref<Button> previousLanguageButton;
  Ref<Button> privacyPolicyTextButton;
  Ref<Button> contactButton;
  // Each is on while its thing is off: a tap strikes the picture out.
  Ref<Toggle> musicToggleButton;
  Ref<Toggle> notificationsToggleButton;

  void Started() override;
};

void BuildSettings(Object& root);

// The lobby's button that opens them.
void AddSettingsButton(WidgetParent column);

}  // namespace Gavelon
