/*
 * Registers how the inspect scene is built: a full-screen tap surface that carries the controller,
 * the countdown panel and the price tag. Registration must precede loading by name.
 */
#include "engine/core/Scenes.h"
#include "game/auction/inspect/screens/InspectController.h"
#include "game/auction/inspect/screens/InspectUI.h"
#include "game/core/constants/SceneNameConstants.h"

namespace Gavelon {

static void BuildInspectScene(Object& root) {
  Widget& surface = AddWidget<Widget>(root, "InspectSurface").Filling();
  surface.CatchesTaps = true;
  AddInspectCountdown(root);
  surface.GetObject().Add<Auction::Inspect::InspectController>().price = AddInspectPrice(root);
}

void RegisterInspectScenes(Scenes& scenes) {
  scenes.Register(SceneNameConstants::InspectUI, BuildInspectScene, Layer::Panel);
}

}  // namespace Gavelon
