#include "engine/core/Scenes.h"
#include "game/auction/phases/screens/MatchScenes.h"
#include "game/auction/tutorial/FirstAuction.h"
#include "game/auction/tutorial/screens/FirstAuctionScript.h"
#include "game/auction/tutorial/screens/OfflineAuctionController.h"
#include "game/core/constants/SceneNameConstants.h"

namespace Gavelon {

static void BuildFirstAuction(Object& root) {
  auto& controller = root.Add<OfflineAuctionController>();
  controller.offlineLots = FirstAuctionLots();
  controller.playableDirector = AddTutorialScript(root, "FirstAuctionScript", WriteFirstAuction);
  BuildMatchScene(controller);
}

void RegisterFirstAuctionScenes(Scenes& scenes) {
  scenes.Register(SceneNameConstants::GameMainOffline, BuildFirstAuction, Layer::Panel);
}

}  // namespace Gavelon
