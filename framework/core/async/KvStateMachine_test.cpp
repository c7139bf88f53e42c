#include "framework/core/async/KvStateMachine.h"

#include <gtest/gtest.h>

namespace KvKit {
namespace {

TEST(KvStateMachine, GoesOnlyTheWaysOfItsState) {
  std::string heard;
  const auto say = [&](const char* what) { return [&heard, what] { heard += what; }; };
  KvStateMachine door({{"Closed", {{{"push", "Open"}}, say("+closed "), say("-closed ")}},
                       {"Open", {{{"pull", "Closed"}}, say("+open "), say("-open ")}}},
                      "Closed");
  door.TransitionState("pull");
  EXPECT_EQ(heard, "");
  door.TransitionState("push");
  EXPECT_EQ(door.CurrentStateName(), "Open");
  door.TransitionState("pull");
  EXPECT_EQ(heard, "-closed +open -open +closed ");
}

}  // namespace
}  // namespace KvKit
