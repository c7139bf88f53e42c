#include "engine/core/Scenes.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/pawnshop/shop/screens/AdPopups.h"
#include "game/pawnshop/shop/screens/InventoryUI.h"
#include "game/pawnshop/shop/screens/PawnShopController.h"
#include "game/pawnshop/shop/screens/PawnShopUI.h"
#include "game/pawnshop/shop/screens/RouletteUI.h"

namespace Gavelon {

void RegisterPawnShopScenes(Scenes& scenes) {
  const auto buildController = [](Object& root) { root.Add<PawnShopController>(); };
  scenes.Register(SceneNameConstants::PawnShopController, buildController, Layer::Panel);
  scenes.Register(SceneNameConstants::PawnShopUI, BuildPawnShopShelves, Layer::Panel);
  scenes.Register(SceneNameConstants::InventoryScene, BuildInventoryPicker, Layer::Popup);
  scenes.Register(SceneNameConstants::PopupRentSlotsAdConfirmation, BuildRentSlotsAdConfirmation, Layer::Popup);
  scenes.Register(SceneNameConstants::PopupHurryAdConfirmation, BuildHurryAdConfirmation, Layer::Popup);
  scenes.Register(SceneNameConstants::PopupAdFailure, BuildAdFailure, Layer::Popup);
  scenes.Register(SceneNameConstants::PawnShopRoletteUI, BuildRoulette, Layer::Panel);
}

}  // namespace Gavelon
