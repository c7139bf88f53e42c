#pragma once

#include <boost/smart_ptr/intrusive_ptr.hpp>
#include <boost/smart_ptr/intrusive_ref_counter.hpp>
#include <cmath>
#include <concepts>
#include <functional>
#include <optional>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/core/Object.h"
#include "engine/core/Task.h"
#include "engine/core/Vector.h"
#include "engine/motion/Ease.h"
#include "engine/motion/Motions.h"

// A tween animates a value over some seconds of game time. The first argument of each function is the tween's owner. A
// tween is killed when its owner or its target is destroyed, and calls nothing afterwards.
//
//   TweenTo(*this, icon, &Object::Scale, {0, 0, 0}, 0.3).SetEase(Ease::InBack).OnComplete([this] { Close(); });
//   TweenTo(*this, card, &Object::Position, &Vector3::x, 200, 0.5);               // one axis
//   TweenTo(*this, image, &Image::Style, &PictureStyle::tint, {1, 0, 0}, 0.2);    // a tint
//
//   const Tween count = TweenValue(*this, 0, total, 1.2, [this](int shown) { amount->SetText(Format(shown)); });
//   if (co_await count == TweenEnd::Killed) co_return;
//
//   Sequence jump(*this);                         // up quickly, then down with a bounce
//   jump.Append(TweenValue(*this, y, y + 80, 0.1, setY).SetEase(Ease::OutQuad));
//   jump.Append(TweenValue(*this, y + 80, y, 0.4, setY).SetEase(Ease::OutBounce));
//
// - A tween starts at the next animation step unless it is paused, and its delay counts from there. TweenTo reads the
//   start value when the delay is over.
// - The setter is called only when the value has changed.
// - Killing a tween leaves the value where it is, and doesn't call OnComplete.
// - A task that awaits a tween resumes when the tween completes or is killed; the result says which.
// - A Tween is a handle: keep it to kill or restart the animation, or drop it.
namespace Engine {

enum class TweenEnd { Completed, Killed };

// The state behind a Tween handle. Game code doesn't use it directly.
class TweenNode : public Moving, public boost::intrusive_ref_counter<TweenNode, boost::thread_unsafe_counter> {
 public:
  using Callback = std::move_only_function<void()>;

  TweenNode(Owner& itsOwner, double seconds);
  virtual ~TweenNode() = default;

  void Play();
  void Pause();
  virtual void Kill();
  void Restart();
  void GoTo(double newTime);
  Task<TweenEnd> Ended();
  bool IsPlaying() const { return isPlaying; }
  double TotalLength() const { return delay + length * (runs < 0 ? 1 : runs); }
  virtual void KillIfTargeting(const Referable& wanted);

  void Step(double seconds) final;
  void Abandon() final { Kill(); }

  Ref<Owner> owner;
  std::optional<Ref<Referable>> target;
  Ease ease = Ease::OutQuad;
  double length;
  double delay = 0;
  int runs = 1;  // alternately forwards and backwards; negative: endless
  Callback onStart;
  Callback onComplete;
  bool isInSequence = false;
  bool isKilled = false;
  bool isComplete = false;

 protected:
  virtual void Begin() {}
  virtual void Show(double progress) = 0;

 private:
  bool IsOrphaned() const { return !owner || (target && !*target); }
  void ShowRun(double local);
  void UpdateListing();
  void NotifyAwaiters();
  static void Call(Callback& callback);

  double time = 0;
  int run = 0;
  bool hasBegun = false;
  bool isPlaying = false;
  std::optional<Completion<TweenEnd>> completion;  // set while a task awaits the tween
  boost::intrusive_ptr<TweenNode> self;            // keeps it alive while it is listed in Motions
};

class Tween {
 public:
  Tween() = default;
  explicit Tween(boost::intrusive_ptr<TweenNode> made);  // plays it

  Tween SetEase(Ease ease) const { return node->ease = ease, *this; }
  Tween Delay(double seconds) const { return node->delay = seconds, *this; }
  // Runs forwards, backwards, forwards and so on: this many runs in all, or endlessly.
  Tween BackAndForth(int runs = -1) const { return node->runs = runs, *this; }
  Tween OnStart(TweenNode::Callback call) const { return node->onStart = std::move(call), *this; }
  Tween OnComplete(TweenNode::Callback call) const { return node->onComplete = std::move(call), *this; }
  // Sets the target: KillTweens finds the tween by it instead of by its owner, and destroying it kills the tween.
  Tween Of(Referable& target) const { return node->target = Ref<Referable>(target), *this; }

