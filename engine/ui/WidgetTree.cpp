/*
 * Draws the open scenes and finds the widget under a tap by walking the same kind of sorted list,
 * so what is seen on top is also hit first. ArrangeSubtrees lays the scenes out, cuts each object
 * tree wherever the depth changes, and sorts the pieces from bottom to top. Painter walks that
 * list forwards and TopmostAt walks it backwards; within a piece, both skip descendants of another
 * depth, which have their own entry. The list is built anew for each call, and LastBounds is read
 * only after the layout.
 */
#include "engine/ui/WidgetTree.h"

#include <algorithm>
#include <boost/container/small_vector.hpp>
#include <limits>
#include <ranges>

#include "engine/core/Console.h"
#include "engine/core/Runtime.h"
#include "engine/core/Scenes.h"
#include "engine/ui/Transform2D.h"

namespace Engine {

namespace {

bool HoldsPopups(Layer layer) { return layer == Layer::Popup || layer == Layer::System; }

// The depth of an object, given that of its parent. A child never lies in a lower layer than its parent.
DrawDepth DepthWithin(DrawDepth parent, const Object& object) {
  const Widget* widget = object.GetWidget();
  if (!widget) return parent;
  // Lifting to the parent's layer or a lower one has no effect, so applying DepthWithin again to
  // an object's own depth gives the same depth. CollectSubtrees, Draw and Hit rely on this when
  // they start at the top object of a subtree.
  if (widget->LiftedTo <= parent.layer) return {parent.layer, parent.popup, widget->Order.value_or(parent.order)};
  // The highest popup number puts a lifted widget over the scenes of a popup layer, however late
  // they opened. The parent's order is not inherited across layers: below a parent of order 5, a
  // lifted widget without an order gets 0.
  return {widget->LiftedTo, HoldsPopups(widget->LiftedTo) ? std::numeric_limits<int>::max() : 0,
          widget->Order.value_or(0)};
}

DrawDepth DepthOfScene(const Object& root) {
  const SceneRank rank = System<Scenes>().RankOf(root);
  // The popup number is compared before the order, so no order can raise a popup over a later one.
  // In other layers it is 0, and the order decides between scenes.
  return {rank.layer, HoldsPopups(rank.layer) ? rank.opening : 0};
}

float OpacityOf(const Object& object) {
  return object.Motion.Opacity * (object.GetWidget() ? object.GetWidget()->Alpha : 1);
}

bool TakesTaps(const Object& object) {
  return IsShown(object) && (!object.GetWidget() || object.GetWidget()->BlocksTaps);
}

// An object and those of its descendants that lie at the same depth.
struct Subtree {
  const Object* root;
  DrawDepth depth;
};

using Subtrees = boost::container::small_vector<Subtree, 128>;
using Filter = bool (*)(const Object&);

void InsertSorted(Subtree subtree, Subtrees& subtrees) {
  // The upper bound lies behind entries of equal depth, so these keep the order in which they were
  // inserted.
  subtrees.insert(std::ranges::upper_bound(subtrees, subtree.depth, {}, &Subtree::depth), subtree);
}

void CollectSubtrees(const Object& object, DrawDepth parentDepth, Filter includes, Subtrees& subtrees) {
  // This drops the whole branch, including descendants that were lifted or have their own order.
  if (!includes(object)) return;
  const DrawDepth depth = DepthWithin(parentDepth, object);
  if (depth != parentDepth) InsertSorted({&object, depth}, subtrees);
  for (auto& child : object.Children()) CollectSubtrees(*child, depth, includes, subtrees);
}

// Lays out all scenes. Returns them, and the objects that lie at another depth than their parents, from bottom to top.
Subtrees ArrangeSubtrees(Filter includes) {
  Subtrees subtrees;
  for (auto& root : System<Scenes>().Roots()) {
    Widget::ArrangeAll(*root);
    InsertSorted({root.get(), DepthOf(*root)}, subtrees);
  }
  // A second pass, after all roots are in: a widget lifted to Guide has the same depth as a Guide
  // scene, and must come after it to lie on top.
  for (auto& root : System<Scenes>().Roots()) CollectSubtrees(*root, DepthOf(*root), includes, subtrees);
  return subtrees;
}

}  // namespace

bool IsShown(const Object& object) { return object.IsActive() && OpacityOf(object) > 0; }

DrawDepth DepthOf(const Object& object) {
  return DepthWithin(object.Parent() ? DepthOf(*object.Parent()) : DepthOfScene(object), object);
}

class Painter {
 public:
  explicit Painter(Canvas& target) : canvas(target) {}

