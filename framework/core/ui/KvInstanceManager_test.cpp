/*
 * Launches the app with configuration files in a temporary folder and follows what happens to
 * pooled and unpooled objects. Card counts its constructions, which tells a reused instance from a
 * new one. Tests that need another configuration rewrite the files and call Reset(), since they
 * are read only during initialization.
 */
#include "framework/core/ui/KvInstanceManager.h"

#include <gtest/gtest.h>

#include "engine/assets/Assets.h"
#include "engine/data/Files.h"
#include "framework/core/app/KvApp.h"
#include "testing/Stage.h"

namespace KvKit {
namespace {

struct Card : Component {
  // Shared by all tests in the process, so the fixture sets it back to 0 before the launch.
  static inline int Made = 0;
  Card() { ++Made; }
};

// The position differs from the default, so a test can see that a reused instance gets the
// template's own values again.
const Template CardTemplate{"Card", [](Object& root) {
                              root.Position = {1, 2, 0};
                              root.Add<Card>();
                            }};
// The fixture registers this template but doesn't list it, so its instances are not pooled unless
// a test configures that.
const Template PlainTemplate{"Plain", [](Object&) {}};

class KvInstanceManagerTest : public testing::Test {
 protected:
  KvInstanceManagerTest() {
    Card::Made = 0;
    runtime.Provide<Assets>(stage.DataFolder());
    instances.Register(CardTemplate);
    instances.Register(PlainTemplate);
    Configure("Cards", R"([{"template": "Card", "max": 3, "init": 1}])");
    System<Scenes>().Register("Start", [](Object&) {});
    // The launch initializes the instance manager, so the assets, the templates and the file must
    // be in place by now.
    KvApp::LaunchApp();
    runtime.Frame(0.1);
  }

  // Wraps the entries in the object that a configuration file needs. Using a name again replaces
  // that file.
  void Configure(const std::string& name, const std::string& entries) {
    EXPECT_TRUE(WriteFile(folder / (name + ".json"), R"({"entries": )" + entries + "}"));
  }

