/*
 * Drives animators, tweens, sequences and timelines frame by frame and checks the values, states
 * and order of calls that result. Unless a test says otherwise, a frame lasts 0.1 s, so frame
 * counts read as tenths of a second. Callbacks append words to a shared list. Taking the list also
 * empties it, so each check sees what happened since the one before.
 */
#include <gtest/gtest.h>
#include <random>

#include "engine/core/Console.h"
#include "engine/core/Scenes.h"
#include "engine/core/Waits.h"
#include "engine/motion/Animator.h"
#include "engine/motion/Timeline.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Image.h"

namespace Engine {
namespace {

using Steps = std::vector<std::string>;

class MotionTest : public testing::Test {
 protected:
  MotionTest() { System<Console>().quiet = true; }
  void Frames(int count, double seconds = 0.1) {
    while (count-- > 0) runtime.Frame(seconds);
  }
  Steps Take() { return std::exchange(steps, {}); }

  // Declared before the runtime and so destroyed after it: callbacks that run while the runtime is
  // torn down can still write here.
  Steps steps;
  Runtime runtime;
  Object& object = System<Scenes>().CreateObject("object");
  Component& owner = object.Add<Component>();
};

// "Locked" is reached by the trigger of its own name. "Unlock" is no state, so it leads on from
// "Locked" alone. The parameter "Selected" shares its name with a state, but its transitions test
// a value, so the trigger "Selected" still leads to the state.
const AnimatorController Card{
    .States = {{.Name = "Rest"},
               {.Name = "Pop", .Length = 0.3, .Next = "Rest", .Moves = {ScaleFrom(2, 1, Ease::Linear)}},
               {.Name = "Locked"},
               {.Name = "Selected"},
               {.Name = "Full"}},
    .Transitions = {{.Parameter = "Unlock", .To = "Pop", .From = "Locked"},
                    {.Parameter = "Selected", .To = "Selected", .When = Transition::Test::True},
                    {.Parameter = "Selected", .To = "Rest", .From = "Selected", .When = Transition::Test::False},
                    {.Parameter = "Trucks", .To = "Full", .When = Transition::Test::AtLeast, .Value = 3}}};

TEST_F(MotionTest, ATriggerWaitsForTheStepThatCanTakeIt) {
  struct Case {
    const char* what;
    std::function<void(Animator&)> act;
    int frames;
    const char* state;
  };
  // In "until it does", the first frame passes over "Unlock", which leads nowhere from "Rest", and
  // takes "Locked". The second takes "Unlock" and enters "Pop". For "a state goes on to its next",
  // one frame takes the trigger, three play the 0.3 s and one is spare.
  const Case cases[] = {
      {"nothing changes inside the call", [](auto& a) { a.SetTrigger("Locked"); }, 0, "Rest"},
      {"the next step takes it", [](auto& a) { a.SetTrigger("Locked"); }, 1, "Locked"},
      {"one that was reset is gone", [](auto& a) { a.SetTrigger("Locked"), a.ResetTrigger("Locked"); }, 1, "Rest"},
      {"one that doesn't lead on from here is kept", [](auto& a) { a.SetTrigger("Unlock"); }, 3, "Rest"},
      {"until it does", [](auto& a) { a.SetTrigger("Unlock"), a.SetTrigger("Locked"); }, 2, "Pop"},
      {"an unknown one does no harm", [](auto& a) { a.SetTrigger("Dance"); }, 1, "Rest"},
      {"a state goes on to its next", [](auto& a) { a.SetTrigger("Pop"); }, 5, "Rest"},
      {"a switch holds its state", [](auto& a) { a.SetBool("Selected", true); }, 3, "Selected"},
      {"a number reaches its mark", [](auto& a) { a.SetFloat("Trucks", 3); }, 1, "Full"},
      {"or not", [](auto& a) { a.SetInt("Trucks", 2); }, 1, "Rest"},
      {"an inactive animator keeps it", [](auto& a) { a.GetObject().SetActive(false), a.SetTrigger("Locked"); }, 2,
       "Rest"},
  };
  for (const Case& test : cases) {
    Animator& animator = System<Scenes>().CreateObject("card").Add<Animator>(Card);
    test.act(animator);
    Frames(test.frames);
    EXPECT_EQ(animator.State(), test.state) << test.what;
    // The rest concerns the inactive case: its trigger has outlasted two frames without a step.
    if (animator.IsActive()) continue;
    animator.GetObject().SetActive(true);
    Frames(1);
    EXPECT_EQ(animator.State(), "Locked") << "and takes it once it is active";
  }
}

// "Locked" has no next state, so its second trigger is used up without an entry. "Pop" is still
// playing after 0.1 s of its 0.3 s when its second trigger restarts it, so "Rest" doesn't appear
// in between.
TEST_F(MotionTest, OnlyAStateThatGoesOnIsPlayedAgain) {
  Animator& animator = object.Add<Animator>(Card);
  animator.StateBegan.Listen(owner, [this](const std::string& state) { steps.push_back(state); });
  for (const char* trigger : {"Locked", "Locked", "Pop", "Pop"}) {
    animator.SetTrigger(trigger);
    Frames(1);
  }
  EXPECT_EQ(steps, (Steps{"Locked", "Pop", "Pop"}));
}

// The trigger takes effect at a later step, so the wait begins while the popup is still open. It
// would end at once if the popup were already in its closed state.
Task<> ClosePopup(Ref<Animator> animator, Steps* steps) {
  animator->SetTrigger("Exit");
  co_await animator->Reaching("PopupAnimationOff");
  steps->push_back("closed");
}

TEST_F(MotionTest, APopupIsSeenComingAndGoingAndItsEndIsAwaited) {
  Animator& popup = object.Add<Animator>(PopupMotion);
  EXPECT_EQ(object.Motion.Opacity, 0) << "unseen before the first frame";
  popup.SetTrigger("Show");
  // The first frame takes the trigger and shows the start of "Show"; the second is 0.1 s into its
  // 0.3 s, at about a third of the opacity.
  Frames(2);
  EXPECT_GT(object.Motion.Opacity, 0);
  EXPECT_LT(object.Motion.Opacity, 1);
  Frames(4);
  EXPECT_EQ(popup.State(), "PopupAnimationOn");
  EXPECT_EQ(object.Motion.Opacity, 1);
  EXPECT_EQ(object.Motion.Scale, (Vector2{1, 1}));

  ClosePopup(popup, &steps);
  // This frame begins "Exit" at time 0, so nothing is closed yet.
  Frames(1);
  EXPECT_TRUE(steps.empty());
  Frames(1, 5);  // one long frame passes through the whole exit
  Frames(1);
  EXPECT_EQ(steps, Steps{"closed"});
  EXPECT_EQ(object.Motion.Opacity, 0);
}

// Each handler adds a new waiter while the animator is telling the old ones, so the list of
// waiters changes in the middle of Begin.
TEST_F(MotionTest, ACompletionHandlerMayChangeWhatOthersWaitFor) {
  Animator& animator = object.Add<Animator>(Card);
  for (int i = 0; i < 3; ++i)
    animator.Reaching("Locked").Then(
        [&](auto&) { animator.Reaching("Selected").Then([&](auto&) { steps.push_back("selected"); }); });
  animator.SetTrigger("Locked");
  Frames(2);
  // The parameter "Selected" is still 0, so the state lasts one step before a transition leads
  // back to "Rest". The waiters were told on entry and don't miss it.
  animator.SetTrigger("Selected");
  Frames(2);
  EXPECT_EQ(Take().size(), 3u);

  const auto play = [&] { return TweenValue(owner, 0.f, 1.f, 1, [](float) {}); };
  const Tween first = play(), second = play(), third = play();
  // The first tween's handler kills the second while KillTweens is at work, which must still get
  // to the third.
  first.Ended().Then([&](auto&) { second.Kill(); });
  KillTweens(owner);
  EXPECT_FALSE(third.IsActive());
}

// Records how a tween ended, at once if it is already over.
Task<> Await(Tween tween, Steps* steps) {
  const TweenEnd end = co_await tween;
  steps->push_back(end == TweenEnd::Completed ? "done" : "killed");
}

TEST_F(MotionTest, ATweenRunsInItsTimeAndWritesOnlyChanges) {
  int calls = 0;
  int shown = -1;
  const Tween counter = TweenValue(owner, 0, 3, 1, [&](int value) { ++calls, shown = value; })
                            .SetEase(Ease::Linear)
                            .Delay(0.5)
                            .OnComplete([&] { steps.push_back("complete"); });
  // After 0.4 s the delay of 0.5 s still holds back even the first value.
  Frames(4);
  EXPECT_EQ(calls, 0);
  Frames(20);
  EXPECT_EQ(shown, 3);
  EXPECT_EQ(calls, 4) << "once for 0, 1, 2 and 3";
  EXPECT_EQ(Take(), Steps{"complete"});
  EXPECT_FALSE(counter.IsActive());

  Await(counter, &steps);
  EXPECT_EQ(Take(), Steps{"done"}) << "who comes later goes on at once";

  // Two passes of 0.3 s each: near the far end after three frames, and back at the start before
  // the eighth is over.
  TweenTo(owner, object, &Object::Position, {10, 0, 0}, 0.3).BackAndForth(2);
  Frames(3);
  EXPECT_GT(object.Position.x, 5);
  Frames(5);
  EXPECT_EQ(object.Position.x, 0);
}

TEST_F(MotionTest, AKilledTweenCallsNothing) {
  struct Case {
    const char* what;
    std::function<void(const Tween&, Object&)> end;
  };
  // The tween belongs to the owner but is tied to a target, so it can end by its handle or through
  // the target, even while it is paused.
  const Case cases[] = {
      {"by its handle", [](const Tween& tween, Object&) { tween.Kill(); }},
      {"by its target", [](const Tween&, Object& target) { KillTweens(target); }},
      {"with its target", [](const Tween&, Object& target) { target.DestroyNow(); }},
      {"while paused", [](const Tween& tween, Object& target) { tween.Pause(), target.DestroyNow(); }},
  };
  // Each case needs a target of its own, since some of them destroy it.
  for (const Case& test : cases) {
    Object& target = object.AddChild("icon");
    float shown = 0;
    const Tween tween = TweenValue(owner, 0.f, 1.f, 1, [&](float value) { shown = value; }).Of(target).OnComplete([&] {
      steps.push_back("complete");
    });
    Await(tween, &steps);
    // Half of the tween's second, so it is ended in mid-course: neither "complete" nor another
    // value may follow.
    Frames(5);
    const float before = shown;
    EXPECT_GT(before, 0) << test.what;
    test.end(tween, target);
    Frames(20);
    EXPECT_EQ(shown, before) << test.what;
    EXPECT_EQ(Take(), Steps{"killed"}) << test.what;
    EXPECT_FALSE(tween.IsActive());
    Await(tween, &steps);
    EXPECT_EQ(Take(), Steps{"killed"}) << "awaited afterwards, " << test.what;
  }
}

// After the restart the tween has run 1.5 s in all but 0.75 s anew, so the earlier await must
// still be pending. Three more frames pass the new end.
TEST_F(MotionTest, ARestartedTweenIsAwaitedToItsNewEnd) {
  const Tween tween = TweenTo(owner, object, &Object::Rotation, 90, 1);
  Await(tween, &steps);
  Frames(3, 0.25);
  tween.Restart();
  Frames(3, 0.25);
  EXPECT_TRUE(steps.empty());
  Frames(3, 0.25);
  EXPECT_EQ(Take(), Steps{"done"});
}

TEST_F(MotionTest, TweensOfOneFieldLeaveTheOthersAlone) {
  Image& image = object.Add<Image>();
  object.Position = {0, 10, 7};
  TweenTo(owner, object, &Object::Position, &Vector3::x, 100, 1).SetEase(Ease::Linear);
  TweenTo(owner, object, &Object::Position, &Vector3::y, 30, 0.5);
  TweenTo(owner, image, &Image::Style, &PictureStyle::tint, {1, 0, 0}, 1).SetEase(Ease::Linear);
  // Set while the tint is moving. A tween that wrote the whole style back would undo it.
  image.Style.greyness = 1;
  // Half a second: x is halfway to 100, y has arrived at 30, and z was never animated. Steps of
  // 0.25 have no rounding error in binary.
  Frames(2, 0.25);
  EXPECT_EQ(object.Position, (Vector3{50, 30, 7}));
  EXPECT_EQ(image.Style.tint, (Color{1, 0.5, 0.5}));
  EXPECT_EQ(image.Style.greyness, 1);
}

TEST_F(MotionTest, TheLastPartOfASequenceCompletesWhateverItsTimes) {
  // A fixed seed makes a failure repeatable.
  std::mt19937 random(1);
  const auto time = [&] { return std::uniform_real_distribution(0.0, 1.0)(random); };
  int completed = 0;
  for (int i = 0; i < 1000; ++i) {
    // Every second part has a delay. Start, delay and duration are each below 1 s, so all parts
    // end before 3 s and four frames of 1 s suffice.
    const Tween part = TweenValue(owner, 0.f, 1.f, time(), [](float) {}).Delay(i % 2 * time());
    Sequence(owner).Insert(time(), part.OnComplete([&] { ++completed; }));
  }
  Frames(4, 1);
  EXPECT_EQ(completed, 1000);
}

TEST_F(MotionTest, ThePartsOfASequenceCanBeAwaited) {
  const auto play = [&] { return TweenValue(owner, 0.f, 1.f, 1, [](float) {}); };
  const Tween first = play(), second = play();
  Sequence both(owner);
  both.Append(first).Append(second);
  Await(first, &steps);
  Await(second, &steps);
  // The first part ends after 1 s and the second is halfway. Killing the sequence then ends the
  // second as killed, while the first keeps its result.
  Frames(15);
  EXPECT_EQ(Take(), Steps{"done"});
  both.Kill();
  Frames(1);
  EXPECT_EQ(Take(), Steps{"killed"});
}

TEST_F(MotionTest, ASequencePlaysItsPartsInTheirOrder) {
  const auto record = [&](std::string what) { return [this, what] { steps.push_back(what); }; };
  Sequence empty(owner);
  empty.OnComplete(record("empty"));
  Frames(2);
  EXPECT_EQ(Take(), Steps{"empty"});

  // The jump rises until 0.2 s, falls until 0.5 s and rests until 1 s. The inserted growth runs
  // beside it from 0.1 s to 0.2 s and ends together with the rise, where the part added earlier
  // reports first.
  float y = 0;
  const auto setY = [&](float value) { y = value; };
  Sequence jump(owner);
  jump.Append(TweenValue(owner, 0.f, 80.f, 0.2, setY).OnStart(record("up")).OnComplete(record("top")));
  jump.Append(TweenValue(owner, 80.f, 0.f, 0.3, setY).SetEase(Ease::OutBounce).OnComplete(record("down")));
  jump.Append(TweenValue(owner, 0.f, 0.f, 0.5, [](float) {})).AppendCallback(record("rested"));
  jump.Insert(0.1, TweenTo(owner, object, &Object::Scale, {2, 2, 2}, 0.1).OnComplete(record("grown")));
  Await(jump, &steps);
  Frames(2);
  EXPECT_EQ(y, 80);
  Frames(6);
  EXPECT_EQ(y, 0);
  EXPECT_EQ(Take(), (Steps{"up", "top", "grown", "down"}));
  Frames(4);
  EXPECT_EQ(Take(), (Steps{"rested", "done"}));
}

// Writes each call it receives to the log, with its name in front. It can also stop the timeline's
// clock from within its own start.
class RecordingClip : public TimelineClip {
 public:
  RecordingClip(Steps* log, std::string itsName, bool pauses = false)
      : steps(*log), name(std::move(itsName)), freezes(pauses) {}
  void Created() override { Record("created"); }
  void GraphStarted() override { Record("started"); }
  void Entered() override {
    Record("in");
    if (freezes) GetTimeline().SetSpeed(0);
  }
  void Left() override { Record("out"); }
  void GraphStopped() override { Record("stopped"); }
  void Destroyed() override { Record("destroyed"); }