  void DrawAll() {
    for (const auto& [object, depth] : ArrangeSubtrees(IsShown)) {
      int pushed = 0;
      // A subtree is drawn apart from its ancestors, so their transforms and opacity are pushed
      // again here. Their masks are not, which is why a widget of another depth is not clipped.
      const Vector2 shift = object->Parent() ? Enter(*object->Parent(), pushed) : Vector2{};
      Draw(*object, depth, shift);
      while (pushed-- > 0) canvas.Pop();
    }
  }

 private:
  // Draws the object and those of its descendants that lie at this depth.
  void Draw(const Object& object, DrawDepth depth, Vector2 shift) {
    if (!IsShown(object) || DepthWithin(depth, object) != depth) return;

    shift = shift + object.Motion.Offset;
    const bool isTransformed = Push(object, shift);
    Widget* widget = object.GetWidget();
    if (widget && widget->IsActive() && !widget->IsCulled())
      Attempt("Widget", [&] { widget->Draw(canvas, Shifted(widget->LastBounds(), shift)); });
    const bool masks = widget && widget->ClipsChildren;
    // Pushed after the widget has drawn itself, so the mask applies to its children but not to its
    // own drawing.
    if (masks) canvas.PushMask(Shifted(widget->LastBounds(), shift));
    for (auto& child : object.Children()) Draw(*child, depth, shift);
    if (masks) canvas.Pop();
    if (isTransformed) canvas.Pop();
  }

  bool Push(const Object& object, Vector2 shift) {
    const Transform2D transform(object);
    const float opacity = OpacityOf(object);
    if (transform.IsIdentity() && opacity == 1) return false;
    canvas.Push(transform.Pivot + shift, transform.Scale, transform.Rotation, opacity);
    return true;
  }

  // Pushes the transforms of the parents of a subtree, starting with the outermost.
  Vector2 Enter(const Object& object, int& pushed) {
    Vector2 shift = object.Parent() ? Enter(*object.Parent(), pushed) : Vector2{};
    shift = shift + object.Motion.Offset;
    if (Push(object, shift)) ++pushed;
    return shift;
  }

  static Rect Shifted(const Rect& bounds, Vector2 by) {
    return {bounds.x + by.x, bounds.y + by.y, bounds.width, bounds.height};
  }

  Canvas& canvas;
};

void DrawScenes(Canvas& canvas) { Painter(canvas).DrawAll(); }

namespace {

// The topmost widget of a subtree at a point, which is given in the coordinates of the object's parent.
Widget* Hit(const Object& object, DrawDepth depth, Vector2 point) {
  if (!TakesTaps(object) || DepthWithin(depth, object) != depth) return nullptr;
  Widget* widget = object.GetWidget();
  point = Transform2D(object).ApplyInverse(point);
  if (widget && widget->ClipsChildren && !widget->LastBounds().Contains(point)) return nullptr;
  // Last child first, and children before the widget itself: the reverse of the drawing order.
  for (size_t i = object.Children().size(); i-- > 0;)
    if (Widget* hit = Hit(*object.Children()[i], depth, point)) return hit;
  const bool isHit =
      widget && widget->CatchesTaps && widget->IsActive() && widget->IsHitBy(point, widget->LastBounds());
  return isHit ? widget : nullptr;
}

}  // namespace

Widget* TopmostAt(Vector2 point) {
  const Subtrees subtrees = ArrangeSubtrees(TakesTaps);
  for (const auto& [object, depth] : subtrees | std::views::reverse) {
    // The list is sorted by layer, so what remains lies in this layer or a lower one.
    if (!System<Scenes>().TakesInput(depth.layer)) break;
    if (Widget* hit = Hit(*object, depth, object->Parent() ? FromScreen(*object->Parent(), point) : point)) return hit;
  }
  return nullptr;
}

}  // namespace Engine
