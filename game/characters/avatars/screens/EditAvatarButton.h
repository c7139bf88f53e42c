#pragma once

#include "engine/ui/Widgets.h"
#include "game/Gavelon.h"

namespace Gavelon {

// The lobby's button that opens the customisation screen. Its badge says that a new level has unlocked an avatar item;
// the lobby that opens after a tap no longer shows it.
class EditAvatarButton final : public Component {
 public:
  Ref<Button> button;
  Ref<Widget> badge;

  void Started() override;
};

EditAvatarButton& AddEditAvatarButton(WidgetParent column);

}  // namespace Gavelon
