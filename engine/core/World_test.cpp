/*
 * Tests what happens to hooks, Refs and tasks when a tree of objects is destroyed. One test lets
 * the components of a tree use each other from their Destroyed hooks, and the other destroys an
 * object while a task is still waiting on its behalf.
 */
#include "engine/core/World.h"

#include <gtest/gtest.h>

#include "engine/core/Scenes.h"
#include "engine/core/Waits.h"
#include "testing/Stage.h"

namespace Engine {
namespace {

struct Neighbour : Component {
  void Destroyed() override {
    // Each hook starts a task on every component of the tree, including those whose own Destroyed
    // has already run.
    for (const auto& other : others) started->push_back(other->Wait());
    *found += GetObject().Name + ":" + root->Name + " ";
  }
  Task<> Wait() { co_await Seconds(10); }

  std::vector<Ref<Neighbour>> others;
  Ref<Object> root;
  std::vector<Task<>>* started;
  std::string* found;
};

TEST(World, EveryDestroyedHookOfATreeRunsBeforeAnyOfItsRefsExpire) {
  Testing::Stage stage;
  std::vector<Task<>> started;
  std::string found;
  Object& prop = System<Scenes>().CreateObject("prop");
  const std::vector<Ref<Neighbour>> all{prop.Add<Neighbour>(), prop.Add<Neighbour>(),
                                        prop.AddChild("child").Add<Neighbour>()};
  for (const auto& each : all) each->others = all, each->root = prop, each->started = &started, each->found = &found;

  prop.DestroyNow();
  EXPECT_EQ(found, "prop:prop prop:prop child:prop ");
  for (const auto& each : all) EXPECT_FALSE(each);
  for (const Task<>& task : started) EXPECT_TRUE(task.IsFinished()) << "it has outlived its owner";
}

Task<> Slide(Ref<Object> object, std::string* stoppedOn) {
  const Subscription cleanUp([&] { *stoppedOn = object->Name; });
  co_await Seconds(1);
  object->Position.x = 5;
}

TEST(World, ATaskEndsWithTheObjectThatIsItsFirstParameter) {
  Testing::Stage stage;
  std::string stoppedOn;
  Object& prop = System<Scenes>().CreateObject("prop");
  const Task<> sliding = Slide(prop.AddChild("lid"), &stoppedOn);
  prop.Destroy();
  stage.Pass(0.1);
  // Only 0.1 of the task's 1 second has passed, so it can't have finished by waiting to its end.
  EXPECT_TRUE(sliding.IsFinished());
  EXPECT_EQ(stoppedOn, "lid");
}

}  // namespace
}  // namespace Engine
