#include "engine/core/Scenes.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/pawnshop/directsale/screens/SellItemsIAPUI.h"

namespace Gavelon {

void RegisterDirectSaleScenes(Scenes& scenes) {
  scenes.Register(SceneNameConstants::SellItemsIAPSceneUI, BuildSellItemsPopup, Layer::Popup);
}

}  // namespace Gavelon
