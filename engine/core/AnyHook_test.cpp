/*
 * Runs random scenarios, one per seed, against a fresh Runtime. The test calls Play::Act between
 * frames; Act and ActOn make engine calls, which can run the hooks of Actors, which call Act
 * again. A global pointer leads the hooks to the shared state, so it must be set before the
 * Runtime exists, and the state must outlive the Runtime. Flags in each Actor record which hooks
 * have run, and the count of living Actors must be zero at the end.
 */
#include <gtest/gtest.h>
#include <random>

#include "engine/core/Console.h"
#include "engine/core/Lock.h"
#include "engine/core/Scenes.h"
#include "engine/core/Waits.h"
#include "engine/motion/Animator.h"
#include "engine/motion/Tween.h"

// A fuzz test. Any hook may call anything: a popup's last hook can load a scene whose first hook destroys the popup's
// parent. Here all hooks, listeners and tasks make random calls to the core, and each component checks that its own
// hooks still run in order. The sanitizers check the rest.

namespace Engine {
namespace {

const AnimatorController Blinking{.States = {{.Name = "On", .Length = 0.1, .Next = "Off"}, {.Name = "Off"}}};

class Actor;

struct Play {
  explicit Play(unsigned seed) : random(seed) {}

  bool Chance(int percent) { return Draw(100) < percent; }
  // Gives 0 to below - 1, so `below` must be at least 1; Pick therefore needs a list that isn't
  // empty.
  int Draw(int below) { return std::uniform_int_distribution(0, below - 1)(random); }
  template <class T>
  T& Pick(std::vector<T>& from) {
    return from[static_cast<size_t>(Draw(static_cast<int>(from.size())))];
  }
  void Act();  // makes one random call
  void ActOn(Object& object, Actor& actor);

  std::mt19937 random;
  int depth = 0;
  int actors = 0;  // that have not been freed
  bool isOver = false;
  std::vector<Ref<Actor>> cast;
  std::vector<Task<>> tasks;
  std::vector<Tween> tweens;
  Event<> event;
  Lock lock;
};

Play* play;

class Actor : public Component {
 public:
  Actor() { ++play->actors; }
  ~Actor() override { --play->actors; }

  // The flags change before Act runs, here and in the other hooks, since Act may destroy this very
  // actor and run its next hooks at once.
  void Created() override { Expect(!wasCreated && !hasEnded), wasCreated = true, play->Act(); }
  void Enabled() override {
    Expect(wasCreated && !isOn && !hasEnded);
    isOn = true;
    // Live joins the group that is cancelled before Disabled, so its check that the actor is on
    // also tests the cancelling.
    whileEnabled.Add(Live());
    play->event.Listen(whileEnabled, [this] { Expect(isOn), play->Act(); });
    play->Act();
  }
  void Started() override { Expect(isOn && !wasStarted), wasStarted = true, play->Act(); }
  void Update() override { Expect(isOn && wasStarted), play->Act(); }
  void LateUpdate() override { Expect(isOn && wasStarted), play->Act(); }
  void Disabled() override { Expect(isOn), isOn = false, play->Act(); }
  void Destroyed() override { Expect(wasCreated && !isOn && !hasEnded), hasEnded = true, play->Act(); }
  void ParentChanged() override { play->Act(); }

  Task<> Work() {
    // Its destructor runs whether the task finishes or is stopped. Writing to the actor's log
    // there lets the sanitizers notice a task that outlives its actor.
    struct Leaving {
      std::vector<int>& log;
      ~Leaving() { log.push_back(0), play->Act(); }
    } leaving{log};
    if (play->Chance(30)) co_await Work();
    if (play->Chance(30) && !play->tasks.empty()) co_await play->Pick(play->tasks);
    // Held until the task ends, also through the wait; being declared later, it is released before
    // `leaving` makes its random call.
    const Subscription turn = co_await play->lock;
    co_await Seconds(0.1);
    play->Act();
  }

