/*
 * Lays out the widget tree, converts between widget and screen coordinates, and tracks which
 * widgets are scrolled out of view. Each parent's Arrange writes lastBounds into its children, so
 * layout must run from the root down. ArrangeAll does that for a whole tree, whereas Bounds
 * refreshes only the chain of ancestors before it answers. A full pass also sets isCulled, which
 * RaiseCullEvents later compares with what was last reported.
 */
#include "engine/ui/Widget.h"

#include <algorithm>

#include "engine/core/Runtime.h"
#include "engine/ui/Transform2D.h"

namespace Engine {

namespace {

const Object& RootOf(const Object& object) { return object.Parent() ? RootOf(*object.Parent()) : object; }

// Whether the condition holds for the widgets of the object and of all its ancestors.
bool HoldsUpwards(const Object& from, bool (*condition)(const Widget&)) {
  // Objects without a widget are passed over and can't make the condition fail.
  for (const Object* object = &from; object; object = object->Parent())
    if (object->GetWidget() && !condition(*object->GetWidget())) return false;
  return true;
}

}  // namespace

void Widget::SetAnchors(Vector2 anchorMin, Vector2 anchorMax, Vector2 pivot, Vector2 offset) {
  AnchorMin = anchorMin;
  AnchorMax = anchorMax;
  Pivot = pivot;
  GetObject().Position = {offset.x, offset.y, GetObject().Position.z};
}

Vector2 Widget::SizeIn(Vector2 offered) const {
  const Vector2 stretch = AnchorMax - AnchorMin;
  // With equal anchors this is just Size. With anchors from 0 to 1, Size is a difference: -40 in
  // an offered 500 gives 460.
  return Vector2{offered.x * stretch.x, offered.y * stretch.y} + Size;
}

void Widget::ArrangeAll(const Object& root) {
  ArrangeDownTo(root);
  ArrangeBelow(root, std::nullopt);
}

// Starts at the root, because each Arrange needs the final bounds of its own widget. A parent
// without a widget needs no step here: SetBounds has already passed its bounds on to the children.
void Widget::ArrangeDownTo(const Object& object) {
  const Object* parent = object.Parent();
  if (!parent) return ArrangeByAnchors(object, System<Display>().Bounds());
  ArrangeDownTo(*parent);
  if (Widget* widget = parent->GetWidget()) widget->Arrange(widget->lastBounds);
}

// The viewport is what the scroll views around the object leave visible.
void Widget::ArrangeBelow(const Object& object, std::optional<Rect> viewport) {
  if (Widget* widget = object.GetWidget()) {
    const Rect visible = viewport ? widget->lastBounds.Intersection(*viewport) : widget->lastBounds;
    // Without a scroll view around it, a widget is never culled, even when it is empty or off the
    // screen.
    widget->isCulled = viewport && visible.IsEmpty();
    widget->hasNewLayout = true;
    if (object.Children().empty()) return;
    // Narrows the viewport for the descendants only; nested scroll views intersect, so the inner
    // one shows no more than the outer one does.
    if (widget->CullsChildren()) viewport = visible;
    // Must come before the loop below, which reads the lastBounds that this gives to the children.
    widget->Arrange(widget->lastBounds);
  }
  for (auto& child : object.Children())
    if (child->IsSelfActive()) ArrangeBelow(*child, viewport);
}

void Widget::ArrangeByAnchors(const Object& child, const Rect& parent) {
  const Widget* widget = child.GetWidget();
  if (!widget)
    return SetBounds(child, {parent.x + child.Position.x, parent.y + child.Position.y, parent.width, parent.height});
  const Vector2 size = widget->SizeIn({parent.width, parent.height});
  const Vector2 low = widget->AnchorMin, high = widget->AnchorMax, pivot = widget->Pivot;
  // The pivot picks a point between the anchors, and the same pivot of the widget is put there. In
  // a parent 1000 wide, anchors 0.25 and 0.75 with pivot 0.5 give 500; a Size of -100 makes the
  // widget 400 wide, so it starts at 300.
  const float x = parent.x + parent.width * (low.x + (high.x - low.x) * pivot.x) + child.Position.x;
  const float y = parent.y + parent.height * (low.y + (high.y - low.y) * pivot.y) + child.Position.y;
  SetBounds(child, {x - pivot.x * size.x, y - pivot.y * size.y, size.x, size.y});
}

void Widget::SetBounds(const Object& child, const Rect& bounds) {
  if (Widget* widget = child.GetWidget())
    widget->lastBounds = bounds;
  else  // it has nowhere to keep the bounds, so it passes them on
    for (auto& inner : child.Children()) ArrangeByAnchors(*inner, bounds);
}

void Widget::Arrange(const Rect& bounds) {
  for (auto& child : GetObject().Children()) ArrangeByAnchors(*child, bounds);
}

Rect Widget::Bounds() const {
  // Makes the answer current even if something moved since the last frame, at the cost of
  // arranging every ancestor on each call.
  ArrangeDownTo(GetObject());
  return lastBounds;
}

Vector2 Widget::ScreenPosition() const {
  const Rect bounds = Bounds();
  return ToScreen(GetObject(), {bounds.x + bounds.width * Pivot.x, bounds.y + bounds.height * Pivot.y});
}

// Needs an object that has a parent. Position counts in the parent's coordinates, so a screen
// distance can't be added to it directly when an ancestor is scaled or rotated.
void Widget::SetScreenPosition(Vector2 position) {
  // The widget's own transform doesn't move its pivot, so the distance is measured in the parent's coordinates.
  const Object& parent = *GetObject().Parent();
  const Vector2 from = Engine::FromScreen(parent, ScreenPosition());  // first, because it lays out the ancestors
  const Vector2 delta = Engine::FromScreen(parent, position) - from;
  GetObject().Position = GetObject().Position + Vector3{delta.x, delta.y, 0};
}

Rect Widget::ScreenBounds() const {
  // Under rotation the result is larger than the widget, as it is the upright box around the four
  // moved corners.
  return BoxAround(Bounds(), [&](Vector2 corner) { return ToScreen(GetObject(), corner); });
}

Vector2 Widget::FromScreen(Vector2 point) const {
  ArrangeDownTo(GetObject());
  return Engine::FromScreen(GetObject(), point);
}

bool Widget::IsInteractable() const {
  return HoldsUpwards(GetObject(), [](const Widget& widget) { return widget.Interactable && !widget.IsFrozen; });
}

bool Widget::LooksInteractable() const {
  return HoldsUpwards(GetObject(), [](const Widget& widget) { return widget.Interactable; });
}

void Widget::RaiseCullEvents() {
  // Drawing has laid out the scene since the last call, unless nothing draws or the widget is new.
  if (!hasNewLayout) ArrangeAll(RootOf(GetObject()));
  hasNewLayout = false;
  std::vector<Ref<Widget>> changed;  // collected first, because a listener may change the tree
  CollectCullChanges(GetObject(), changed);
  // A listener that ran earlier in this loop may have removed a widget, which leaves its Ref
  // empty.
  for (auto& widget : changed)
    if (widget) widget->CullChanged(widget->wasReportedCulled);
}

void Widget::CollectCullChanges(const Object& object, std::vector<Ref<Widget>>& changed) {
  for (auto& child : object.Children()) {
    if (!child->IsActive()) continue;
    Widget* widget = child->GetWidget();
    // Stores the new state while comparing it with the old, so a change is reported once. An
    // inactive child is skipped above and keeps its last reported state until it is active again.
    if (widget && std::exchange(widget->wasReportedCulled, widget->isCulled) != widget->isCulled)
      changed.emplace_back(widget);
    // Stops at a nested widget that culls its own children; their changes aren't collected from
    // here.
    if (!widget || !widget->CullsChildren()) CollectCullChanges(*child, changed);
  }
}

Color Widget::WithFlash(Color color) const {
  const Color flash = GetObject().Motion.Flash;
  // The flash's alpha is its strength: at 0.5, a channel of 0.2 under a flash of 1 becomes 0.6.
  // The colour's own alpha is kept, so a transparent box stays invisible during a flash.
  auto mix = [&](float own, float over) { return own + (over - own) * flash.a; };
  return {mix(color.r, flash.r), mix(color.g, flash.g), mix(color.b, flash.b), color.a};
}

BoxStyle Widget::WithFlash(BoxStyle style) const {
  style.top = WithFlash(style.top);
  style.bottom = WithFlash(style.bottom);
  style.borderColor = WithFlash(style.borderColor);
  return style;
}

}  // namespace Engine
