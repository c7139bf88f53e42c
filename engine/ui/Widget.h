#pragma once

#include <optional>

#include "engine/core/Layer.h"
#include "engine/core/Object.h"
#include "engine/drawing/Canvas.h"
#include "engine/ui/Display.h"

namespace Engine {

// Points of a parent, from (0, 0) lower left to (1, 1) upper right.
namespace Anchor {
inline constexpr Vector2 LowerLeft{0, 0}, Bottom{0.5f, 0}, LowerRight{1, 0};
inline constexpr Vector2 Left{0, 0.5f}, Center{0.5f, 0.5f}, Right{1, 0.5f};
inline constexpr Vector2 UpperLeft{0, 1}, Top{0.5f, 1}, UpperRight{1, 1};
}  // namespace Anchor

// The rectangle of an object on the screen, and the base class of labels, images, buttons and the rest. A plain Widget
// draws nothing and groups its children. An object has at most one widget; its behaviour goes into other components.
// An object without a widget is as large as its parent.
//
// Anchors attach a widget to its parent: to one point, or stretched between two. The object's Position is the offset
// of the pivot from there, with y upwards; Scale and Rotation apply about the pivot. Bounds are always up to date:
// there is no layout to refresh. Children are drawn over their parents, and later siblings over earlier ones.
//
//   AddImage(root, "Logo", "logo").At(Anchor::Top, {0, -160}).Sized(600, 300);
class Widget : public Component {
 public:
  Vector2 AnchorMin = Anchor::Center;
  Vector2 AnchorMax = Anchor::Center;
  Vector2 Pivot = Anchor::Center;
  Vector2 Size{100, 100};  // added to the distance between the anchors

  // A stack places such a child by its anchors, not in line with the others: a badge, a close button.
  bool IgnoresLayout = false;

  // Chainable placement: at a point of the parent, filling the parent, or across its width along an edge.
  template <class Self>
  Self& At(this Self& self, Vector2 anchor, Vector2 offset = {}) {
    self.SetAnchors(anchor, anchor, anchor, offset);
    return self;
  }
  template <class Self>
  Self& Filling(this Self& self, float margin = 0) {
    self.SetAnchors({0, 0}, {1, 1}, Anchor::Center, {});
    self.Size = {-2 * margin, -2 * margin};
    return self;
  }
  template <class Self>
  Self& Across(this Self& self, Vector2 edge, float height, float margin = 0, float offset = 0) {
    self.SetAnchors({0, edge.y}, {1, edge.y}, {0.5f, edge.y}, {0, offset});
    self.Size = {-2 * margin, height};
    return self;
  }
  template <class Self>
  Self& Sized(this Self& self, float width, float height) {
    self.Size = {width, height};
    return self;
  }

  // These apply to the widget and all its descendants.
  float Alpha = 1;
  bool Interactable = true;    // false: ignores taps, but still keeps them from the widgets behind
  bool IsFrozen = false;       // true: the same, but buttons keep their colours
  bool BlocksTaps = true;      // false: taps go through
  bool ClipsChildren = false;  // nothing is seen, or tapped, outside this rectangle
  // It is drawn and tapped over everything of its layer that has a lower order, and under all that has a higher one,
  // even its own parent. Without an order it has its parent's; a scene has 0. A widget whose order or layer differs
  // from its parent's is not clipped by its ancestors.
  std::optional<int> Order;
  // A layer above its scene's own: it is drawn and tapped there, over the scenes of that layer.
  Layer LiftedTo = Layer::Screen;

  bool CatchesTaps = false;  // this widget is a hit target: taps don't reach the widgets behind

  // Whether the last layout found the widget scrolled out of sight. The scroll view raises the event in LateUpdate.
  bool IsCulled() const { return isCulled; }
  Event<bool> CullChanged;

  // The widget's rectangle on the screen, ignoring all scale and rotation. It is always up to date: the call lays out
  // the widget's ancestors, and nothing else. A hidden widget takes no place in a stack, and is placed by its anchors.
  Rect Bounds() const;
  float Width() const { return Bounds().width; }
  float Height() const { return Bounds().height; }

  // The position of the pivot on the screen, with all transforms applied.
  Vector2 ScreenPosition() const;
  void SetScreenPosition(Vector2 position);
  // The axis-aligned bounding box on the screen, with all transforms applied.
  Rect ScreenBounds() const;
  // Converts a point of the screen to the coordinates of Bounds, by undoing all transforms.
  Vector2 FromScreen(Vector2 point) const;

  bool IsInteractable() const;     // whether the widget and all its ancestors are, and none of them is frozen
  bool LooksInteractable() const;  // the same, frozen or not

  virtual void Draw(Canvas& canvas, const Rect& bounds) {}
  virtual bool IsHitBy(Vector2 point, const Rect& bounds) const { return bounds.Contains(point); }
  // The widget's size in a parent that offers this much room.
  virtual Vector2 SizeIn(Vector2 offered) const;

  // For code that walks a whole scene, such as drawing and hit testing: lay the scene out once, then read LastBounds.
  // All other code calls Bounds.
  static void ArrangeAll(const Object& root);
  const Rect& LastBounds() const { return lastBounds; }

 protected:
  // Sets the bounds of the direct children; by default from their anchors.
  virtual void Arrange(const Rect& bounds);
  static void ArrangeByAnchors(const Object& child, const Rect& parent);
  static void SetBounds(const Object& child, const Rect& bounds);

  // Whether descendants outside this widget's bounds are culled. Such a widget calls RaiseCullEvents once a frame.
  virtual bool CullsChildren() const { return false; }
  void RaiseCullEvents();

  // Blends the flash of a running animation over a colour of the widget.
  Color WithFlash(Color color) const;
  BoxStyle WithFlash(BoxStyle style) const;

 private:
  Widget* AsWidget() final { return this; }
  void SetAnchors(Vector2 anchorMin, Vector2 anchorMax, Vector2 pivot, Vector2 offset);
  static void ArrangeDownTo(const Object& object);
  static void ArrangeBelow(const Object& object, std::optional<Rect> viewport);
  static void CollectCullChanges(const Object& object, std::vector<Ref<Widget>>& changed);

  Rect lastBounds;
  bool isCulled = false;
  bool wasReportedCulled = false;
  bool hasNewLayout = false;  // since the last RaiseCullEvents
};

}  // namespace Engine
