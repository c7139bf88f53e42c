#include "engine/core/Scenes.h"
#include "game/characters/powers/screens/PowerIntroduction.h"
#include "game/characters/powers/screens/PowerPopups.h"
#include "game/core/constants/SceneNameConstants.h"

namespace Gavelon {

void RegisterPowerScenes(Scenes& scenes) {
  scenes.Register(SceneNameConstants::PopupBuyMorePowers, BuildPowerPurchasePopup, Layer::Popup);
  scenes.Register(SceneNameConstants::PopupPowersInfo, BuildPowersDetailsPopup, Layer::Popup);
  scenes.Register(SceneNameConstants::FTUE_PowerBidBoom, BuildBidBoomIntroduction, Layer::Popup);
  scenes.Register(SceneNameConstants::FTUE_PowerCalculator, BuildCalculatorIntroduction, Layer::Popup);
}

}  // namespace Gavelon
