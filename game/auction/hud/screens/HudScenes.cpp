#include "engine/core/Scenes.h"
#include "game/auction/hud/screens/AuctionUIController.h"
#include "game/auction/hud/screens/AuctioneerController.h"
#include "game/auction/hud/screens/LotFinishedUI.h"
#include "game/core/constants/SceneNameConstants.h"

namespace Gavelon {

void RegisterHudScenes(Scenes& scenes) {
  scenes.Register(SceneNameConstants::AuctionUI, BuildAuctionUI, Layer::Panel);
  scenes.Register(SceneNameConstants::AuctioneerUI, BuildAuctioneerUI, Layer::Panel);
  scenes.Register(SceneNameConstants::LotFinishedUI, BuildLotFinishedUI, Layer::Panel);
}

}  // namespace Gavelon
