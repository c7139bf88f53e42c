#include "game/core/screens/BusyFlag.h"

#include <gtest/gtest.h>

#include "framework/core/ui/KvBackKeyManager.h"
#include "testing/Stage.h"

namespace Gavelon {
namespace {

struct Shop : Component {
  void Created() override {
    busy = GetObject().Add<BusyFlag>();
    busy->Changed.Listen(*this, [this](bool isBusy) { changes.push_back(isBusy); });
    KvBackKeyManager::Instance().RegisterRecurringBackKeyEvent(*this, [this] { ++backPresses; });
  }
  Task<> Buy(Task<> purchase) {
    const Subscription buying = busy->Hold();
    co_await purchase;
  }

  Ref<BusyFlag> busy;
  std::vector<bool> changes;
  int backPresses = 0;
};

TEST(BusyFlag, ClearsAndUnlocksTheBackKeyHoweverTheTaskEnds) {
  using Ending = void (*)(Completion<>& purchase, const Task<>& buying);
  const Ending endings[] = {
      [](Completion<>& purchase, const Task<>&) { purchase.Complete(); },
      [](Completion<>& purchase, const Task<>&) { purchase.Fail(std::make_exception_ptr(std::runtime_error("503"))); },
      [](Completion<>& purchase, const Task<>&) { purchase = {}; },
      [](Completion<>&, const Task<>& buying) { buying.Stop(); },
  };
  Testing::Stage stage;
  stage.ExpectLog("503");
  for (const Ending end : endings) {
    Shop& shop = System<Scenes>().CreateObject("Shop").Add<Shop>();
    Completion<> purchase;
    const Task<> buying = shop.Buy(purchase.Task());
    shop.busy->Hold().Cancel();
    stage.PressBack();
    EXPECT_TRUE(shop.busy->IsSet()) << "the first hold still counts";
    EXPECT_EQ(shop.backPresses, 0);

    end(purchase, buying);
    stage.Pass(0.1);
    stage.PressBack();
    EXPECT_EQ(shop.backPresses, 1);
    EXPECT_EQ(shop.changes, (std::vector{true, false}));
  }
}

TEST(BusyFlag, LocksAllOfItsSceneAndNothingAboveIt) {
  Testing::Stage stage;
  Scenes& scenes = System<Scenes>();
  const auto open = [&](const char* name, Layer layer) -> Shop& {
    scenes.Register(name, [](Object& root) { root.Add<Shop>(); }, layer);
    return *stage.Await(scenes.LoadAdditive(name))->Get<Shop>();
  };
  Shop& error = open("Error", Layer::System);
  Shop& store = open("Store", Layer::Panel);
  const Subscription buying = store.busy->Hold();
  Shop& tab = store.GetObject().AddChild("Tab").Add<Shop>();  // registers its action after the lock
  stage.PressBack();
  EXPECT_EQ(error.backPresses, 1);

  stage.Await(scenes.Unload("Error"));
  stage.PressBack();
  EXPECT_EQ(store.backPresses + tab.backPresses, 0);
}

TEST(BusyFlag, LetsThePlayerLeaveWhenAnOperationTakesLong) {
  Testing::Stage stage;
  Shop& shop = System<Scenes>().CreateObject("Shop").Add<Shop>();
  const Subscription held = shop.busy->Hold();
  for (const bool canLeave : {false, true}) {
    stage.Pass(9);
    stage.PressBack();
    EXPECT_EQ(shop.backPresses, canLeave);
    EXPECT_EQ(shop.busy->IsLocked(), !canLeave);
  }
  EXPECT_TRUE(shop.busy->IsSet());
}

TEST(BusyFlag, AHoldMayOutliveItsScreen) {
  Testing::Stage stage;
  Shop& below = System<Scenes>().CreateObject("Below").Add<Shop>();
  Shop& shop = System<Scenes>().CreateObject("Shop").Add<Shop>();
  const Subscription held = shop.busy->Hold();
  shop.GetObject().Destroy();
  stage.Pass(0.1);
  stage.PressBack();
  EXPECT_EQ(below.backPresses, 1);
}

}  // namespace
}  // namespace Gavelon
