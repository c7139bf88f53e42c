#include "engine/core/Scenes.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/pawnshop/catalog/screens/CatalogUI.h"
#include "game/pawnshop/catalog/screens/CategoryItemButton.h"

namespace Gavelon {

void RegisterCatalogScenes(Scenes& scenes) {
  scenes.Register(SceneNameConstants::CatalogUI, BuildCatalogScreen, Layer::Panel);
  scenes.Register(SceneNameConstants::CatalogItemUI, BuildCatalogItemPopup, Layer::Popup);
}

}  // namespace Gavelon
