#include "engine/ui/WidgetTree.h"

#include <algorithm>
#include <boost/container/small_vector.hpp>

#include "engine/core/Console.h"
#include "engine/core/Runtime.h"
#include "engine/core/Scenes.h"
#include "engine/ui/Transform2D.h"

namespace Engine {

namespace {

int OrderOf(const Object& object) { return object.GetWidget() ? object.GetWidget()->Order : 0; }

float OpacityOf(const Object& object) {
  return object.Motion.Opacity * (object.GetWidget() ? object.GetWidget()->Alpha : 1);
}

// Objects with an order of their own, the lowest first. They are few; they come while the tree is walked.
class Lifted {
 public:
  void Add(const Object& object) {
    auto bounds =
        std::ranges::upper_bound(objects, OrderOf(&object), {}, [](const Object* other) { return OrderOf(other); });
    objects.insert(bounds, &object);
  }
  const Object* TakeLowest() {
    if (objects.empty()) return nullptr;
    const Object* lowest = objects.front();
    objects.erase(objects.begin());
    return lowest;
  }
  const Object* TakeHighest() {
    if (objects.empty()) return nullptr;
    const Object* highest = objects.back();
    objects.pop_back();
    return highest;
  }

 private:
  static int OrderOf(const Object* object) { return Engine::OrderOf(*object); }
  boost::container::small_vector<const Object*, 16> objects;
};

}  // namespace

class Painter {
 public:
  explicit Painter(Canvas& target) : canvas(target) {}

  void DrawAll() {
    for (auto& root : System<Scenes>().Roots()) {
      Widget::ArrangeAll(*root);
      Draw(*root, 0, {});
    }
    while (const Object* object = lifted.TakeLowest()) {
      int pushed = 0;
      const Vector2 shift = object->Parent() ? Enter(*object->Parent(), pushed) : Vector2{};
      Draw(*object, OrderOf(*object), shift);
      while (pushed-- > 0) canvas.Pop();
    }
  }

 private:
  // Draws the object and all below it that has no higher order.
  void Draw(const Object& object, int order, Vector2 shift) {
    if (!object.IsActive()) return;
    if (OrderOf(object) > order) return lifted.Add(object);
    if (OpacityOf(object) <= 0) return;

    shift = shift + object.Motion.Offset;
    const bool isTransformed = Push(object, shift);
    Widget* widget = object.GetWidget();
    if (widget && widget->IsActive() && !widget->IsCulled())
      Attempt("Widget", [&] { widget->Draw(canvas, Shifted(widget->LastBounds(), shift)); });
    const bool masks = widget && widget->ClipsChildren;
    if (masks) canvas.PushMask(Shifted(widget->LastBounds(), shift));
    for (auto& child : object.Children()) Draw(*child, order, shift);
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

  // What the parents of a lifted object do to it, from the outermost.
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
  Lifted lifted;
};

void DrawScenes(Canvas& canvas) { Painter(canvas).DrawAll(); }

namespace {

void CollectLifted(const Object& object, int order, Lifted& lifted) {
  if (!object.IsActive() || OpacityOf(object) <= 0) return;
  if (object.GetWidget() && !object.GetWidget()->BlocksTaps) return;
  if (OrderOf(object) > order) {
    order = OrderOf(object);
    lifted.Add(object);
  }
  for (auto& child : object.Children()) CollectLifted(*child, order, lifted);
}

// The topmost widget of the object and all below it that has no higher order. The point is one among its parents.
Widget* Hit(const Object& object, int order, Vector2 point) {
  if (!object.IsActive() || OrderOf(object) > order || OpacityOf(object) <= 0) return nullptr;
  Widget* widget = object.GetWidget();
  if (widget && !widget->BlocksTaps) return nullptr;
  point = Transform2D(object).ApplyInverse(point);
  if (widget && widget->ClipsChildren && !widget->LastBounds().Contains(point)) return nullptr;
  for (size_t i = object.Children().size(); i-- > 0;)
    if (Widget* hit = Hit(*object.Children()[i], order, point)) return hit;
  const bool isHit =
      widget && widget->CatchesTaps && widget->IsActive() && widget->IsHitBy(point, widget->LastBounds());
  return isHit ? widget : nullptr;
}

}  // namespace

Widget* TopmostAt(Vector2 point) {
  auto& roots = System<Scenes>().Roots();
  Lifted lifted;
  for (auto& root : roots) {
    Widget::ArrangeAll(*root);
    CollectLifted(*root, 0, lifted);
  }
  while (const Object* object = lifted.TakeHighest())
    if (Widget* hit = Hit(*object, OrderOf(*object), object->Parent() ? FromScreen(*object->Parent(), point) : point))
      return hit;
  for (size_t i = roots.size(); i-- > 0;)
    if (Widget* hit = Hit(*roots[i], 0, point)) return hit;
  return nullptr;
}

}  // namespace Engine
