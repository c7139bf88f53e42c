/*
 * Plays scenes through whole frames and checks which hooks run, in what order, and what is left
 * once a scene closes. A typical test registers build functions, requests loads or unloads, and
 * calls Frame, because the requests take effect at the end of a frame. Recorder writes its hooks
 * into a log, Hooked runs a test's own functions from inside them, and Caller, BusyScreen and
 * Guarded hold unfinished work that has to end with them. Static counters can still be read after
 * their component is gone.
 */
#include "engine/core/Scenes.h"

#include <gtest/gtest.h>

#include "engine/assets/Assets.h"
#include "engine/core/Console.h"
#include "engine/core/Waits.h"
#include "engine/motion/Tween.h"
#include "engine/net/InProcessHttp.h"
#include "engine/ui/Image.h"

namespace Engine {
namespace {

using Steps = std::vector<std::string>;

// Appends a line to the log from each of its hooks. The log belongs to the test, so the entry of
// Destroyed outlives the component.
class Recorder : public Component {
 public:
  Recorder(Steps& log, std::string itsName) : steps(log), name(std::move(itsName)) {}
  void Created() override { steps.push_back(name + " created"); }
  void Enabled() override { steps.push_back(name + " enabled"); }
  void Started() override { steps.push_back(name + " started"); }
  void Update() override { steps.push_back(name + " update"); }
  void LateUpdate() override { steps.push_back(name + " late"); }
  void Disabled() override { steps.push_back(name + " disabled"); }
  void Destroyed() override { steps.push_back(name + " destroyed"); }

  Steps& steps;
  std::string name;
};

class ScenesTest : public testing::Test {
 protected:
  ScenesTest() { System<Console>().quiet = true; }
  Steps Take() { return std::exchange(steps, {}); }
  Object& Add(Object& parent, const std::string& name) {
    Object& object = parent.AddChild(name);
    object.Add<Recorder>(steps, name);
    return object;
  }

  Steps steps;
  // Must be declared after `steps` and before `scenes`: the destructor of the Runtime still runs
  // hooks that write to the log, and System<Scenes>() needs a running game.
  Runtime runtime;
  Scenes& scenes = System<Scenes>();
};

TEST_F(ScenesTest, HooksRunInTheirOrderOverAWholeLife) {
  scenes.Register("Lobby", [this](Object& root) { Add(Add(root, "a"), "b"); });
  auto loading = scenes.Load("Lobby");
  EXPECT_TRUE(Take().empty()) << "a load takes effect after the call";
  runtime.Frame(0.1);
  // The scene opens at the end of this frame, after the Update phase, so there is no update yet.
  // Created runs over the whole tree before the first Enabled.
  EXPECT_EQ(Take(), (Steps{"a created", "b created", "a enabled", "b enabled", "a started", "b started"}));
  EXPECT_TRUE(loading.HasSucceeded());

  runtime.Frame(0.1);
  EXPECT_EQ(Take(), (Steps{"a update", "b update", "a late", "b late"}));

  Object& b = *scenes.FindFirst<Recorder>()->GetObject().FindChild("b");
  b.SetActive(false);
  b.SetActive(true);
  EXPECT_EQ(Take(), (Steps{"b disabled", "b enabled"}));

  scenes.Unload("Lobby");
  runtime.Frame(0.1);
  EXPECT_EQ(Take(), (Steps{"a update", "b update", "a late", "b late", "a disabled", "b disabled", "a destroyed",
                           "b destroyed"}));
}

TEST_F(ScenesTest, WhatIsInactiveIsCreatedWhenItIsFirstActivated) {
  Object& parent = scenes.CreateObject("parent");
  parent.SetActive(false);
  Add(parent, "child");
  EXPECT_TRUE(Take().empty());
  parent.SetActive(true);
  EXPECT_EQ(Take(), (Steps{"child created", "child enabled"}));
}

TEST_F(ScenesTest, ATemplateIsCompleteBeforeItsHooksRunAndReadyWhenTheCallReturns) {
  // The name changes after Add has returned. The log says "wired" because no hook runs until the
  // template is fully built.
  const Template card{"Card", [this](Object& root) { root.Add<Recorder>(steps, "card").name = "wired"; }};
  Instantiate(card);
  EXPECT_EQ(Take(), (Steps{"wired created", "wired enabled"}));
  runtime.Frame(0.1);
  EXPECT_EQ(Take(), (Steps{"wired started", "wired update", "wired late"}));
}

TEST_F(ScenesTest, AWholeLoadReplacesAllButKeptObjects) {
  scenes.Register("One", [this](Object& root) { Add(root, "one"); });
  scenes.Register("Two", [this](Object& root) { Add(root, "two"); });
  scenes.Register("Popup", [this](Object& root) { Add(root, "popup"); });
  // "host" lies in the unnamed scene that the first Load closes; just its child is moved to the
  // kept objects.
  Ref<Object> kept = Add(scenes.CreateObject("host"), "kept");
  scenes.Keep(*kept);
  scenes.Load("One");
  runtime.Frame(0.1);
  scenes.LoadAdditive("Popup");
  runtime.Frame(0.1);
  EXPECT_TRUE(scenes.IsLoaded("Popup"));
  EXPECT_EQ(scenes.ActiveName(), "One");

  // FindAll goes from bottom to top: index 0 is "kept", 1 is "one" and 2 is "popup".
  Ref<Recorder> old = scenes.FindAll<Recorder>()[1];
  Take();
  scenes.Load("Two");
  EXPECT_TRUE(scenes.IsLoadedOrLoading("Two"));
  EXPECT_FALSE(scenes.IsLoaded("Two"));
  runtime.Frame(0.1);
  EXPECT_FALSE(old);
  EXPECT_TRUE(kept);
  EXPECT_FALSE(scenes.IsLoaded("Popup"));
  EXPECT_FALSE(scenes.IsLoaded("One"));
  EXPECT_EQ(steps.back(), "two started");
  EXPECT_TRUE(scenes.Load("Nowhere").Failure());
}

// Has a task that waits inside another task, and one that is added to whileEnabled and therefore
// stops when the component is disabled.
class Caller : public Component {
 public:
  Task<> Outer() { co_await Inner(); }
  Task<> Inner() {
    co_await response.Task();
    ++lateCalls;
  }
  Task<> Count() {
    for (;;) {
      co_await NextFrame();
      ++counted;
    }
  }
  void Enabled() override { whileEnabled.Add(Count()); }

