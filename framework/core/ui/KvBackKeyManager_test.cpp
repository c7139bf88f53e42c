/*
 * Checks which action one press of the back key runs, how long a registration lasts, and what
 * happens when none is left. Most tests call the manager's handler directly through Press() and
 * compare the names that recorded actions leave in a shared string; one drives the key through
 * Input and frames instead. The second fixture opens scenes on several layers, where layer and
 * order of opening outrank the order of registration.
 */
#include "framework/core/ui/KvBackKeyManager.h"

#include <gtest/gtest.h>
#include <string>

#include "engine/core/Console.h"
#include "engine/core/Runtime.h"
#include "engine/core/Scenes.h"
#include "engine/ui/Input.h"

namespace KvKit {
namespace {

struct Popup : Owner {};

class BackKeyTest : public testing::Test {
 protected:
  BackKeyTest() {
    System<Console>().quiet = true;
    // The callback ignores the message's severity, so a test that expects 0 expects that nothing
    // at all was written.
    console = System<Console>().Written.Listen([this](const ConsoleMessage&) { ++warnings; });
  }
  // Clearing first limits the result to this press. An empty result means that no recorder ran.
  std::string Press() {
    pressed.clear();
    stack.HandleBackKey();
    return pressed;
  }
  // The closure holds its own copy of the name, as it runs after this call has returned. It
  // appends, so two actions run by one press would both show.
  auto Recorder(std::string name) {
    return [this, name] { pressed += name; };
  }

  // Must stay the first member: the next one already asks for the manager's instance, and the
  // owners and the subscription have to go before the runtime does.
  Runtime runtime;
  KvBackKeyManager& stack = KvBackKeyManager::Instance();
  Subscription console;
  Popup lobby;
  std::string pressed;
  int warnings = 0;
};

TEST_F(BackKeyTest, TheTopDecides) {
  stack.RegisterRecurringBackKeyEvent(lobby, Recorder("lobby"));
  stack.RegisterBackKeyEvent(lobby, Recorder("popup"));
  EXPECT_EQ(Press(), "popup");
  EXPECT_EQ(Press(), "lobby");
  EXPECT_EQ(Press(), "lobby");
  EXPECT_EQ(warnings, 0);
}

TEST_F(BackKeyTest, AnEntryTakesOnlyItselfAway) {
  Popup upper;
  {
    Popup lower;
    stack.RegisterRecurringBackKeyEvent(lower, Recorder("lower"));
    // This entry lies above the one of lower when lower closes, so removal has to go by owner and
    // not from the top.
    stack.RegisterRecurringBackKeyEvent(upper, Recorder("upper"));
  }
  EXPECT_EQ(Press(), "upper");
}

TEST_F(BackKeyTest, AnActionMayCloseItsPopup) {
  auto popup = std::make_unique<Popup>();
  // The action destroys its own owner and then reads its captured name. This works only if the
  // manager keeps the closure alive until the call returns, even though its entry is gone.
  stack.RegisterRecurringBackKeyEvent(*popup, [&, name = std::string("a name that lives on the heap")] {
    popup.reset();
    pressed = name;
  });
  EXPECT_EQ(Press(), "a name that lives on the heap");
}

TEST_F(BackKeyTest, TheDefaultActionFillsIn) {
  EXPECT_EQ(Press(), "");
  EXPECT_EQ(warnings, 2) << "nothing registered, and no default";
  stack.SetDefaultAction(lobby, Recorder("leave"));
  EXPECT_EQ(Press(), "leave");
  EXPECT_EQ(warnings, 3);
  // A null action still takes the press, but hands it to the default action, and no message is
  // written.
  stack.RegisterBackKeyEvent(lobby, nullptr);
  EXPECT_EQ(Press(), "leave");
  EXPECT_EQ(warnings, 3);
  stack.EnableDefaultAction(false);
  EXPECT_EQ(Press(), "");
  {
    Popup closed;
    stack.SetDefaultAction(closed, Recorder("leave"));
  }
  EXPECT_EQ(Press(), "");
}

TEST_F(BackKeyTest, EachPressOfTheKeyCountsOnceUnlessHandlingIsOff) {
  stack.RegisterRecurringBackKeyEvent(lobby, Recorder("back "));
  const auto pressAndHold = [&] {
    System<Input>().KeyDown(Key::Back);
    for (int i = 0; i < 3; ++i) runtime.Frame(0.1);
    System<Input>().KeyUp(Key::Back);
  };
  runtime.Frame(0.1);
  pressAndHold();
  EXPECT_EQ(pressed, "back ");
  // Presses made while handling is off are not saved up: after it is on again, one more press adds
  // one "back ", not two.
  stack.EnableHandleBackKey(false);
  pressAndHold();
  EXPECT_EQ(pressed, "back ");
  stack.EnableHandleBackKey(true);
  pressAndHold();
  EXPECT_EQ(pressed, "back back ");
}

class BackKeyLayersTest : public BackKeyTest {
 protected:
  // Opens a scene and returns a component of it.
  Component& Open(const std::string& name, Layer layer) {
    scenes.Register(name, [](Object& root) { root.Add<Component>(); }, layer);
    scenes.LoadAdditive(name);
    // The load needs a frame to complete. Without it, FindRoot() below would have no root to
    // return, and its result is dereferenced unchecked.
    runtime.Frame(0.1);
    return *scenes.FindRoot(name)->Get<Component>();
  }