 private:
  static void Expect(bool holds) { EXPECT_TRUE(holds); }
  Task<> Live() {
    for (;;) {
      co_await NextFrame();
      Expect(isOn);
      play->Act();
    }
  }

  bool wasCreated = false, isOn = false, wasStarted = false, hasEnded = false;
  std::vector<int> log;
};

void Play::Act() {
  // Four in five calls do nothing, and nesting stops at six, which keeps hooks that set off other
  // hooks from recursing without end.
  if (isOver || depth == 6 || !Chance(20)) return;
  ++depth;
  auto& scenes = System<Scenes>();
  // Refs to destroyed actors are empty; dropping them first means that the picks below find a
  // living one.
  std::erase_if(cast, [](auto& actor) { return !actor; });
  if (cast.empty() || (cast.size() < 100 && Chance(20))) {
    Object& parent = cast.empty() || Chance(30) ? scenes.ActiveRoot() : Pick(cast)->GetObject();
    Object& object = parent.AddChild("object");
    cast.emplace_back(object.Add<Actor>());
    object.Add<Animator>(Blinking);
  } else if (Chance(10)) {
    Chance(50) ? scenes.Load("Scene") : scenes.LoadAdditive("Scene");
  } else {
    Actor& actor = *Pick(cast);
    ActOn(actor.GetObject(), actor);
  }
  --depth;
}

void Play::ActOn(Object& object, Actor& actor) {
  // An object must not move under itself or its own descendant, which would close the tree into a
  // ring.
  const auto isWithin = [&](const Object* inner) {
    for (; inner; inner = inner->Parent())
      if (inner == &object) return true;
    return false;
  };
  switch (Draw(14)) {
    case 0:
      return object.Destroy();
    case 1:
      return object.DestroyNow();
    case 2:
      return actor.DestroyComponent();
    case 3:
      return object.SetActive(Chance(60));
    case 4:
      return actor.SetEnabled(Chance(60));
    case 5:
      if (Object& parent = Pick(cast)->GetObject(); object.Parent() && !isWithin(&parent)) object.SetParent(parent);
      return;
    case 6:
      if (object.Parent()) System<Scenes>().Keep(object);
      return;
    case 7:
      System<Scenes>().UnloadSceneOf(object);
      return;
    case 8:
      return event();
    case 9:
      tasks.push_back(actor.Work());
      return;
    case 10:
      if (!tasks.empty()) Pick(tasks).Stop();
      return;
    case 11:
      tweens.push_back(TweenTo(actor, object, &Object::Rotation, 90, 0.1).OnComplete([] { play->Act(); }));
      return;
    case 12:
      return KillTweens(object);
    case 13:
      if (auto* animator = object.Get<Animator>()) animator->Reaching("On").Then([](auto&) { play->Act(); });
      return;
  }
}

TEST(AnyHook, MayDoAnything) {
  for (unsigned seed = 0; seed < 100 && !testing::Test::HasFailure(); ++seed) {
    Play here(seed);
    play = &here;
    {
      Runtime runtime;
      const Subscription faults = System<Console>().Written.Listen([](const ConsoleMessage& message) {
        EXPECT_TRUE(message.text.contains("awaited was cancelled")) << message.text;
      });
      System<Scenes>().Register("Scene", [](Object& root) { play->cast.emplace_back(root.Add<Actor>()); });
      for (int frame = 0; frame < 50; ++frame) {
        for (int i = 0; i < 10; ++i) here.Act();
        runtime.Frame(0.05);
        if (here.tasks.size() > 50) here.tasks.clear(), here.tweens.clear();
      }
      // From here on Act returns at once: the hooks that run while the Runtime is torn down still
      // check their order but start nothing new.
      here.isOver = true;
    }
    EXPECT_EQ(here.actors, 0) << "seed " << seed;
  }
}

}  // namespace
}  // namespace Engine