  Completion<> response;
  int counted = 0;
  static inline int lateCalls = 0;
};

TEST_F(ScenesTest, ClosingASceneEndsAllThatItsComponentsWaitFor) {
  scenes.Register("Shop", [](Object& root) { root.Add<Caller>(); });
  scenes.Load("Shop");
  runtime.Frame(0.1);
  Caller& caller = *scenes.FindFirst<Caller>();
  // A copy held outside the component, so that the response can still arrive after the scene has
  // closed.
  Completion<> response = caller.response;
  Task<> outer = caller.Outer();
  Event<> event;
  event.Listen(caller, [] { ++Caller::lateCalls; });

  runtime.Frame(0.1);
  // The counter started as the scene opened, at the end of the first frame, so one NextFrame has
  // passed by now.
  EXPECT_EQ(caller.counted, 1);
  caller.SetEnabled(false);
  runtime.Frame(0.1);
  EXPECT_EQ(caller.counted, 1);

  scenes.Unload("Shop");
  runtime.Frame(0.1);
  response.Complete();
  event();
  runtime.Frame(0.1);
  EXPECT_EQ(Caller::lateCalls, 0);
  EXPECT_TRUE(outer.Failure());
  EXPECT_TRUE(System<Loop>().RunningTasks().empty());
}

// A screen with every kind of unfinished work.
struct BusyScreen : Component {
  // Starts a request, nested waits, a timer, a tween and an image, which all take two seconds in
  // the test below. `late` counts what runs to its end, the image aside, and `steps` the moves of
  // the tween.
  void Started() override {
    SendRequest();
    Outer();
    timer = RunTimer();
    TweenValue(*this, 0.0f, 1.0f, 2, [this](float) { ++steps; }).OnComplete([] { ++late; });
    GetObject().Add<Image>().Load("Avatars/slow");
  }
  Task<> SendRequest() {
    co_await System<IHttp>().Send({.Url = "http://shop/offers"});
    ++late;
  }
  Task<> RunTimer() {
    co_await Seconds(2);
    ++late;
  }
  Task<> Inner() {
    co_await RealSeconds(2);
    ++late;
  }
  Task<> Outer() {
    co_await Inner();
    ++late;
  }

