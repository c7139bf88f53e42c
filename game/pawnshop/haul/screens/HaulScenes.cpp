#include "engine/core/Scenes.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/pawnshop/haul/screens/HaulDeliveryBoxesUI.h"
#include "game/pawnshop/haul/screens/HaulPopups.h"
#include "game/pawnshop/haul/screens/HaulUI.h"

namespace Gavelon {

void RegisterHaulScenes(Scenes& scenes) {
  scenes.Register(SceneNameConstants::Haul, BuildHaul, Layer::Panel);
  scenes.Register(SceneNameConstants::HaulTruckDelivery, BuildHaulDelivery);
  scenes.Register(SceneNameConstants::HaulConfirmationPopup, BuildHaulConfirmationPopup, Layer::Popup);
  scenes.Register(SceneNameConstants::HaulSlotBoughtPopup, BuildHaulSlotBoughtPopup, Layer::Popup);
}

}  // namespace Gavelon
