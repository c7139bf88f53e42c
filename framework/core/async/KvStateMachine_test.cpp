#include "framework/core/async/KvStateMachine.h"

#include <gtest/gtest.h>

namespace KvKit {
namespace {

TEST(KvStateMachine, FollowsOnlyTheTransitionsOfItsState) {
  std::string calls;
  const auto record = [&](const char* what) { return [&calls, what] { calls += what; }; };
  KvStateMachine door({{"Closed", {{{"push", "Open"}}, record("+closed "), record("-closed ")}},
                       {"Open", {{{"pull", "Closed"}}, record("+open "), record("-open ")}}},
                      "Closed");
  door.TransitionState("pull");
  EXPECT_EQ(calls, "");
  door.TransitionState("push");
  EXPECT_EQ(door.CurrentStateName(), "Open");
  EXPECT_TRUE(door.IsCurrentState("Open"));
  EXPECT_FALSE(door.IsCurrentState("Closed"));
  EXPECT_THROW(door.IsCurrentState("Ajar"), std::out_of_range);
  door.TransitionState("pull");
  EXPECT_EQ(calls, "-closed +open -open +closed ");
}

}  // namespace
}  // namespace KvKit
