#include "framework/core/ui/KvInstanceManager.h"

#include <gtest/gtest.h>

#include "engine/core/Console.h"
#include "engine/core/Runtime.h"

namespace KvKit {
namespace {

struct Card : Component {
  static inline int Made = 0;
  Card() { ++Made; }
};

const Template card{"Card", [](Object& root) {
                      root.Position = {1, 2, 0};
                      root.Add<Card>();
                    }};
const Template plain{"Plain", [](Object&) {}};

class KvInstanceManagerTest : public testing::Test {
 protected:
  KvInstanceManagerTest() {
    System<Console>().quiet = true;
    console = System<Console>().Written.Listen(
        [this](const ConsoleMessage& message) { errors += message.type == MessageType::Error; });
    Card::Made = 0;
    instances.Initialize({{"Cards", {{&card, 3, 1}}}});
  }

  Runtime runtime;
  KvInstanceManager& instances = System<KvInstanceManager>();
  Subscription console;
  int errors = 0;
};

TEST_F(KvInstanceManagerTest, PooledInstancesAreUsedAgain) {
  EXPECT_EQ(Card::Made, 1);
  const Ref<Card> first = instances.InstantiateAs<Card>(card);
  const Ref<Card> second = instances.InstantiateAs<Card>(card);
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
  EXPECT_EQ(instances.InstantiateAs<Card>(card, &list), first.Get()) << "the one that was stored longest";
  EXPECT_EQ(first->GetObject().Parent(), &list);
  EXPECT_EQ(first->GetObject().Position.x, 1);
  EXPECT_EQ(first->GetObject().Scale.x, 1);
  EXPECT_EQ(first->GetObject().Motion.Opacity, 1);
  EXPECT_EQ(instances.Instantiate(card, {7, 8, 0}, 90).Position.y, 8);
  EXPECT_EQ(Card::Made, 2);
}

TEST_F(KvInstanceManagerTest, AnInstanceThatItsSceneTookAwayIsMadeAnew) {
  System<Scenes>().Register("Next", [](Object&) {});
  const Ref<Card> used = instances.InstantiateAs<Card>(card);
  System<Scenes>().Load("Next");
  runtime.Frame(0.1);
  EXPECT_FALSE(used);
  EXPECT_TRUE(instances.InstantiateAs<Card>(card)->IsActive());
  EXPECT_EQ(Card::Made, 2);
}

TEST_F(KvInstanceManagerTest, PoolsArePrewarmedAndCleared) {
  instances.PrewarmPool(card);
  EXPECT_EQ(Card::Made, 3);
  instances.PrewarmPool(card, 5);
  EXPECT_EQ(Card::Made, 5);
  instances.ClearPool(card);
  runtime.Frame(0.1);
  EXPECT_TRUE(System<Scenes>().FindAll<Card>().empty());

  instances.PrewarmPool(plain);
  instances.ClearPool(plain);
  EXPECT_EQ(instances.InstantiateAs<Card>(plain), nullptr);
  EXPECT_EQ(errors, 3);
}

TEST_F(KvInstanceManagerTest, KeptObjectsLiveUntilDestroyAll) {
  System<Scenes>().Register("Next", [](Object&) {});
  const Ref<Object> kept = instances.Instantiate(plain);
  const Ref<Object> other = instances.Instantiate(plain);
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
  const Template third{"Third", [](Object& root) { root.Add<Card>(); }};
  Card::Made = 0;
  instances.Shutdown();
  instances.Initialize({{"First", {{&card, 1, 1}, {&card, 1, 1}, {&third, 1, 1}}}, {"Second", {{&plain, 1, 1}}}});
  EXPECT_EQ(Card::Made, 1);
  instances.PrewarmPool(plain, 2);
  EXPECT_EQ(errors, 0);
}

}  // namespace
}  // namespace KvKit
