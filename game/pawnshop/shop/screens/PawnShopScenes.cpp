#include "game/pawnshop/shop/screens/PawnShopScenes.h"

#include "game/core/constants/SceneNameConstants.h"
#include "game/pawnshop/shop/screens/AdPopups.h"

namespace Gavelon {

void RegisterPawnShopScenes(Scenes& scenes) {
  scenes.Register(SceneNameConstants::PopupRentSlotsAdConfirmation, BuildRentSlotsAdConfirmation, Layer::Popup);
  scenes.Register(SceneNameConstants::PopupHurryAdConfirmation, BuildHurryAdConfirmation, Layer::Popup);
  scenes.Register(SceneNameConstants::PopupAdFailure, BuildAdFailure, Layer::Popup);
}

}  // namespace Gavelon
