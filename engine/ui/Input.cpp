#include "engine/ui/Input.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Clock.h"
#include "engine/core/Runtime.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/TextInput.h"
#include "engine/ui/WidgetTree.h"

namespace Engine {

namespace {

constexpr float DragThreshold = 24;  // a finger is never quite still
constexpr float WheelStep = 160;
constexpr double AccidentalSeconds = 1;
constexpr double ReactionSeconds = 0.25;  // nobody sees a new button and taps it sooner
constexpr float AccidentalDistance = 120;

// Input arrives between two frames, and belongs to the later one.
std::int64_t NextFrameNumber() { return System<Clock>().FrameCount() + 1; }

Ref<Component> TapTargetAt(const Widget* widget) {
  auto* target = widget ? widget->GetObject().GetInParents<ITapTarget>() : nullptr;
  return dynamic_cast<Component*>(target);
}

}  // namespace

bool Input::WentDown(Key key) const {
  return keys[static_cast<size_t>(key)].downInFrame == System<Clock>().FrameCount();
}

bool Input::IsAnythingHeld() const {
  return isDown || std::ranges::any_of(keys, &KeyState::isHeld) || lastPressFrame >= System<Clock>().FrameCount();
}

Ref<TextInput> Input::Focus() const { return focus; }

void Input::SetFocus(Ref<TextInput> input) {
  if (focus == input) return;
  const Ref<TextInput> old = std::exchange(focus, input);
  // A field that loses the focus while its screen or its popup closes is not submitted.
  if (old && old->IsActive() && old->IsInteractable()) old->Submitted(old->Text());
}

void Input::PointerDown(Vector2 point) {
  if (isDown) return;
  isDown = true;
  lastPressFrame = NextFrameNumber();
  position = start = point;
  touched = TopmostAt(point);
  isAccidental = IsAccidental(point);
  if (auto* list = touched ? touched->GetObject().GetInParents<ScrollView>() : nullptr) list->StopRolling();
  if (!isAccidental) tapTarget = TapTargetAt(touched.Get());
  if (focus && focus != dynamic_cast<TextInput*>(tapTarget.Get())) SetFocus(nullptr);
  if (auto* target = dynamic_cast<ITapTarget*>(tapTarget.Get())) target->PointerDown(point);
  Touched(point);
}

// What was touched less than a second ago isn't there any more, and the player may tap it once too often.
bool Input::MayRepeatTouch() const {
  return System<Clock>().RealTime() - lastTouch.time < AccidentalSeconds && lastTouch.on != TopmostAt(lastTouch.point);
}

bool Input::IsAccidental(Vector2 point) const {
  const Ref<Component> target = TapTargetAt(TopmostAt(point));
  const auto* button = dynamic_cast<const Button*>(target.Get());
  if (!button || !button->IsCostly) return false;
  const auto* list = button->GetObject().GetInParents<ScrollView>();
  if (list && list->IsRolling()) return true;
  if (System<Clock>().RealTime() - button->ShownSince() < ReactionSeconds) return true;
  const Vector2 distance = point - lastTouch.point;
  return MayRepeatTouch() && std::hypot(distance.x, distance.y) < AccidentalDistance;
}

void Input::PointerMove(Vector2 point) {
  const Vector2 by = point - std::exchange(position, point);
  if (!isDown) {
    hovered = TapTargetAt(TopmostAt(point));
    return;
  }
  if (!dragTarget) BeginDrag();
  if (auto* target = dynamic_cast<IDragTarget*>(dragTarget.Get())) target->Dragged(point, by);
}

void Input::BeginDrag() {
  const Vector2 delta = position - start;
  if (!touched || std::hypot(delta.x, delta.y) < DragThreshold) return;
  for (const Object* object = &touched->GetObject(); object; object = object->Parent()) {
    auto* target = object->Get<IDragTarget>();
    if (!target || !target->WantsDrag(delta)) continue;
    dragTarget = dynamic_cast<Component*>(target);
    ReleaseTap(position, false);
    return target->DragBegan(start);
  }
}

void Input::ReleaseTap(Vector2 point, bool isTap) {
  const Ref<Component> released = std::exchange(tapTarget, nullptr);
  if (auto* target = dynamic_cast<ITapTarget*>(released.Get())) target->PointerUp(point, isTap);
}

void Input::PointerUp(Vector2 point) {
  if (!std::exchange(isDown, false)) return;
  position = point;
  const Ref<Component> dropped = std::exchange(dragTarget, nullptr);
  if (auto* target = dynamic_cast<IDragTarget*>(dropped.Get())) target->DragEnded(point);
  if (!dropped && !isAccidental && (tapTarget || !MayRepeatTouch()))
    lastTouch = {System<Clock>().RealTime(), start, touched};
  if (tapTarget) ReleaseTap(point, TapTargetAt(TopmostAt(point)) == tapTarget);
}

void Input::Wheel(Vector2 point, float steps) {
  const Widget* widget = TopmostAt(point);
  for (const Object* object = widget ? &widget->GetObject() : nullptr; object; object = object->Parent()) {
    auto* view = object->Get<ScrollView>();
    if (view && view->CanDrag && view->MaxOffset() > 0) return view->SetOffset(view->Offset() - steps * WheelStep);
  }
}

void Input::KeyDown(Key key) {
  if (focus && key == Key::Backspace) focus->RemoveLast();
  if (focus && key == Key::Enter) SetFocus(nullptr);
  KeyState& state = keys[static_cast<size_t>(key)];
  // A key that is held repeats itself.
  if (!std::exchange(state.isHeld, true)) lastPressFrame = state.downInFrame = NextFrameNumber();
}

void Input::KeyUp(Key key) { keys[static_cast<size_t>(key)].isHeld = false; }

void Input::EnterText(std::string_view text) {
  if (focus) focus->Insert(text);
}

}  // namespace Engine
