#pragma once

#include <cstdint>

#include "engine/motion/Animator.h"
#include "engine/ui/Widgets.h"
#include "game/characters/powers/screens/PowerImage.h"

namespace Gavelon {

// The button that fires the player's first power, with the uses that are left. After a tap it is off until the cooldown
// ends or the choice of a target is cancelled; after the last use it stays off. It also returns when the room doesn't
// carry the power out, because the power still rests or the connection was lost. A player without a power sees none.
class PowerButtonUI final : public Component {
 public:
  Ref<Button> powerButton;
  Ref<Animator> buttonAnimator;
  Ref<PowerImage> firstPowerImage;
  Ref<PowerImage> secondPowerImage;
  Ref<Label> currentPowerAmountText;

  void Created() override;
  void LateUpdate() override;

 private:
  void OnButtonClick();
  void OnPowersChanged();
  void ShowUses();
  void ResetButton();
  Task<> ReturnUnlessUsed();

  TaskGroup untilUsed;
  std::int64_t lastUse = 0;
};

// Returns the widget around the button: switch that one off to suspend the button without changing its state.
Widget& AddPowerButton(WidgetParent parent);

}  // namespace Gavelon
