#include "game/auction/phases/screens/MatchScenes.h"

#include "game/auction/hud/screens/PlayerPanels.h"
#include "game/auction/match/screens/HudLayout.h"
#include "game/auction/phases/screens/AuctionController.h"
#include "game/auction/phases/screens/MatchMakingPopup.h"
#include "game/auction/phases/screens/WaitingRoom.h"
#include "game/auction/powers/screens/PowerController.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/screens/ReconnectionNotice.h"

namespace Gavelon {

void BuildMatchScene(AuctionController& controller) {
  Object& content = controller.GetObject().AddChild("Match");
  content.SetActive(false);
  controller.content = content;
  content.Add<PowerController>();
  AddPlayerPanels(content);
  AddReconnectionNotice(content).At(Anchor::Center, {0, HudLayout::RoofOverMiddle});  // below the auctioneer's speech
  controller.waitingPanel = AddWaitingRoom(content);  // last, so that it covers the others
}

void RegisterMatchScenes(Scenes& scenes) {
  // A panel, so that it lies over the world of the lots, which opens later.
  scenes.Register(
      SceneNameConstants::GameMain, [](Object& root) { BuildMatchScene(root.Add<AuctionController>()); }, Layer::Panel);
  // A popup, so that it covers a HUD that opens during it.
  scenes.Register(SceneNameConstants::MatchmakingUI, BuildMatchMakingPopup, Layer::Popup);
}

}  // namespace Gavelon
