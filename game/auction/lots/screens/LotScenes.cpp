#include "engine/core/Scenes.h"
#include "engine/ui/Widgets.h"
#include "game/auction/lots/screens/LotController.h"
#include "game/auction/lots/screens/Scenery.h"
#include "game/auction/lots/screens/StorageRoom.h"
#include "game/core/constants/SceneNameConstants.h"

namespace Gavelon {
namespace {

// The eye is high, or the front row would hide the others, and far away, or the back row would be small. The things and
// the unit's sign stay between the upper and the lower part of the HUD, also when the camera zooms.
constexpr Vector3 Eye{0, 930, -900};
constexpr Vector3 Zoom{18, 0, 130};
constexpr float SillOnScreen = -490;  // from the middle

CameraMover& AddCamera(Object& root, WorldView& view) {
  Object& rig = root.AddChild("CM_CameraControls");
  Object& follow = rig.AddChild("CameraFollow");
  Object& object = follow.AddChild("Camera");
  object.Position = Eye;
  Camera& camera = object.Add<Camera>();
  camera.FocalLength = -Eye.z * StorageResolution;
  camera.Horizon = {0, SillOnScreen + Eye.y * StorageResolution};
  view.ViewCamera = camera;

  auto& mover = object.Add<CameraMover>();
  mover.CM_CameraControls = rig;
  mover.CameraFollow = follow;
  mover.InspectPositions = Zoom;
  return mover;
}

// The picture is placed so that its sun and clouds are above the roofs.
void AddSky(WorldView& view) {
  Image& sky = AddImage(view, "Sky").At(Anchor::Center, {0, 340}).Sized(Display::Width, 1860);
  sky.Style.keepsAspect = false;
  sky.GetObject().Add<AuctionSkyboxController>().skybox = sky;
}

void BuildAuctionWorld(Object& root) {
  auto& lots = root.Add<LotController>();
  lots.view = AddWidget<WorldView>(root, "World");
  lots.cameraMover = AddCamera(root, *lots.view);
  AddSky(*lots.view);
}

}  // namespace

void RegisterLotScenes(Scenes& scenes) { scenes.Register(SceneNameConstants::AuctionWorld, BuildAuctionWorld); }

}  // namespace Gavelon