  Scenes& scenes = System<Scenes>();
};

TEST_F(BackKeyLayersTest, TheKeyGoesByLayerAndThenByOpening) {
  Component& error = Open("Error", Layer::System);
  Component& offer = Open("Offer", Layer::Popup);
  Component& store = Open("Store", Layer::Panel);
  Component& hud = Open("Hud", Layer::Panel);
  Component& world = Open("World", Layer::Screen);
  // Store registers after Hud here but was opened before it, so Hud still gets the key first.
  for (Component* owner : {&error, &offer, &hud, &store, &world})
    stack.RegisterBackKeyEvent(*owner, Recorder(owner->GetObject().Name));
  // An action without an owner has no scene to rank by; it comes after the Popup layer and before
  // the Panel layer.
  const Subscription withoutScene = stack.RegisterBackKeyEvent(Recorder("Lock"));
  for (const char* expected : {"Error", "Offer", "Lock", "Hud", "Store", "World"}) EXPECT_EQ(Press(), expected);
}

TEST_F(BackKeyLayersTest, ARequestedPopupAndAnOpenDeviceSheetKeepTheKeyFromTheGame) {
  stack.SetDefaultAction(lobby, Recorder("leave"));
  scenes.Register("Offer", [](Object&) {}, Layer::Popup);
  scenes.LoadAdditive("Offer");
  // No frame has run since the request, so the popup isn't open yet, but it already holds the key
  // back even from the default action.
  EXPECT_EQ(Press(), "");

  stack.RegisterRecurringBackKeyEvent(Open("Error", Layer::System), Recorder("error"));
  stack.RegisterBackKeyEvent(Open("Sheet", Layer::Device), Recorder("sheet"));
  EXPECT_EQ(Press(), "sheet");
  // The sheet's one-time action is used up, yet its open scene still blocks the recurring "error"
  // on the layer below until it is unloaded.
  EXPECT_EQ(Press(), "");
  scenes.Unload("Sheet");
  runtime.Frame(0.1);
  EXPECT_EQ(Press(), "error");
}

TEST_F(BackKeyTest, TheManagerSurvivesItsScene) {
  System<Scenes>().Register("Next", [](Object& root) { root.AddChild("Second").Add<KvBackKeyManager>(); });
  System<Scenes>().Load("Next");
  runtime.Frame(0.1);
  runtime.Frame(0.1);
  EXPECT_EQ(&KvBackKeyManager::Instance(), &stack);
  EXPECT_EQ(System<Scenes>().FindAll<KvBackKeyManager>().size(), 1u) << "the second one destroys itself";
  EXPECT_THROW(KvBackKeyManager::Init(), std::logic_error);
}

}  // namespace
}  // namespace KvKit
