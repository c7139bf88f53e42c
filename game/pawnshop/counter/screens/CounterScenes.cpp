#include "engine/core/Scenes.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/pawnshop/counter/screens/PawnShopLobbyUI.h"
#include "game/pawnshop/counter/screens/PawnShopTabletUI.h"

namespace Gavelon {

void RegisterCounterScenes(Scenes& scenes) {
  scenes.Register(SceneNameConstants::PawnShopLobby, BuildPawnShopLobby, Layer::Panel);
  scenes.Register(SceneNameConstants::PopupOverchargeInfo, BuildOverchargeInfoPopup, Layer::Popup);
}

}  // namespace Gavelon
