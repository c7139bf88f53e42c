#include "engine/core/Scenes.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/pawnshop/tutorial/screens/OfflinePawnShopController.h"
#include "game/pawnshop/tutorial/screens/PawnshopOnboardingUI.h"

namespace Gavelon {

void RegisterPawnShopTutorialScenes(Scenes& scenes) {
  scenes.Register(SceneNameConstants::PawnShopControllerOffline, BuildOfflinePawnShop, Layer::Panel);
  scenes.Register(SceneNameConstants::PopupPawnShopOnboarding, BuildPawnshopOnboarding, Layer::Popup);
}

}  // namespace Gavelon
