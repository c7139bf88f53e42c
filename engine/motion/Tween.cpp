#include "engine/motion/Tween.h"

#include <algorithm>
#include <numbers>

#include "engine/core/Console.h"
#include "engine/core/Runtime.h"

namespace Engine {

TweenNode::TweenNode(Owner& itsOwner, double seconds) : owner(itsOwner), length(seconds) {}

void TweenNode::Play() {
  isPlaying = !isKilled && !isComplete && !isInSequence;
  UpdateListing();
}

void TweenNode::Pause() {
  isPlaying = false;
  UpdateListing();
}

// An awaited tween stays listed while it is paused, so that it notices when its owner or its target is destroyed.
void TweenNode::UpdateListing() {
  if (!isPlaying && !completion) {
    Unlink();
    self.reset();
  } else if (!IsLinked()) {
    Motions& motions = System<Motions>();
    motions.Start(*this, motions.tweens);
    self = this;
  }
}

void TweenNode::Kill() {
  const boost::intrusive_ptr<TweenNode> keep(this);
  isKilled = true;
  NotifyAwaiters();
  Pause();
}

Task<TweenEnd> TweenNode::Ended() {
  if (!completion) completion.emplace();
  const Task<TweenEnd> ended = completion->Task();
  isKilled || isComplete ? NotifyAwaiters() : Play();
  return ended;
}

void TweenNode::NotifyAwaiters() {
  if (const auto awaited = std::exchange(completion, std::nullopt))
    awaited->Complete(isComplete ? TweenEnd::Completed : TweenEnd::Killed);
}

void TweenNode::Restart() {
  if (isKilled) return;
  GoTo(-1);
  time = 0;
  isComplete = false;
  Play();
}

void TweenNode::KillIfTargeting(const Referable& wanted) {
  const Referable* mine = target ? target->Get() : owner.Get();
  if (mine == &wanted) Kill();
}

void TweenNode::Step(double seconds) {
  const boost::intrusive_ptr<TweenNode> keep(this);
  if (IsOrphaned()) return Kill();
  if (!isPlaying) return UpdateListing();
  if (!Attempt("Tween", [&] { GoTo(time + seconds); })) return Kill();
  if (isComplete) Kill();
}

void TweenNode::GoTo(double newTime) {
  if (isKilled || IsOrphaned()) return;
  time = newTime;
  const double local = time - delay;
  if (local < 0) {
    // Rewound to before its start: reset it, as if it had never run.
    if (hasBegun) Show(0);
    hasBegun = isComplete = false;
    run = 0;
    return;
  }
  if (!hasBegun) {
    hasBegun = true;
    Begin();
    Call(onStart);
  }
  if (!isKilled) ShowRun(local);
}

void TweenNode::ShowRun(double local) {
  // The time is compared as a whole: `local` may have been rounded down.
  const bool isOver = length <= 0 || (runs >= 0 && time >= TotalLength());
  if (isOver) {
    Show(runs % 2 == 0 ? 0 : 1);
    if (isKilled || std::exchange(isComplete, true)) return;
    Call(onComplete);
    if (isComplete) NotifyAwaiters();  // unless the callback has restarted it
    return;
  }
  isComplete = false;
  const int newRun = static_cast<int>(local / length);
  // Show the turning point, even if a long frame has skipped it.
  if (newRun != run) Show(std::max(newRun, run) % 2 == 1 ? 1 : 0);
  run = newRun;
  const double part = local / length - run;
  Show(run % 2 == 1 ? 1 - part : part);
}

void TweenNode::Call(Callback& callback) {
  if (callback) Attempt("Tween", callback);
}

Tween::Tween(boost::intrusive_ptr<TweenNode> made) : node(std::move(made)) { node->Play(); }

Task<TweenEnd> Tween::Ended() const {
  if (node) return node->Ended();
  const Completion<TweenEnd> nothingToDo;
  nothingToDo.Complete(TweenEnd::Completed);
  return nothingToDo.Task();
}

class SequenceNode final : public TweenNode {
 public:
  explicit SequenceNode(Owner& itsOwner) : TweenNode(itsOwner, 0) { ease = Ease::Linear; }

  void Insert(double at, const Tween& part) {
    part.node->isInSequence = true;
    part.node->Pause();
    const auto later = std::ranges::upper_bound(parts, at, {}, &Part::start);
    length = std::max(length, at + part.node->TotalLength());
    parts.insert(later, {at, part.node});
  }

  void Kill() override {
    const boost::intrusive_ptr<TweenNode> keep(this);
    TweenNode::Kill();
    for (Part& part : parts) part.tween->Kill();
  }

  void KillIfTargeting(const Referable& wanted) override {
    for (Part& part : parts) part.tween->KillIfTargeting(wanted);
    TweenNode::KillIfTargeting(wanted);
  }

 private:
  struct Part {
    double start;
    boost::intrusive_ptr<TweenNode> tween;
  };

  // If two parts animate the same value, the one nearer to the new time must write last.
  void Show(double progress) override {
    const double now = progress * length;
    if (now >= shown)
      for (Part& part : parts) Show(part, now);
    else
      for (size_t i = parts.size(); i-- > 0;) Show(parts[i], now);
    shown = now;
  }
  void Show(Part& part, double now) const {
    // `now - start` may be rounded to just below the part's length, and then the last part would never complete.
    const double total = part.tween->TotalLength();
    const double local = now - part.start;
    part.tween->GoTo(now >= part.start + total ? std::max(local, total) : local);
  }

  std::vector<Part> parts;
  double shown = 0;
};

Sequence::Sequence(Owner& owner) : Tween(new SequenceNode(owner)) {}

Sequence& Sequence::Append(Tween part) { return Insert(node->length, std::move(part)); }

Sequence& Sequence::Insert(double at, Tween part) {
  static_cast<SequenceNode&>(*node).Insert(at, part);
  return *this;
}

Sequence& Sequence::AppendCallback(TweenNode::Callback call) {
  return Append(TweenValue(*node->owner, 0, 0, 0, [](int) {}).OnComplete(std::move(call)));
}

void KillTweens(Referable& target) {
  // Work on a copy: a handler that one kill triggers may kill other tweens.
  std::vector<boost::intrusive_ptr<TweenNode>> playing;
  System<Motions>().tweens.ForEach([&](Moving& moving) { playing.emplace_back(static_cast<TweenNode*>(&moving)); });
  for (auto& tween : playing) tween->KillIfTargeting(target);
}

Tween TweenShake(Owner& owner, Object& object, double seconds, Vector2 strength, int vibrato) {
  const auto show = [shaken = &object, seconds, strength, vibrato](float progress) {
    const float angle = progress * static_cast<float>(seconds * vibrato) * 2 * std::numbers::pi_v<float>;
    const float left = 1 - progress;
    shaken->Motion.Offset = {strength.x * left * std::sin(angle), strength.y * left * std::sin(angle * 1.3f)};
  };
  return TweenValue(owner, 0.f, 1.f, seconds, show).SetEase(Ease::Linear).Of(object);
}

}  // namespace Engine
