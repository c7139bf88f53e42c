/*
 * Plays the states of a controller by writing to the Motion of an object or its descendants. A
 * step adds time, follows states that are over, takes at most one trigger or else one transition,
 * and then writes the moves at the progress reached. After construction the current state changes
 * in one place, which also rewinds the time, looks up the targets anew and tells those who wait.
 * Target number i therefore belongs to move number i of the current state. The current state is a
 * pointer into the controller, so the controller's list must not change while an animator uses it.
 */
#include "engine/motion/Animator.h"

#include <algorithm>
#include <cassert>
#include <cmath>
#include <numbers>

#include "engine/core/Waits.h"

namespace Engine {

namespace {

using Kind = Move::Kind;

// The start value of a move that has no `From`. Scale reads x alone, because Write gives both axes
// the same value. Shakes and flashes have no lasting value to start from, hence 0.
float Read(const Pose& pose, Kind what) {
  switch (what) {
    case Kind::Fade:
      return pose.Opacity;
    case Kind::Scale:
      return pose.Scale.x;
    case Kind::SlideX:
      return pose.Offset.x;
    case Kind::SlideY:
      return pose.Offset.y;
    case Kind::Rotate:
      return pose.Rotation;
    case Kind::ShakeX:
    case Kind::ShakeY:
    case Kind::Flash:
      return 0;
  }
  return 0;
}

// A sine of four full swings whose height falls to nothing, so it is 0 at both ends. With distance
// 10, the first peak at progress 1/16 is 10 * 15/16 = 9.375.
float Shaken(float distance, float progress) {
  const float swings = 4;
  return distance * (1 - progress) * std::sin(progress * swings * 2 * std::numbers::pi_v<float>);
}

void Write(Pose& pose, const Move& move, float from, float progress) {
  const float value = from + (move.To - from) * Eased(move.Curve, progress);
  switch (move.What) {
    case Kind::Fade:
      pose.Opacity = value;
      break;
    case Kind::Scale:
      pose.Scale = {value, value};
      break;
    case Kind::SlideX:
      pose.Offset.x = value;
      break;
    case Kind::SlideY:
      pose.Offset.y = value;
      break;
    case Kind::Rotate:
      pose.Rotation = value;
      break;
    case Kind::ShakeX:
      pose.Offset.x = Shaken(move.To, progress);
      break;
    case Kind::ShakeY:
      pose.Offset.y = Shaken(move.To, progress);
      break;
    // The tint's own opacity is replaced by the animated value, which is the strength of the
    // flash.
    case Kind::Flash:
      pose.Flash = move.Tint;
      pose.Flash.a = value;
      break;
  }
}

// The progress of a state's moves at a normalized time.
float Progress(MoveLoop loop, double lengths) {
  // An infinite time has no fractional part, so it counts as the end even in a loop.
  if (loop == MoveLoop::Once || !std::isfinite(lengths)) return static_cast<float>(std::min(lengths, 1.0));
  const double part = lengths - std::floor(lengths);
  // Odd passes run backwards: at 1.25 lengths the part is 0.25 and the progress 0.75, while at
  // 2.25 lengths it is 0.25 again.
  const bool goesBack = loop == MoveLoop::BackAndForth && std::fmod(std::floor(lengths), 2) == 1;
  return static_cast<float>(goesBack ? 1 - part : part);
}

// Tests a parameter's value. Triggers never hold here, because TakeTrigger handles them. A
// parameter that was never set reads as 0, so False holds from the start.
bool Holds(const Transition& transition, float value) {
  switch (transition.When) {
    case Transition::Test::Trigger:
      return false;
    case Transition::Test::True:
      return value != 0;
    case Transition::Test::False:
      return value == 0;
    case Transition::Test::Equals:
      return value == transition.Value;
    case Transition::Test::AtLeast:
      return value >= transition.Value;
    case Transition::Test::Below:
      return value < transition.Value;
  }
  return false;
}

bool PassesBy(const Move& move) {
  return move.What == Kind::ShakeX || move.What == Kind::ShakeY || move.What == Kind::Flash;
}

// Whether the controller defines every state that it refers to.
[[maybe_unused]] bool IsComplete(const AnimatorController& controller) {
  const auto has = [&](const std::string& name) {
    return std::ranges::find(controller.States, name, &AnimatorState::Name) != controller.States.end();
  };
  // FollowNext and TakeTransition dereference the result of Find for these names, so a name that
  // is missing here would be a null pointer there.
  return std::ranges::all_of(controller.States, [&](auto& state) { return state.Next.empty() || has(state.Next); }) &&
         std::ranges::all_of(controller.Transitions, [&](auto& transition) { return has(transition.To); });
}

}  // namespace

Move FadeTo(float opacity, Ease ease) { return {.What = Kind::Fade, .To = opacity, .Curve = ease}; }
Move FadeFrom(float opacity, float to, Ease ease) {
  return {.What = Kind::Fade, .From = opacity, .To = to, .Curve = ease};
}
Move ScaleTo(float scale, Ease ease) { return {.What = Kind::Scale, .To = scale, .Curve = ease}; }
Move ScaleFrom(float scale, float to, Ease ease) {
  return {.What = Kind::Scale, .From = scale, .To = to, .Curve = ease};
}
Move SlideXTo(float distance, Ease ease) { return {.What = Kind::SlideX, .To = distance, .Curve = ease}; }
Move SlideXFrom(float distance, float to, Ease ease) {
  return {.What = Kind::SlideX, .From = distance, .To = to, .Curve = ease};
}
Move SlideYTo(float distance, Ease ease) { return {.What = Kind::SlideY, .To = distance, .Curve = ease}; }
Move SlideYFrom(float distance, float to, Ease ease) {
  return {.What = Kind::SlideY, .From = distance, .To = to, .Curve = ease};
}
Move RotateTo(float degrees, Ease ease) { return {.What = Kind::Rotate, .To = degrees, .Curve = ease}; }
Move ShakeX(float distance) { return {.What = Kind::ShakeX, .To = distance}; }
Move ShakeY(float distance) { return {.What = Kind::ShakeY, .To = distance}; }
Move Flash(Color color, float strength) { return {.What = Kind::Flash, .From = strength, .To = 0, .Tint = color}; }

// The first state is set up without Begin, so StateBegan isn't raised for it. Show writes its
// start values at once.
void Animator::Created() {
  assert(IsComplete(controller) && "The controller leads to a state that it lacks");
  CaptureTargets();
  Show();
}

void Animator::Enabled() {
  Motions& motions = System<Motions>();
  motions.Start(*this, motions.animators);
}

// A trigger that is already set isn't added again, so setting it twice before a step counts once.
// One that leads on only from some other state is kept for later.
void Animator::SetTrigger(std::string_view name) {
  const bool isSet = std::ranges::find(triggers, name) != triggers.end();
  if (!isSet && LeadsTo(name, true)) triggers.emplace_back(name);
}

void Animator::ResetTrigger(std::string_view name) { std::erase(triggers, name); }

void Animator::SetFloat(std::string_view name, float value) {
  const auto known = std::ranges::find(parameters, name, &Parameter::name);
  if (known != parameters.end())
    known->value = value;
  else
    parameters.push_back({std::string(name), value});
}

float Animator::GetFloat(std::string_view name) const {
  const auto known = std::ranges::find(parameters, name, &Parameter::name);
  return known == parameters.end() ? 0 : known->value;
}

// A state without length counts as over from the start, so its moves show their end values at
// once.
double Animator::NormalizedTime() const { return current->Length > 0 ? time / current->Length : 1; }

// Begin completes the waiters of each state that it enters, so a state that one long step merely
// passes through is noticed too.
Task<> Animator::Reaching(std::string state) {
  assert(Find(state) && "The controller has no such state");
  Completion<> reached;
  if (State() == state)
    reached.Complete();
  else
    waiting.push_back({std::move(state), reached});
  return reached.Task();
}

// The name is taken by value and lives as long as the coroutine, which is why the condition may
// refer to it.
Task<> Animator::Finishing(std::string state) {
  co_await Until([this, &state] { return State() != state || NormalizedTime() >= 1; });
}

// States that are over are left first, so that triggers are tested against the state that time has
// led to. The second FollowNext lets a state of zero length pass on within the same step.
void Animator::Step(double seconds) {
  time += seconds * Speed;
  FollowNext();
  if (TakeTrigger() || TakeTransition()) FollowNext();
  Show();
}

void Animator::FollowNext() {
  // Bounded, so that a cycle of zero-length states can't freeze the frame.
  for (size_t steps = 0; steps < controller.States.size(); ++steps) {
    // Reaching the length counts as over. The end values must be written before Begin, because the
    // next state's moves may start from them.
    if (current->Next.empty() || time < current->Length) return;
    Show();  // shows the end of the state, however long the frame was
    // Begin sets the time to 0, so the surplus is saved first: after 0.5 s in a state of 0.3 s,
    // the next one starts at 0.2 s.
    const double rest = time - current->Length;
    Begin(*Find(current->Next));
    time = rest;
  }
}

bool Animator::TakeTrigger() {
  for (auto trigger = triggers.begin(); trigger != triggers.end(); ++trigger) {
    const AnimatorState* next = LeadsTo(*trigger, false);
    if (!next) continue;
    // Removed before Begin, whose handlers may set triggers: the same one can then be set anew,
    // and the iterator isn't used again.
    triggers.erase(trigger);
    // The trigger is used up even if the state isn't restarted, and this step then tests no
    // transitions.
    const bool restsThere = next == current && current->Next.empty();
    if (!restsThere) Begin(*next);
    return true;
  }
  return false;
}

// The first transition in the controller's order that holds wins. One without `From` is passed
// over in its own target state, or it would restart that state at every step.
bool Animator::TakeTransition() {
  for (const Transition& transition : controller.Transitions) {
    const bool starts = transition.From.empty() ? transition.To != State() : transition.From == State();
    if (!starts || !Holds(transition, GetFloat(transition.Parameter))) continue;
    Begin(*Find(transition.To));
    return true;
  }
  return false;
}

// The state that a trigger leads to from here, or from any state on request. Transitions replace
// the state of the trigger's name: if some use the trigger but none applies here, the result is
// null.
const AnimatorState* Animator::LeadsTo(std::string_view trigger, bool fromAnywhere) const {
  bool hasTransition = false;
  for (const Transition& transition : controller.Transitions) {
    if (transition.When != Transition::Test::Trigger || transition.Parameter != trigger) continue;
    if (fromAnywhere || transition.From.empty() || transition.From == State()) return Find(transition.To);
    hasTransition = true;
  }
  return hasTransition ? nullptr : Find(trigger);
}

const AnimatorState* Animator::Find(std::string_view state) const {
  const auto found = std::ranges::find(controller.States, state, &AnimatorState::Name);
  return found == controller.States.end() ? nullptr : &*found;
}

// Finds the target and the start value of each move of the current state.
void Animator::CaptureTargets() {
  isSettled = false;
  targets.clear();
  for (const Move& move : current->Moves) {
    Object* object = move.Child.empty() ? &GetObject() : GetObject().FindChild(move.Child);
    // A missing child still gets an entry, so that targets and moves keep the same indices. Show
    // skips it.
    targets.push_back({object, object ? move.From.value_or(Read(object->Motion, move.What)) : 0});
  }
}

// Resets shakes and flashes, which may have been interrupted.
void Animator::ResetEffects() {
  for (size_t i = 0; i < targets.size(); ++i) {
    Object* object = targets[i].object.Get();
    // At progress 1 a shake's offset is 0 and a flash has its final strength.
    if (object && PassesBy(current->Moves[i])) Write(object->Motion, current->Moves[i], targets[i].from, 1);
  }
}

void Animator::Begin(const AnimatorState& state) {
  // Must come first, while the current state and the targets still belong to the state that is
  // being left.
  ResetEffects();
  current = &state;
  time = 0;
  CaptureTargets();
  // A handler may start waiting for another state while this runs.
  const auto others = std::ranges::partition(waiting, [&](auto& waiter) { return waiter.state != state.Name; });
  // The partition has put those who wait for this state at the end. They are moved out and removed
  // before the first is told.
  const std::vector<Waiting> notified(std::move_iterator(others.begin()), std::move_iterator(others.end()));
  waiting.erase(others.begin(), others.end());
  for (const Waiting& waiter : notified) waiter.reached.Complete();
  StateBegan(state.Name);
}

void Animator::Show() {
  if (isSettled) return;
  const double lengths = NormalizedTime();
  const float progress = Progress(current->Loop, lengths);
  for (size_t i = 0; i < targets.size(); ++i)
    if (Object* object = targets[i].object.Get()) Write(object->Motion, current->Moves[i], targets[i].from, progress);
  // Set after the end values are written once. From then on the pose is left alone, so other code
  // may change it. Loops never settle.
  isSettled = current->Loop == MoveLoop::Once && lengths >= 1;
}

// The first state has no length, so a popup is hidden as soon as it is created. "Exit" leaves the
// scale at 0.9, which does no harm because "Show" sets its own start values.
const AnimatorController PopupMotion{
    .States = {
        {.Name = "PopupAnimationOff", .Moves = {FadeTo(0)}},
        {.Name = "Show", .Length = 0.3, .Next = "PopupAnimationOn", .Moves = {FadeFrom(0), ScaleFrom(0.85f)}},
        {.Name = "PopupAnimationOn"},
        {.Name = "Exit", .Length = 0.2, .Next = "PopupAnimationOff", .Moves = {FadeTo(0), ScaleTo(0.9f, Ease::InQuad)}},
    }};

}  // namespace Engine