  Task<> timer;
  int steps = 0;
  static inline int late = 0;
};

Task<bool> IsCancelled(Task<> awaited) {
  try {
    co_await awaited;
  } catch (const TaskCancelled&) {
    co_return true;
  }
  co_return false;
}

TEST_F(ScenesTest, NothingOfAClosedSceneIsCalledLate) {
  auto& http =
      runtime.Provide<IHttp, InProcessHttp>([](const HttpRequest&) { return DelayedResponse({.Status = 200}, 2); });
  System<Assets>().LoadTime = 2;
  scenes.Register("Shop", [](Object& root) { root.Add<BusyScreen>(); });
  scenes.Load("Shop");
  // One second in ten frames. The scene opens at the end of the first, so its work is about
  // halfway through its two seconds. The 30 frames after the unload go well past that end, and
  // anything still alive would raise `late`.
  for (int i = 0; i < 10; ++i) runtime.Frame(0.1);
  const BusyScreen& screen = *scenes.FindFirst<BusyScreen>();
  EXPECT_EQ(http.Requests.size(), 1u);
  EXPECT_GT(screen.steps, 5);
  const Task<bool> waiting = IsCancelled(screen.timer);

  scenes.Unload("Shop");
  for (int i = 0; i < 30; ++i) runtime.Frame(0.1);
  EXPECT_EQ(BusyScreen::late, 0);
  ASSERT_TRUE(waiting.HasSucceeded());
  EXPECT_TRUE(waiting.Result());
  EXPECT_TRUE(System<Loop>().RunningTasks().empty());
}

TEST_F(ScenesTest, DestructionWaitsForTheEndOfTheFrame) {
  Ref<Object> object = Add(scenes.CreateObject("host"), "lot");
  object->Destroy();
  // Destroy leaves the object alive until the end of the frame, while DestroyNow further down
  // clears the Ref at once.
  EXPECT_TRUE(object);
  runtime.Frame(0.1);
  EXPECT_FALSE(object);

  Ref<Object> other = Add(scenes.CreateObject("host"), "other");
  other->DestroyNow();
  EXPECT_FALSE(other);
  EXPECT_EQ(Take().back(), "other destroyed");
}

// Calls the test's functions from its hooks.
struct Hooked : Component {
  using Act = std::function<void(Hooked&)>;
  explicit Hooked(Act whenDisabled = {}, Act whenDestroyed = {})
      : disabled(std::move(whenDisabled)), destroyed(std::move(whenDestroyed)) {}
  void Update() override { ++updates; }
  void Disabled() override {
    if (disabled) disabled(*this);
  }
  void Destroyed() override {
    ++ends;
    if (destroyed) destroyed(*this);
  }

