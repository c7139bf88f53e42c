#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Object.h"
#include "engine/motion/Ease.h"
#include "engine/motion/Motions.h"

// Motion as data: an Animator is in one state at a time, each state moves the look of its object, and a table says what
// leads from one to the next. The table is a constant beside its screen.
//
//   const AnimatorController StarMotion{
//       .States = {{.Name = "Star_Rest"},
//                  {.Name = "Pop", .Length = 0.6, .Next = "Star_Rest", .Moves = {ScaleFrom(1.6, 1,
//                  Ease::OutBounce)}}}};
//
//   auto& star = object.Add<Animator>(StarMotion);
//   star.SetTrigger("Pop");
//   co_await star.Reaching("Star_Rest");
//
// Rules:
// - The first state is the one it begins in, and its moves show from the first frame on.
// - A trigger leads to the state of its own name, from wherever the animator is. Ways say what is different: another
//   state, or only from one state. One trigger is taken a step, in the order in which they were set.
// - A trigger takes effect at the next animation step, never inside the call. It is kept until a way takes it or it is
//   reset: through the time when the animator's object is inactive, too. One that the table doesn't know is ignored.
// - A state without a next one rests: setting the trigger of the state that it rests in changes nothing, so a screen
//   may set it at every refresh. A state that is to be played again and again, such as "Pop", has a next one.
// - What a state has moved stays so until another state moves it; shaking and flashing end with their state.
// - While its object is inactive or the component disabled, an animator keeps its state and its time stands still.
namespace Engine {

// One visible movement over the length of its state. It changes the Motion of an object, not its place.
struct Move {
  enum class Kind { Fade, Scale, SlideX, SlideY, Rotate, ShakeX, ShakeY, Flash };

  Kind What;
  std::optional<float> From = {};  // none: from how it looks when the state begins
  float To = 0;
  Ease Curve = Ease::OutQuad;
  Color Tint = {};         // of a flash
  std::string Child = {};  // the child that moves, by name, instead of the object itself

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
// Back and forth, ever weaker, until it rests where it was.
Move ShakeX(float distance);
Move ShakeY(float distance);
// The colour lies over the object and fades away.
Move Flash(Color color, float strength = 0.8f);

// What the moves of a state do when its length is over and the state lasts.
enum class MoveLoop { Once, Again, BackAndForth };

struct AnimatorState {
  std::string Name;
  double Length = 0;
  std::string Next = {};  // what follows when the length is over; none: it stays
  std::vector<Move> Moves = {};
  MoveLoop Loop = MoveLoop::Once;
};

// What leads to a state besides triggers of its name.
struct Transition {
  enum class Test { Trigger, True, False, Equals, AtLeast, Below };

  std::string Parameter;
  std::string To;
  std::string From = {};  // only from this state; none: from every other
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
  // How much of the state's length has passed: 1 when it is over, and more while the state lasts.
  double NormalizedTime() const;

  // Its object is active and the component enabled: the animator moves.
  bool IsActiveAndEnabled() const { return IsActive(); }

  // Waits until the state begins; done at once when the animator is in it.
  Task<> Reaching(std::string state);
  // Waits until the animator has left the state or its length is over; done at once when it is in another.
  Task<> Finishing(std::string state);

  // A state begins; its name.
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
  bool isSettled = false;       // its moves are over
  std::vector<Target> targets;  // of the current state's moves
  std::vector<std::string> triggers;
  std::vector<Parameter> parameters;
  std::vector<Waiting> waiting;
};

// What popups share. "Show" brings the object in and ends in "PopupAnimationOn"; "Exit" takes it away and ends in
// "PopupAnimationOff", which is also where it begins: unseen.
extern const AnimatorController PopupMotion;

}  // namespace Engine
