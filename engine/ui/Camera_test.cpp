#include "engine/ui/Camera.h"

#include <gtest/gtest.h>

#include "engine/ui/Widgets.h"
#include "testing/Stage.h"

namespace Engine {
namespace {

class CameraTest : public testing::Test {
 protected:
  CameraTest() {
    canvas.ViewCamera = camera;
    camera.OrthographicSize = 4.8f;  // a zoom of 2
  }

  Testing::Stage stage;
  Object& root = System<Scenes>().CreateObject("Root");
  Camera& camera = root.AddChild("Camera").Add<Camera>();
  CameraCanvas& canvas = AddWidget<CameraCanvas>(root, "Canvas");
};

TEST_F(CameraTest, TheModeDecidesWhetherTheScreenOrTheWorldStaysFixed) {
  const Widget& box = AddWidget<Box>(canvas, "Box").At(Anchor::Center, {100, 200}).Sized(100, 100);
  const struct {
    RenderMode mode;
    Rect screen, world;
    float scale;
  } cases[] = {
      {RenderMode::World, {640, 1260, 200, 200}, {0.5f, 1.5f, 1, 1}, 1},
      {RenderMode::Screen, {590, 1110, 100, 100}, {0.5f, 1.5f, 1, 1}, 1},
      {RenderMode::ScreenWithCamera, {590, 1110, 100, 100}, {0.25f, 0.75f, 0.5f, 0.5f}, 0.5f},
  };
  for (const auto& [mode, screen, world, scale] : cases) {
    SCOPED_TRACE(int(mode));
    canvas.Mode = mode;
    EXPECT_NEAR(box.ScreenBounds().y, screen.y, 0.01);
    EXPECT_NEAR(box.ScreenBounds().width, screen.width, 0.01);
    EXPECT_NEAR(WorldBounds(box).x, world.x, 1e-4);
    EXPECT_NEAR(WorldBounds(box).height, world.height, 1e-4);
    EXPECT_NEAR(WorldPosition(box).y, world.Center().y, 1e-4);
    EXPECT_NEAR(WorldScale(box).x, scale, 1e-4);
  }
}

TEST_F(CameraTest, TapsFollowTheZoom) {
  canvas.Mode = RenderMode::World;
  int clicks = 0;
  AddWidget<Button>(canvas, "Button").At(Anchor::Center, {0, 400}).Clicked.Listen(root, [&] { ++clicks; });
  stage.TapAt({540, 960 + 400});
  EXPECT_EQ(clicks, 0);
  stage.TapAt({540, 960 + 800});
  EXPECT_EQ(clicks, 1);
}

TEST_F(CameraTest, WorldBoundsLieAroundThePictureOrTheText) {
  Image& image = AddImage(canvas, "Image", "coin").Sized(400, 100);
  image.GetObject().Scale = {2, 2, 1};
  EXPECT_EQ(WorldBounds(image), (Rect{-1, -1, 2, 2}));

  Label& label = AddText(canvas, "Label", "Sold").At(Anchor::Center).Sized(800, 400);
  label.Style.horizontal = label.Style.vertical = Align::Start;
  const Rect text = WorldBounds(label);
  EXPECT_FLOAT_EQ(text.x, -4);
  EXPECT_FLOAT_EQ(text.Top(), 2);
  EXPECT_NEAR(text.width, 0.9, 0.3);
}

TEST_F(CameraTest, TheMainCameraIsTheFirstActiveOne) {
  Camera& second = root.AddChild("Second").Add<Camera>();
  EXPECT_EQ(Camera::Main(), &camera);
  camera.GetObject().SetActive(false);
  EXPECT_EQ(Camera::Main(), &second);
}

}  // namespace
}  // namespace Engine
