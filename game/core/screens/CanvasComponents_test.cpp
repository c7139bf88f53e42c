#include "game/core/screens/CanvasComponents.h"

#include <gtest/gtest.h>

#include "engine/ui/Camera.h"
#include "engine/ui/Widgets.h"
#include "testing/Stage.h"

namespace Gavelon {
namespace {

TEST(QualityFeatureToggle, HidesItsWidget) {
  Testing::Stage stage;
  AddText(System<Scenes>().CreateObject("Root"), "Text", "60 fps").GetObject().Add<QualityFeatureToggle>();
  stage.Pass(0.01);
  EXPECT_FALSE(stage.Has("60 fps"));
}

TEST(CanvasCameraAssigner, TheCanvasFillsTheScreenAndWhatTheMainCameraSees) {
  Testing::Stage stage;
  System<Scenes>().CreateObject("Camera").Add<Camera>().OrthographicSize = 3;
  auto& canvas = AddWidget<CameraCanvas>(System<Scenes>().CreateObject("Hud"), "Canvas");
  canvas.GetObject().Add<CanvasCameraAssigner>();
  const Widget& content = AddWidget<Widget>(canvas, "Content").Filling();
  stage.Pass(0.01);
  EXPECT_EQ(content.ScreenBounds(), System<Display>().Bounds());
  EXPECT_FLOAT_EQ(WorldBounds(content).height, 6);
}

}  // namespace
}  // namespace Gavelon