 private:
  void Record(const char* what) { steps.push_back(name + " " + what); }
  Steps& steps;
  std::string name;
  bool freezes;
};

// The clips cover 0 to 2 s and 1 to 2.5 s. A frame of 5 s passes over everything at once and must
// give the same order as steps of 0.05 s, with the time ending at 2.5 and not at 5.
TEST_F(MotionTest, ATimelineCallsItsClipsInOrderWhateverTheFrameRate) {
  for (const double frame : {0.05, 5.0}) {
    Timeline& timeline = object.Add<Timeline>();
    timeline.Add<RecordingClip>(0, 2, &steps, std::string("a"));
    timeline.Add<RecordingClip>(1, 1.5, &steps, std::string("b"));
    timeline.Mark(1.5, [this] { steps.push_back("mark"); });
    timeline.Play();
    EXPECT_EQ(Take(), (Steps{"a created", "b created", "a started", "b started"}));
    while (!timeline.IsDone()) Frames(1, frame);
    EXPECT_EQ(Take(), (Steps{"a in", "b in", "mark", "a out", "b out"})) << frame;
    EXPECT_EQ(timeline.Time(), 2.5);
    timeline.Stop();
    EXPECT_EQ(Take(), (Steps{"a stopped", "b stopped", "a destroyed", "b destroyed"}));
  }
}

// Its tween is owned by the clip itself and counts its calls through a reference, so the counter
// must outlive the clip.
struct MovingClip : TimelineClip {
  explicit MovingClip(int* seen) : calls(*seen) {}
  void Entered() override {
    TweenValue(*this, 0.f, 1.f, 10, [this](float) { ++calls; });
  }
  int& calls;
};

// Stops the timeline from within a frame. The count is cleared right after, so a later call, even
// in the same frame, would show.
Task<> StopInFrame(Timeline& timeline, int& calls) {
  co_await NextFrame();
  timeline.Stop();
  calls = 0;
}

TEST_F(MotionTest, WhatAClipMovesEndsWithIt) {
  int calls = 0;
  Timeline& timeline = object.Add<Timeline>();
  // Clip and tween both last 10 s, far longer than the test, so neither ends by itself.
  timeline.Add<MovingClip>(0, 10, &calls);
  timeline.Play();
  Frames(5);
  EXPECT_GT(calls, 0);
  StopInFrame(timeline, calls);
  Frames(5);
  EXPECT_EQ(calls, 0);
}

TEST_F(MotionTest, ATimelineFreezesAndJumps) {
  Timeline& timeline = object.Add<Timeline>();
  timeline.Add<RecordingClip>(1, 0.5, &steps, std::string("tap"), true);
  timeline.Add<RecordingClip>(3, 1, &steps, std::string("end"));
  timeline.Mark(2, [this] { steps.push_back("mark"); });
  timeline.Play();
  Take();
  // Thirty seconds go by, but the speed is set to 0 as the first clip starts, so the time stays at
  // 1.
  Frames(3, 10);
  EXPECT_EQ(timeline.Time(), 1) << "the clip froze the timeline at its start";
  EXPECT_EQ(Take(), Steps{"tap in"});

  // A jump works even while the speed is 0. The clip that was left is told, and the mark at 2 s
  // isn't called.
  timeline.SetTime(3.2);
  Frames(1);
  EXPECT_EQ(Take(), (Steps{"tap out", "end in"})) << "what lies between is passed over";
  // Back before the first clip, with the clock running again: it starts anew at 1 s and freezes
  // the timeline once more.
  timeline.SetTime(0.9);
  timeline.SetSpeed(1);
  Frames(2);
  EXPECT_EQ(Take(), (Steps{"end out", "tap in"})) << "entered anew";

  // The first clip is still running, so it is left before it is stopped. The second was left
  // earlier and is merely stopped. All are stopped before one is destroyed.
  object.DestroyNow();
  EXPECT_EQ(Take(), (Steps{"tap out", "tap stopped", "end stopped", "tap destroyed", "end destroyed"}));
}

}  // namespace
}  // namespace Engine