  Act disabled, destroyed;
  static inline int updates = 0, ends = 0;
};

// Crosses three awkward hooks with three ways of ending, nine cases in all. The hooks destroy the
// object again, switch it back on, or add components while it is being taken apart.
TEST_F(ScenesTest, AnObjectIsDestroyedOnceWhateverItsHooksDo) {
  const Hooked::Act endAgain = [](Hooked& self) { self.GetObject().DestroyNow(); };
  const Hooked::Act wakeUp = [](Hooked& self) { self.GetObject().SetActive(true), self.SetEnabled(true); };
  const Hooked::Act addMore = [](Hooked& self) {
    for (int i = 0; i < 10; ++i) self.GetObject().Add<Component>();
  };
  const std::initializer_list<std::function<void(Hooked&)>> endings = {
      [](Hooked& hooked) { hooked.GetObject().Destroy(); },
      [](Hooked& hooked) { hooked.GetObject().DestroyNow(); },
      [](Hooked& hooked) { hooked.DestroyComponent(); },
  };
  for (const Hooked::Act& act : {endAgain, wakeUp, addMore})
    for (const auto& end : endings) {
      Object& object = scenes.CreateObject("object");
      Hooked& hooked = object.Add<Hooked>(act, act);
      runtime.Frame(0.1);
      Hooked::ends = 0;
      end(hooked);
      runtime.Frame(0.1);
      Hooked::updates = 0;
      runtime.Frame(0.1);
      EXPECT_EQ(Hooked::ends, 1);
      EXPECT_EQ(Hooked::updates, 0);
    }
}

TEST_F(ScenesTest, AnObjectMovedOutOfADestroyedTreeSurvives) {
  Object& screen = scenes.CreateObject("screen");
  Object& row = screen.AddChild("row");
  row.Add<Hooked>();
  // Runs when the destruction of "screen" has already begun, and takes its child out in time.
  // Hence one end, that of the screen, and later one update, that of the row.
  screen.Add<Hooked>(nullptr, [&](Hooked&) { scenes.Keep(row); });
  runtime.Frame(0.1);
  Hooked::ends = 0;
  screen.Destroy();
  runtime.Frame(0.1);
  EXPECT_EQ(Hooked::ends, 1);
  Hooked::updates = 0;
  runtime.Frame(0.1);
  EXPECT_EQ(Hooked::updates, 1);
}

struct Guarded : Component {
  Task<> Work() {
    // Its destructor logs an entry when the coroutine is torn down, which shows that locals are
    // released although the code after the wait doesn't run.
    struct Leaving {
      std::vector<int>& log;
      ~Leaving() { log.push_back(0); }
    } leaving{log};
    co_await NextFrame();
    ADD_FAILURE() << "It has ended";
  }
  std::vector<int> log;
};

TEST_F(ScenesTest, WhatAnEndedComponentStartsEndsAtItsFirstWait) {
  Object& object = scenes.CreateObject("object");
  Guarded& guarded = object.Add<Guarded>();
  Task<> late;
  object.Add<Hooked>(nullptr, [&](Hooked&) { late = guarded.Work(); });
  object.DestroyNow();
  EXPECT_TRUE(late.IsFinished());
  EXPECT_EQ(guarded.log.size(), 1u);
}

TEST_F(ScenesTest, ThereIsAlwaysAnActiveScene) {
  const Hooked::Act create = [this](Hooked&) { scenes.CreateObject("late").Add<Component>(); };
  scenes.Register("Lobby", [&](Object& root) {
    create(root.Add<Hooked>(create, create));
    EXPECT_FALSE(scenes.IsLoaded("Lobby"));
  });
  scenes.Register("Broken", [](Object&) { throw std::runtime_error("no such city"); });
  for (const char* name : {"Lobby", "Broken", "Lobby", "Lobby"}) {
    const auto loading = scenes.Load(name);
    runtime.Frame(0.1);
    // A failed build leaves an unnamed, empty active scene, since Open removes the half-built root
    // and Remove puts a new one in its place.
    EXPECT_EQ(scenes.ActiveName(), loading.Failure() ? "" : name);
  }
  EXPECT_EQ(scenes.ActiveRoot().Children().size(), 3u) << "its own, and those of the hooks of the Lobby before it";
  scenes.Unload("Lobby");
  runtime.Frame(0.1);
  EXPECT_EQ(scenes.ActiveName(), "");
  scenes.Keep(scenes.CreateObject("kept"));
  scenes.ActiveRoot().Add<Hooked>(create, create);  // the end of the game is no exception
}

TEST_F(ScenesTest, ChangesFindTheirSceneWhateverHappensMeanwhile) {
  int popups = 0;
  scenes.Register("Popup", [&](Object& root) { ++popups, Add(root, "button"); });
  scenes.Register("Lobby", [&](Object&) {
    // The popup requested outside carries generation 0, and the Load has raised the count to 1
    // before this build runs. That request is therefore cancelled, and the build function makes
    // one of its own, which opens a frame later.
    if (!scenes.IsLoadedOrLoading("Popup")) scenes.LoadAdditive("Popup");
  });
  scenes.Load("Lobby");
  scenes.LoadAdditive("Popup");
  runtime.Frame(0.1);
  runtime.Frame(0.1);
  EXPECT_EQ(popups, 1) << "a cancelled load doesn't count as loading";

  Object& button = scenes.FindFirst<Recorder>()->GetObject();
  button.Destroy();
  // The root is looked up during this call, so the popup still closes although its button is
  // destroyed earlier in the same frame.
  scenes.UnloadSceneOf(button);
  runtime.Frame(0.1);
  EXPECT_FALSE(scenes.IsLoaded("Popup"));
  EXPECT_TRUE(scenes.IsLoaded("Lobby"));
}

TEST_F(ScenesTest, EachLoadPreparesItsOwnSceneAndReturnsItsRoot) {
  std::string parameter;
  scenes.Register("Prize", [&](Object& root) { Add(root, parameter); });
  const Subscription loaded = scenes.Loaded.Listen([&](const std::string& name) { steps.push_back(name + " loaded"); });
  // Both loads share one variable. This works because each function runs right before its own
  // build, so "coins" has been used by the time "gems" is written.
  const auto first = scenes.LoadAdditive("Prize", [&] { parameter = "coins"; });
  const auto second = scenes.LoadAdditive("Prize", [&] { parameter = "gems"; });
  runtime.Frame(0.1);
  EXPECT_TRUE(first.Result()->FindChild("coins"));
  EXPECT_TRUE(second.Result()->FindChild("gems"));
  EXPECT_EQ(Take(), (Steps{"coins created", "coins enabled", "coins started", "Prize loaded", "gems created",
                           "gems enabled", "gems started", "Prize loaded"}));
}

TEST_F(ScenesTest, WhatAClosingScreenRequestsDoesNotOpenOverTheNext) {
  // Takes any arguments, so that it serves both as a hook and as a plain call. The inner function
  // fails the test if a cancelled load gets as far as its build.
  const auto requestHud = [this](auto&&...) { return scenes.LoadAdditive("Hud", [] { ADD_FAILURE(); }); };
  scenes.Register("Match", [&](Object& root) { root.Add<Hooked>(nullptr, requestHud); });
  scenes.Register("Router", [this](Object&) { scenes.LoadAdditive("Notice"); });
  for (const char* name : {"Hud", "Notice"}) scenes.Register(name, [](Object&) {}, Layer::Panel);
  scenes.Load("Match");
  runtime.Frame(0.1);

  scenes.Load("Router");
  // Comes after the call to Load, but Router hasn't opened yet. This request carries generation 1,
  // Router raises the count to 2, and Hud is cancelled. Notice, requested by Router's build,
  // carries 2 and opens in the next frame.
  const auto late = requestHud();
  runtime.Frame(0.1);
  EXPECT_FALSE(late.Result());
  EXPECT_FALSE(scenes.IsLoadedOrLoading("Hud"));
  runtime.Frame(0.1);
  EXPECT_FALSE(scenes.IsLoaded("Hud"));
  EXPECT_TRUE(scenes.IsLoaded("Notice"));
}

TEST_F(ScenesTest, PersistentScenesSurviveALoadWhetherOpenOrRequested) {
  scenes.Register("Lobby", [](Object&) {});
  scenes.Register("Wait", [](Object&) {}, Layer::System, Scenes::Lifetime::Persistent);
  scenes.Register("Sheet", [](Object&) {}, Layer::Device);
  scenes.Load("Lobby");
  const auto wait = scenes.LoadAdditive("Wait"), sheet = scenes.LoadAdditive("Sheet");
  // All four requests run in one frame. The first Lobby raises the generation while Wait and Sheet
  // are still queued, and the second closes what isn't persistent when they are already open.
  // Sheet is persistent through its layer alone.
  scenes.Load("Lobby");
  runtime.Frame(0.1);
  EXPECT_TRUE(wait.Result());
  EXPECT_TRUE(sheet.Result());
}

TEST_F(ScenesTest, SiblingsAreDrawnInTheirOrder) {
  Object& row = scenes.CreateObject("row");
  for (const char* name : {"a", "b", "c"}) row.AddChild(name);
  auto order = [&] {
    std::string names;
    for (auto& child : row.Children()) names += child->Name;
    return names;
  };
  // An index of -1 means the last place: "abc" becomes "bca", and 0 then brings "a" back to the
  // front.
  row.FindChild("a")->SetSiblingIndex(-1);
  EXPECT_EQ(order(), "bca");
  row.FindChild("a")->SetSiblingIndex(0);
  EXPECT_EQ(order(), "abc");
  scenes.CreateObject("other").AddChild("d").SetParent(row);
  row.FindChild("d")->SetSiblingIndex(1);
  EXPECT_EQ(order(), "adbc");
}

}  // namespace
}  // namespace Engine