  void Play() const { node->Play(); }
  void Pause() const { node->Pause(); }
  // Returns to the start value and plays again, including the delay. Does nothing once the tween is no longer active.
  void Restart() const {
    if (node) node->Restart();
  }
  void Kill() const {
    if (node) node->Kill();
  }
  // False once it has completed or been killed.
  bool IsActive() const { return node && !node->isKilled; }
  bool IsPlaying() const { return node && node->IsPlaying(); }

  // Plays the tween, and finishes when it completes or is killed. An empty handle counts as completed.
  Task<TweenEnd> Ended() const;
  auto operator co_await() const { return Ended().operator co_await(); }

 protected:
  friend class SequenceNode;
  friend class Sequence;
  boost::intrusive_ptr<TweenNode> node;
};

// Plays several tweens as one, in a row or at given times. A tween that is added is driven and killed by the sequence.
class Sequence : public Tween {
 public:
  explicit Sequence(Owner& owner);

  Sequence& Append(Tween part);
  Sequence& Insert(double at, Tween part);
  Sequence& AppendCallback(TweenNode::Callback call);
};

// Kills all playing tweens of this target, including those inside sequences. The target of a tween is what TweenTo
// animates or what Of has set; otherwise it is the owner.
void KillTweens(Referable& target);

// Shakes the object `vibrato` times per second, fading out. It changes the object's Motion, not its Position.
Tween TweenShake(Owner& owner, Object& object, double seconds, Vector2 strength, int vibrato = 10);

namespace Detail {

inline float Mix(float from, float to, float progress) { return from + (to - from) * progress; }
inline double Mix(double from, double to, float progress) { return from + (to - from) * progress; }
inline int Mix(int from, int to, float progress) {
  return static_cast<int>(std::lround(Mix(static_cast<double>(from), static_cast<double>(to), progress)));
}
inline Vector2 Mix(Vector2 from, Vector2 to, float progress) { return from + (to - from) * progress; }
inline Vector3 Mix(Vector3 from, Vector3 to, float progress) { return from + (to - from) * progress; }
inline Color Mix(Color from, Color to, float progress) {
  return {Mix(from.r, to.r, progress), Mix(from.g, to.g, progress), Mix(from.b, to.b, progress),
          Mix(from.a, to.a, progress)};
}

template <class Value, class First, class Setter>
class ValueTween final : public TweenNode {
 public:
  ValueTween(Owner& itsOwner, First startsFrom, Value endsAt, double seconds, Setter call)
      : TweenNode(itsOwner, seconds), first(std::move(startsFrom)), to(endsAt), setter(std::move(call)) {}

 private:
  void Begin() override {
    if (from) return;
    if constexpr (std::invocable<First&>)
      from = first();
    else
      from = first;
  }
  void Show(double progress) override {
    const Value value = progress == 1 ? to : Mix(*from, to, Eased(ease, static_cast<float>(progress)));
    if (shown == value) return;
    shown = value;
    setter(value);
  }

  First first;
  Value to;
  Setter setter;
  std::optional<Value> from;
  std::optional<Value> shown;
};

}  // namespace Detail

// Animates through a setter. `from` is the start value, or a function that returns it when the tween starts.
template <class First, class Value, std::invocable<Value> Setter>
Tween TweenValue(Owner& owner, First from, Value to, double seconds, Setter setter) {
  return Tween(new Detail::ValueTween<Value, First, Setter>(owner, std::move(from), to, seconds, std::move(setter)));
}

namespace Detail {

// The variable lies inside the target, and the tween is killed with the target.
template <class Value>
Tween TweenVariable(Owner& owner, Referable& target, Value& variable, Value to, double seconds) {
  return TweenValue(owner, [&] { return variable; }, to, seconds, [&](Value value) { variable = value; }).Of(target);
}

}  // namespace Detail

// Animates a member of an object or a component, such as &Object::Position or &Widget::Alpha.
template <class Target, class Class, class Value>
Tween TweenTo(Owner& owner, Target& target, Value Class::* member, std::type_identity_t<Value> to, double seconds) {
  return Detail::TweenVariable(owner, target, target.*member, to, seconds);
}

// Animates one field of a member, such as one axis of a position or the tint of a style. The other fields are left
// alone, so other tweens can animate them at the same time.
template <class Target, class Class, class Member, class Value>
Tween TweenTo(Owner& owner, Target& target, Member Class::* member, Value Member::* field,
              std::type_identity_t<Value> to, double seconds) {
  return Detail::TweenVariable(owner, target, target.*member.*field, to, seconds);
}

}  // namespace Engine
