#include "engine/motion/Tween.h"

#include <algorithm>
#include <numbers>

#include "engine/core/Console.h"
#include "engine/core/Runtime.h"

namespace Engine {

TweenNode::TweenNode(Owner& itsOwner, double seconds)
    : owner(itsOwner),
      ease(System<TweenDefaults>().Curve),
      length(seconds),
      killsItself(System<TweenDefaults>().AutoKill) {}

void TweenNode::Play() {
  if (isKilled || isComplete || IsLinked()) return;
  Motions& motions = System<Motions>();
  motions.Start(*this, motions.tweens);
  self = this;
}

void TweenNode::Pause() {
  Unlink();
  self.reset();
}

void TweenNode::Kill() {
  const boost::intrusive_ptr<TweenNode> keep(this);
  isKilled = true;
  Pause();
  completion.reset();
}

void TweenNode::Restart() {
  if (isKilled) return;
  GoTo(-1);
  time = 0;
  isComplete = false;
  Play();
}

void TweenNode::KillWhatMoves(const Referable& what) {
  const Referable* mine = target ? target->Get() : owner.Get();
  if (mine == &what) Kill();
}

void TweenNode::Step(double seconds) {
  const boost::intrusive_ptr<TweenNode> keep(this);
  if (IsOrphaned()) return Kill();
  try {
    GoTo(time + seconds);
  } catch (...) {
    LogException("Tween", std::current_exception());
    return Kill();
  }
  if (!isComplete || isKilled) return;
  Pause();
  if (completion) completion->Complete();
  if (killsItself) Kill();
}

void TweenNode::GoTo(double newTime) {
  if (isKilled || IsOrphaned()) return;
  time = newTime;
  const double local = time - delay;
  if (local < 0) {
    // Back before its beginning: as if it had never run.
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
  const bool isOver = length <= 0 || (runs >= 0 && local >= length * runs);
  if (isOver) {
    Show(runs % 2 == 0 ? 0 : 1);
    if (!std::exchange(isComplete, true) && !isKilled) Call(onComplete);
    return;
  }
  isComplete = false;
  const int newRun = static_cast<int>(local / length);
  // A long frame must not miss the turn.
  if (newRun != run) Show(std::max(newRun, run) % 2 == 1 ? 1 : 0);
  run = newRun;
  const double part = local / length - run;
  Show(run % 2 == 1 ? 1 - part : part);
}

void TweenNode::Call(Callback& callback) {
  try {
    if (callback) callback();
  } catch (...) {
    LogException("Tween", std::current_exception());
  }
}

Tween::Tween(boost::intrusive_ptr<TweenNode> made) : node(std::move(made)) {
  if (System<TweenDefaults>().AutoPlay) node->Play();
}

Task<> Tween::Completed() const {
  if (!node || node->isComplete) return {};
  if (!node->completion) node->completion.emplace();
  const Task<> completed = node->completion->Task();
  if (node->isKilled)
    node->completion.reset();
  else
    node->Play();
  return completed;
}

class SequenceNode final : public TweenNode {
 public:
  explicit SequenceNode(Owner& itsOwner) : TweenNode(itsOwner, 0) { ease = Ease::Linear; }

  void Insert(double at, const Tween& part) {
    part.node->Pause();
    const auto later = std::ranges::upper_bound(parts, at, {}, &Part::start);
    length = std::max(length, at + part.node->TotalLength());
    parts.insert(later, {at, part.node});
  }

  void KillWhatMoves(const Referable& what) override {
    for (Part& part : parts) part.tween->KillWhatMoves(what);
    TweenNode::KillWhatMoves(what);
  }

 private:
  struct Part {
    double start;
    boost::intrusive_ptr<TweenNode> tween;
  };

  // Where two parts move the same thing, the one that is nearer to the new time comes last.
  void Show(double progress) override {
    const double now = progress * length;
    if (now >= shown)
      for (Part& part : parts) Show(part, now);
    else
      for (size_t i = parts.size(); i-- > 0;) Show(parts[i], now);
    shown = now;
  }
  void Show(Part& part, double now) const {
    if (!isKilled) part.tween->GoTo(now - part.start);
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

Sequence& Sequence::AppendInterval(double seconds) {
  node->length += seconds;
  return *this;
}

Sequence& Sequence::AppendCallback(TweenNode::Callback call) {
  return Append(TweenValue(*node->owner, 0, 0, 0, [](int) {}).OnComplete(std::move(call)));
}

void KillTweens(Referable& target) {
  // Whoever hears that one has ended may end others.
  std::vector<boost::intrusive_ptr<TweenNode>> playing;
  System<Motions>().tweens.ForEach([&](Moving& moving) { playing.emplace_back(static_cast<TweenNode*>(&moving)); });
  for (auto& tween : playing) tween->KillWhatMoves(target);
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
