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

// A value that runs to its end over some seconds of game time. The first argument is who starts it: a tween ends with
// its owner, and with what it moves, and calls nothing afterwards.
//
//   TweenTo(*this, icon, &Object::Scale, {0, 0, 0}, 0.3).SetEase(Ease::InBack).OnComplete([this] { Close(); });
//   co_await TweenValue(*this, 0, prize, 1.2, [this](int shown) { amount->SetText(Format(shown)); });
//
//   Sequence jump(*this);                         // up quickly, then down with a bounce
//   jump.Append(TweenValue(*this, y, y + 80, 0.1, setY).SetEase(Ease::OutQuad));
//   jump.Append(TweenValue(*this, y + 80, y, 0.4, setY).SetEase(Ease::OutBounce));
//
// - It starts at the next animation step, and a delay counts from there. A member's first value is read when it starts.
// - The setter is called when the value has changed: an integer's once for each number that is seen.
// - Killing a tween leaves the value where it is and completes nothing; who awaits it gets TaskCancelled.
// - A Tween is a handle: keep it to stop or restart the movement, or drop it.
namespace Engine {

// The game's own habits, for tweens that are made from now on.
struct TweenDefaults {
  static constexpr bool IsSystem = true;

  Ease Curve = Ease::OutQuad;
  bool AutoPlay = true;  // false: only Play, or awaiting it, starts a tween
  bool AutoKill = true;  // false: one that has completed can be restarted
};

class TweenNode : public Moving, public boost::intrusive_ref_counter<TweenNode, boost::thread_unsafe_counter> {
 public:
  using Callback = std::move_only_function<void()>;

  TweenNode(Owner& itsOwner, double seconds);
  virtual ~TweenNode() = default;

  void Play();
  void Pause();
  void Kill();
  void Restart();
  void GoTo(double newTime);
  double TotalLength() const { return delay + length * (runs < 0 ? 1 : runs); }
  virtual void KillWhatMoves(const Referable& what);

  void Step(double seconds) final;
  void Abandon() final { Kill(); }

  Ref<Owner> owner;
  std::optional<Ref<Referable>> target;
  Ease ease;
  double length;
  double delay = 0;
  int runs = 1;  // back and forth; below 0: without end
  Callback onStart;
  Callback onComplete;
  std::optional<Completion<>> completion;
  bool killsItself;
  bool isKilled = false;
  bool isComplete = false;

 protected:
  virtual void Begin() {}
  virtual void Show(double progress) = 0;

 private:
  bool IsOrphaned() const { return !owner || (target && !*target); }
  void ShowRun(double local);
  static void Call(Callback& callback);

  double time = 0;
  int run = 0;
  bool hasBegun = false;
  boost::intrusive_ptr<TweenNode> self;  // while it is listed
};

class Tween {
 public:
  Tween() = default;
  explicit Tween(boost::intrusive_ptr<TweenNode> made);  // plays it, if that is the game's habit

  Tween SetEase(Ease ease) const { return node->ease = ease, *this; }
  Tween Delay(double seconds) const { return node->delay = seconds, *this; }
  // Runs there, back, there again, so many times in all; without end if none is said.
  Tween BackAndForth(int runs = -1) const { return node->runs = runs, *this; }
  Tween OnStart(TweenNode::Callback call) const { return node->onStart = std::move(call), *this; }
  Tween OnComplete(TweenNode::Callback call) const { return node->onComplete = std::move(call), *this; }
  // What KillTweens knows it by, instead of its owner; the tween ends with it as well.
  Tween Of(Referable& target) const { return node->target = Ref<Referable>(target), *this; }

  void Play() const { node->Play(); }
  void Pause() const { node->Pause(); }
  // Back to the first value and the whole delay, and on from there.
  void Restart() const {
    if (node) node->Restart();
  }
  void Kill() const {
    if (node) node->Kill();
  }
  // Neither killed nor, unless it can be restarted, complete.
  bool IsActive() const { return node && !node->isKilled; }
  bool IsPlaying() const { return node && node->IsLinked(); }

  // Ends when the tween is complete; plays it if nobody has.
  Task<> Completed() const;
  auto operator co_await() const { return Completed().operator co_await(); }

 protected:
  friend class SequenceNode;
  friend class Sequence;
  boost::intrusive_ptr<TweenNode> node;
};

// Tweens one after the other, or at chosen times, played as one. What is part of a sequence no longer plays by itself.
class Sequence : public Tween {
 public:
  explicit Sequence(Owner& owner);

  Sequence& Append(Tween part);
  Sequence& Insert(double at, Tween part);
  Sequence& AppendInterval(double seconds);
  Sequence& AppendCallback(TweenNode::Callback call);
};

// Ends all tweens that play for an object, a component or a service where they are, without completing them; the parts
// of sequences too.
void KillTweens(Referable& target);

// The object trembles, ever weaker, so many times a second. Its place stays what it is.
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

// Runs from a value, or from what a function says when the tween starts, through a setter.
template <class First, class Value, std::invocable<Value> Setter>
Tween TweenValue(Owner& owner, First from, Value to, double seconds, Setter setter) {
  return Tween(new Detail::ValueTween<Value, First, Setter>(owner, std::move(from), to, seconds, std::move(setter)));
}

// Runs a member of an object or a component to a value: &Object::Position, &Object::Scale, &Label::Color.
template <class Target, class Class, class Value>
Tween TweenTo(Owner& owner, Target& target, Value Class::* member, std::type_identity_t<Value> to, double seconds) {
  Class* object = &target;  // the tween ends with it
  return TweenValue(
             owner, [=] { return object->*member; }, to, seconds, [=](Value value) { object->*member = value; })
      .Of(target);
}

}  // namespace Engine
