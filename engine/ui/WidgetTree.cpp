#include "engine/ui/WidgetTree.h"

#include <algorithm>
#include <boost/container/small_vector.hpp>
#include <limits>

#include "engine/core/Console.h"
#include "engine/core/Runtime.h"
#include "engine/core/Scenes.h"
#include "engine/ui/Transform2D.h"

namespace Engine {

namespace {

bool HoldsPopups(Layer layer) { return layer == Layer::Popup || layer == Layer::System; }

// The depth of an object, given that of its parent. A child never lies below its parent.
DrawDepth DepthWithin(DrawDepth parent, const Object& object) {
  const Widget* widget = object.GetWidget();
  if (!widget) return parent;
  if (widget->LiftedTo <= parent.layer) return {parent.layer, parent.popup, std::max(parent.order, widget->Order)};
  return {widget->LiftedTo, HoldsPopups(widget->LiftedTo) ? std::numeric_limits<int>::max() : 0, widget->Order};
}

DrawDepth DepthOfScene(const Object& root) {
  const SceneRank rank = System<Scenes>().RankOf(root);
  return {rank.layer, HoldsPopups(rank.layer) ? rank.opening : 0};
}

float OpacityOf(const Object& object) {
  return object.Motion.Opacity * (object.GetWidget() ? object.GetWidget()->Alpha : 1);
}

// An object and those of its descendants that lie at the same depth.
struct Subtree {
  const Object* root;
  DrawDepth depth;
};

// The subtrees to visit, sorted by depth. It starts with the scenes; raised objects are added as a walk finds them.
class SubtreeQueue {
 public:
  SubtreeQueue() {
    for (auto& root : System<Scenes>().Roots()) Add({root.get(), DepthOf(*root)});
  }

  void Add(Subtree subtree) {
    subtrees.insert(std::ranges::upper_bound(subtrees, subtree.depth, {}, &Subtree::depth), subtree);
  }
  bool IsEmpty() const { return subtrees.empty(); }
  Subtree TakeLowest() { return Take(subtrees.begin()); }
  Subtree TakeHighest() { return Take(subtrees.end() - 1); }

 private:
  Subtree Take(auto position) {
    const Subtree taken = *position;
    subtrees.erase(position);
    return taken;
  }

  boost::container::small_vector<Subtree, 32> subtrees;
};

}  // namespace

DrawDepth DepthOf(const Object& object) {
  return DepthWithin(object.Parent() ? DepthOf(*object.Parent()) : DepthOfScene(object), object);
}

class Painter {
 public:
  explicit Painter(Canvas& target) : canvas(target) {}

  void DrawAll() {
    for (auto& root : System<Scenes>().Roots()) Widget::ArrangeAll(*root);
    while (!queue.IsEmpty()) {
      const auto [object, depth] = queue.TakeLowest();
      int pushed = 0;
      const Vector2 shift = object->Parent() ? Enter(*object->Parent(), pushed) : Vector2{};
      Draw(*object, depth, shift);
      while (pushed-- > 0) canvas.Pop();
    }
  }

 private:
  // Draws the object and its descendants. Those that lie higher are queued for later.
  void Draw(const Object& object, DrawDepth depth, Vector2 shift) {
    if (!object.IsActive()) return;
    if (const DrawDepth own = DepthWithin(depth, object); own > depth) return queue.Add({&object, own});
    if (OpacityOf(object) <= 0) return;

    shift = shift + object.Motion.Offset;
    const bool isTransformed = Push(object, shift);
    Widget* widget = object.GetWidget();
    if (widget && widget->IsActive() && !widget->IsCulled())
      Attempt("Widget", [&] { widget->Draw(canvas, Shifted(widget->LastBounds(), shift)); });
    const bool masks = widget && widget->ClipsChildren;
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

  // Pushes the transforms of the parents of a raised object, starting with the outermost.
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
  SubtreeQueue queue;
};

void DrawScenes(Canvas& canvas) { Painter(canvas).DrawAll(); }

namespace {

void CollectRaised(const Object& object, DrawDepth parentDepth, SubtreeQueue& queue) {
  if (!object.IsActive() || OpacityOf(object) <= 0) return;
  if (object.GetWidget() && !object.GetWidget()->BlocksTaps) return;
  const DrawDepth depth = DepthWithin(parentDepth, object);
  if (depth > parentDepth) queue.Add({&object, depth});
  for (auto& child : object.Children()) CollectRaised(*child, depth, queue);
}

// The topmost widget of a subtree at a point, which is given in the coordinates of the object's parent.
Widget* Hit(const Object& object, DrawDepth depth, Vector2 point) {
  if (!object.IsActive() || DepthWithin(depth, object) > depth || OpacityOf(object) <= 0) return nullptr;
  Widget* widget = object.GetWidget();
  if (widget && !widget->BlocksTaps) return nullptr;
  point = Transform2D(object).ApplyInverse(point);
  if (widget && widget->ClipsChildren && !widget->LastBounds().Contains(point)) return nullptr;
  for (size_t i = object.Children().size(); i-- > 0;)
    if (Widget* hit = Hit(*object.Children()[i], depth, point)) return hit;
  const bool isHit =
      widget && widget->CatchesTaps && widget->IsActive() && widget->IsHitBy(point, widget->LastBounds());
  return isHit ? widget : nullptr;
}

}  // namespace

Widget* TopmostAt(Vector2 point) {
  const Scenes& scenes = System<Scenes>();
  SubtreeQueue queue;
  for (auto& root : scenes.Roots()) {
    Widget::ArrangeAll(*root);
    CollectRaised(*root, DepthOf(*root), queue);
  }
  while (!queue.IsEmpty()) {
    const auto [object, depth] = queue.TakeHighest();
    if (!scenes.TakesInput(depth.layer)) break;
    if (Widget* hit = Hit(*object, depth, object->Parent() ? FromScreen(*object->Parent(), point) : point)) return hit;
  }
  return nullptr;
}

}  // namespace Engine
