#pragma once

#include "engine/ui/Widget.h"

// A camera, and a canvas whose widgets it shows as a flat world.
//
//   Camera& camera = root.AddChild("Camera").Add<Camera>();
//   auto& world = AddWidget<CameraCanvas>(root, "World");
//   world.Mode = RenderMode::World;
//   world.ViewCamera = camera;
//   AddImage(world, "Crate", "crate").Sized(200, 200);  // 2 x 2 world units
//   camera.OrthographicSize = 2;                        // the crate is half as high as the screen
namespace Engine {

// The length of a world unit in the positions and sizes of widgets.
inline constexpr float WorldUnit = 100;

// The position of an object in a world with depth: its own Position plus those of its ancestors.
Vector3 WorldPosition(const Object& object);

// For a CameraCanvas, it looks at the world's origin without perspective. For a WorldView, it looks from its object's
// position along z, in perspective, and never turns.
class Camera : public Component {
 public:
  // The first active camera of the open scenes, or null.
  static Camera* Main();

  float OrthographicSize = 5;  // half of the visible height, in world units

  // How many times larger than their size the world's widgets appear on the screen.
  float Zoom() const;

  float FocalLength = 1000;  // at this distance, a unit of the world is a unit of the screen
  Vector2 Horizon;           // where the point straight ahead appears, from the middle of the screen

  Vector3 Eye() const { return WorldPosition(GetObject()); }
  // The units of the screen in one unit of the world at this depth; 0 for what isn't in front of the camera.
  float ScaleAt(float z) const;
  Vector2 Project(Vector3 point) const;
};

enum class RenderMode {
  Screen,            // ordinary widgets; the camera is ignored
  ScreenWithCamera,  // they keep their place on the screen, and their world coordinates are what the camera sees there
  World,             // they keep their world coordinates, and zoom with the camera about the middle of the canvas
};

// Ties its descendants to a camera. It fills its parent and sets its object's Scale. Without a camera, nothing zooms.
class CameraCanvas : public Widget {
 public:
  CameraCanvas() {
    AnchorMin = Size = {0, 0};
    AnchorMax = {1, 1};
  }

  RenderMode Mode = RenderMode::Screen;
  Ref<Camera> ViewCamera;

  float Zoom() const { return ViewCamera && Mode != RenderMode::Screen ? ViewCamera->Zoom() : 1; }

 protected:
  void Arrange(const Rect& bounds) override;
};

// These measure in world units. Outside a world canvas, the origin is the middle of the screen.
// The position of the widget's pivot.
Vector2 WorldPosition(const Widget& widget);
// The upright box around what the widget shows: the picture of an image, the text of a label, or else its rectangle.
Rect WorldBounds(const Widget& widget);
// The product of the scales of the widget and its ancestors in the world.
Vector2 WorldScale(const Widget& widget);

}  // namespace Engine