  Testing::Stage stage;
  Runtime& runtime = stage.Runtime();
  KvInstanceManager& instances = System<KvInstanceManager>();
  const std::filesystem::path folder = stage.DataFolder() / "KvInstanceManager";
};

TEST_F(KvInstanceManagerTest, PooledInstancesAreUsedAgain) {
  EXPECT_EQ(Card::Made, 1);
  const Ref<Card> first = instances.InstantiateAs<Card>(CardTemplate);
  const Ref<Card> second = instances.InstantiateAs<Card>(CardTemplate);
  // The first call took the instance prewarmed at launch, and the second found the pool empty and
  // made one: 1 + 1 = 2.
  EXPECT_EQ(Card::Made, 2);
  EXPECT_TRUE(first->IsActive());

  first->GetObject().Position = {50, 50, 0};
  first->GetObject().Scale = {9, 9, 9};
  first->GetObject().Motion.Opacity = 0;                  // as it has left
  for (int i = 0; i < 2; ++i) instances.Destroy(*first);  // once more does no harm
  instances.Destroy(*second);
  runtime.Frame(0.1);
  ASSERT_TRUE(first);
  EXPECT_FALSE(first->IsActive());

  Object& list = System<Scenes>().CreateObject("List");
  EXPECT_EQ(instances.InstantiateAs<Card>(CardTemplate, &list), first.Get()) << "the one that was stored longest";
  EXPECT_EQ(first->GetObject().Parent(), &list);
  EXPECT_EQ(first->GetObject().Position.x, 1);
  EXPECT_EQ(first->GetObject().Scale.x, 1);
  EXPECT_EQ(first->GetObject().Motion.Opacity, 1);
  // Takes the second stored card, and the given position replaces the template's y of 2. The count
  // below therefore stays at 2.
  EXPECT_EQ(instances.Instantiate(CardTemplate, {7, 8, 0}, 90).Position.y, 8);
  EXPECT_EQ(Card::Made, 2);
}

TEST_F(KvInstanceManagerTest, AnInstanceThatItsSceneTookAwayIsMadeAnew) {
  System<Scenes>().Register("Next", [](Object&) {});
  // This takes the pool's only instance and puts it into the active scene, which the load below
  // destroys. The pool must notice that and make a second card.
  const Ref<Card> used = instances.InstantiateAs<Card>(CardTemplate);
  System<Scenes>().Load("Next");
  runtime.Frame(0.1);
  EXPECT_FALSE(used);
  EXPECT_TRUE(instances.InstantiateAs<Card>(CardTemplate)->IsActive());
  EXPECT_EQ(Card::Made, 2);
}

TEST_F(KvInstanceManagerTest, PoolsArePrewarmedAndCleared) {
  instances.PrewarmPool(CardTemplate);
  // Filled up to max: one from the launch and two new ones.
  EXPECT_EQ(Card::Made, 3);
  instances.PrewarmPool(CardTemplate, 5);
  // The number is a total, not an addition: two more cards make five. It may exceed the configured
  // max of 3.
  EXPECT_EQ(Card::Made, 5);
  instances.ClearPool(CardTemplate);
  runtime.Frame(0.1);
  EXPECT_TRUE(System<Scenes>().FindAll<Card>().empty());

  stage.ExpectLog("Can not prewarm a pool that is not defined on the config");
  instances.PrewarmPool(PlainTemplate);
  stage.ExpectLog("Can not clear a pool that is not defined on the config");
  instances.ClearPool(PlainTemplate);
  stage.ExpectLog("Can not get a component from the specified type");
  // An instance is created all the same; it just has no Card to return.
  EXPECT_EQ(instances.InstantiateAs<Card>(PlainTemplate), nullptr);
}

TEST_F(KvInstanceManagerTest, KeptObjectsLiveUntilDestroyAll) {
  System<Scenes>().Register("Next", [](Object&) {});
  const Ref<Object> kept = instances.Instantiate(PlainTemplate);
  const Ref<Object> other = instances.Instantiate(PlainTemplate);
  // Keeping an object twice must not make DestroyAll() handle it twice.
  for (int i = 0; i < 2; ++i) instances.DontDestroyOnLoad(*kept);
  System<Scenes>().Load("Next");
  runtime.Frame(0.1);
  EXPECT_TRUE(kept);
  EXPECT_FALSE(other);
  instances.DestroyAll();
  runtime.Frame(0.1);
  EXPECT_FALSE(kept);
}

TEST_F(KvInstanceManagerTest, ATemplateListedAgainEndsTheReadingOfItsList) {
  // Static, because the manager holds a pointer to it and is torn down only after the test's body
  // has ended.
  static const Template third{"Third", [](Object& root) { root.Add<Card>(); }};
  instances.Register(third);
  Card::Made = 0;
  Configure("Cards", R"([{"template": "Card", "init": 1}, {"template": "Card"}, {"template": "Third", "init": 1}])");
  Configure("Second", R"([{"template": "Plain"}])");
  instances.Reset();
  // One card comes from the first entry. The repeated one ends this list, so Third makes none, but
  // the file Second is still read.
  EXPECT_EQ(Card::Made, 1);
  instances.PrewarmPool(PlainTemplate, 2);  // would log an error without a pool
}

TEST_F(KvInstanceManagerTest, MistakesInTheConfigurationAreLoggedAndSkipped) {
  Card::Made = 0;
  // Gives {"entries": [}, which is no valid JSON.
  Configure("Broken", "[");
  Configure("Cards", R"([{"template": "Crad", "init": 1}, {"template": "Card", "init": 2}])");
  stage.ExpectLog("KvInstanceManager/Broken can't be read");
  stage.ExpectLog("Can not pool the template Crad");
  instances.Reset();
  // The misspelled entry is skipped alone, and the one after it still makes its two cards.
  EXPECT_EQ(Card::Made, 2);

  std::filesystem::remove_all(folder);
  instances.Reset();
  // Looks at the last message, so nothing may be logged after the warning during the reset.
  EXPECT_TRUE(stage.Log().back().contains("Could not find default config! Will not pool anything"));
}

}  // namespace
}  // namespace KvKit
