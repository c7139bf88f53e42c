#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Object.h"
#include "engine/motion/Ease.h"
#include "engine/motion/Motions.h"

// An Animator is a state machine for animations. It is in one state at a time, and each state animates the Motion of
// its object. An AnimatorController lists the states and transitions; define it as a constant beside its screen.
//
//   const AnimatorController StarMotion{
//       .States = {{.Name = "Rest"},
//                  {.Name = "Pop", .Length = 0.6, .Next = "Rest", .Moves = {ScaleFrom(1.6)}}}};
//
//   auto& star = object.Add<Animator>(StarMotion);
//   star.SetTrigger("Pop");
//   co_await star.Reaching("Rest");
//
// Rules:
// - The animator starts in the first state, whose moves are visible from the first frame.
// - A trigger switches from any state to the state of the same name. A Transition changes that: it names another target
//   state, or allows the trigger only in one state. Each step consumes one trigger, in the order of setting.
// - A trigger takes effect at the next animation step, never inside the call. It stays set until it is consumed or
//   reset, even while the object is inactive. A trigger that the controller doesn't know is ignored.
// - The animator rests in a state that has no `Next`. Setting that state's trigger again does nothing, so a screen may
//   set it at every refresh. A state that should replay, such as "Pop", needs a `Next`.
// - A value that a state has animated stays until another state animates it. Shakes and flashes end with their state.
// - While its object is inactive or the component is disabled, an animator keeps its state and its time is paused.
namespace Engine {

// Animates one property over the length of a state. It changes the object's Motion, not its Position.
struct Move {
  enum class Kind { Fade, Scale, SlideX, SlideY, Rotate, ShakeX, ShakeY, Flash };

  Kind What;
  std::optional<float> From = {};  // if empty, the value when the state begins
  float To = 0;
  Ease Curve = Ease::OutQuad;
  Color Tint = {};         // of a flash
  std::string Child = {};  // the name of a descendant to animate instead of the object itself

  Move Of(std::string child) const {
    Move move = *this;
    move.Child = std::move(child);
    return move;
  }
};

Move FadeTo(float opacity, Ease ease = Ease::Linear);
Move FadeFrom(float opacity, float to = 1, Ease ease = Ease::Linear);
Move ScaleTo(float scale, Ease ease = Ease::OutQuad);
Move ScaleFrom(float scale, float to = 1, Ease ease = Ease::OutBack);
// In logical units, to the right and upwards.
Move SlideXTo(float distance, Ease ease = Ease::OutQuad);
Move SlideXFrom(float distance, float to = 0, Ease ease = Ease::OutQuad);
Move SlideYTo(float distance, Ease ease = Ease::OutQuad);
Move SlideYFrom(float distance, float to = 0, Ease ease = Ease::OutQuad);
Move RotateTo(float degrees, Ease ease = Ease::OutQuad);
// Shakes with decreasing strength, and ends where it started.
Move ShakeX(float distance);
Move ShakeY(float distance);
// Blends the colour over the object and fades it out.
Move Flash(Color color, float strength = 0.8f);

// How the moves of a state repeat if the animator stays in it after its length.
enum class MoveLoop { Once, Again, BackAndForth };

struct AnimatorState {
  std::string Name;
  double Length = 0;
  std::string Next = {};  // the state that follows after `Length`; if empty, the animator stays here
  std::vector<Move> Moves = {};
  MoveLoop Loop = MoveLoop::Once;
};

// Switches to the state `To` when a trigger is set or a parameter passes a test.
struct Transition {
  enum class Test { Trigger, True, False, Equals, AtLeast, Below };

  std::string Parameter;
  std::string To;
  std::string From = {};  // applies only in this state; if empty, in every state but `To`
  Test When = Test::Trigger;
  float Value = 0;
};

struct AnimatorController {
  std::vector<AnimatorState> States;
  std::vector<Transition> Transitions = {};
};

class Animator : public Component, private Moving {
 public:
  // The controller must outlive the animator.
  explicit Animator(const AnimatorController& table [[clang::lifetimebound]])
      : controller(table), current(&table.States.front()) {}

  void SetTrigger(std::string_view name);
  void ResetTrigger(std::string_view name);
  void SetBool(std::string_view name, bool value) { SetFloat(name, value); }
  void SetInt(std::string_view name, int value) { SetFloat(name, static_cast<float>(value)); }
  void SetFloat(std::string_view name, float value);
  float GetFloat(std::string_view name) const;  // 0 until it is set

  const std::string& State() const { return current->Name; }
  double StateLength() const { return current->Length; }
  // The time in the current state divided by its length. It keeps growing past 1.
  double NormalizedTime() const;

  // Finishes when the animator enters the state; immediately if it is in it.
  Task<> Reaching(std::string state);
  // Finishes when the animator leaves the state or the state's length is over; immediately if it is in another state.
  Task<> Finishing(std::string state);

  // Raised with the name of each state that is entered.
  Event<const std::string&> StateBegan;

  float Speed = 1;

  void Created() override;
  void Enabled() override;
  void Disabled() override { Unlink(); }

 private:
  struct Target {
    Ref<Object> object;
    float from;
  };
  struct Parameter {
    std::string name;
    float value;
  };
  struct Waiting {
    std::string state;
    Completion<> reached;
  };

  void Step(double seconds) override;
  void FollowNext();
  bool TakeTrigger();
  bool TakeTransition();
  const AnimatorState* LeadsTo(std::string_view trigger, bool fromAnywhere) const;
  const AnimatorState* Find(std::string_view state) const;
  void CaptureTargets();
  void ResetEffects();
  void Begin(const AnimatorState& state);
  void Show();

  const AnimatorController& controller;
  const AnimatorState* current;
  double time = 0;
  bool isSettled = false;       // the current state's moves have finished
  std::vector<Target> targets;  // of the current state's moves
  std::vector<std::string> triggers;
  std::vector<Parameter> parameters;
  std::vector<Waiting> waiting;
};

// The animation of all popups. "Show" brings the object in and ends in "PopupAnimationOn". "Exit" hides it and ends in
// "PopupAnimationOff", which is also the initial state.
extern const AnimatorController PopupMotion;

}  // namespace Engine
