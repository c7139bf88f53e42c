#pragma once

#include <array>
#include <vector>

#include "engine/ui/Camera.h"
#include "engine/ui/Image.h"
#include "engine/ui/Input.h"

// A world with depth, made of flat cards before a camera that never turns. Whatever faces the camera is an upright
// rectangle with one scale, so a card holds ordinary widgets. x points right, y up and z away from the camera.
//
//   auto& view = AddWidget<WorldView>(root, "World");
//   view.ViewCamera = camera;                      // see Camera::Project
//   Object& room = view.GetObject().AddChild("Room");
//   room.Position = {400, 0, 0};                   // an object without a widget moves all that is below it
//   auto& chair = AddWidget<Card>(room, "Chair");
//   chair.GetObject().Position = {-20, 0, 150};
//   chair.Collider = AddImage(chair, "Picture", "chair").Filling();
//   for (Card* hit : view.Raycast(finger)) ...
//
// - Cards and quads are drawn and tapped from far to near, and in the order of the objects where they are equally far.
//   The view does this through their `Order`, which is below 0: the world lies behind the rest of its layer. Give a
//   widget on a card an Order of 0 to raise it over the whole world.
// - The view sets a card's `Scale`. Animate its Motion, or its children.
// - Other widgets in the view are its backdrop. A card inside another card is an ordinary widget, but rays hit it.
namespace Engine {

// A widget that a WorldView places by its position in the world.
class WorldWidget : public Widget {
 protected:
  friend class WorldView;
  // Sets the bounds, and returns the z by which the widget is sorted.
  virtual float Place(const Camera& camera, Vector3 position) = 0;
};

// A rectangle that faces the camera, with its pivot at its position in the world.
class Card : public WorldWidget {
 public:
  // The units of its widgets in one unit of the world. It looks sharpest where this equals Camera::ScaleAt.
  float Resolution = 1;

  // The picture whose opaque parts rays hit, and taps too if CatchesTaps is set. Without one, both pass through.
  Ref<Image> Collider;
  static constexpr float FingerSlack = 14;  // how far beside the picture a hit still counts

  bool IsHitAt(Vector2 screenPoint, float slack = FingerSlack) const;
  bool IsHitBy(Vector2 point, const Rect& bounds) const override;

 protected:
  float Place(const Camera& camera, Vector3 position) override;
};

// A picture on a flat surface that needn't face the camera: a floor, a wall. `Size` is the size at which the picture is
// drawn before it is laid on the corners. A quad is sorted by its farthest corner, so it lies behind what stands on it.
class Quad : public WorldWidget {
 public:
  // From the object's position: the picture's lower left, lower right, upper right and upper left.
  std::array<Vector3, 4> Corners;
  PictureStyle Style;

  void Draw(Canvas& canvas, const Rect& bounds) override;

 protected:
  float Place(const Camera& camera, Vector3 position) override;

 private:
  std::array<Vector2, 4> onScreen;
  bool isInFront = false;  // of the camera, with all corners
};

// Fills its parent, and shows the cards and quads below it as its camera sees them.
//
// A finger needn't hit a card exactly: where there is none, the nearest one within a fingertip is meant. So one can tap
// into a picture frame, or beside a nail.
class WorldView : public Widget, public ITapTarget {
 public:
  static constexpr float Fingertip = 8 * Card::FingerSlack;

  WorldView();

  Ref<Camera> ViewCamera;

  // The visible cards whose collider is opaque at this point of the screen, or else next to it. Nearest first.
  std::vector<Card*> Raycast(Vector2 screenPoint) const;

  void PointerDown(Vector2 point) override;  // when a tap has hit no card: passes it to the nearest

 protected:
  void Arrange(const Rect& bounds) override;

 private:
  void PlaceChildren(const Object& parent, Vector3 origin, float eyeZ, const Rect& bounds);
};

}  // namespace Engine
