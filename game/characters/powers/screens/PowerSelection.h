#pragma once

#include <string>

#include "engine/motion/Animator.h"
#include "engine/ui/Widgets.h"
#include "game/characters/powers/PowerConfig.h"
#include "game/characters/powers/screens/PowerImage.h"

namespace Gavelon {

enum class PowerSelectorState { BuyMore, Selected, NotSelected };

// The tile on which the player picks a power for the next match. A tap selects or deselects it; without uses, a tap
// asks the owner to sell more. The owner sees to it that only one tile is selected.
//
//   PowerSelection& picker = AddPowerSelection(row, power.id);
//   picker.Init(power, true);
//   picker.onSelect.Listen(*this, [this](const std::string& powerId) { ... });
//   picker.onNotEnoughPower.Listen(*this, [](const std::string& powerId) {
//     ShowPopup(SceneNameConstants::PopupBuyMorePowers, PowerPurchasePopupOpenSignal{powerId});
//   });
class PowerSelection final : public Component {
 public:
  Ref<PowerImage> powerImage;
  Ref<Label> powerAmountTxt;
  Ref<Label> powerNameTxt;
  Ref<Animator> powerAnimator;

  // Each is raised with the power's id.
  Event<const std::string&> onSelect;
  Event<const std::string&> onDeselect;
  Event<const std::string&> onNotEnoughPower;

  // The tile shows the player's uses of the power, or else the uses in one pack.
  void Init(const PowerConfig& powerConfig, bool showPlayerPowersAmount);
  // Reads the player's uses again, and enters or leaves BuyMore accordingly. Keeps all as it is without balances.
  Task<> UpdateValues();

  void Select();
  void Deselect();
  void OnClick();
  void SetGrayscale(float value) { powerImage->SetGrayIntensity(value); }

  const std::string& PowerId() const { return powerId; }
  PowerSelectorState State() const { return currentState; }

 private:
  void ShowUses(int uses);
  void SetState(PowerSelectorState state);

  std::string powerId;
  bool showsPlayerAmount = true;
  PowerSelectorState currentState = PowerSelectorState::NotSelected;
};

// The tile is 240 x 240, and its contents follow another size.
PowerSelection& AddPowerSelection(WidgetParent parent, std::string name);

}  // namespace Gavelon
