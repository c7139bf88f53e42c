/*
 * Tests the animation actions on a child object named "Star" under a parent. Stage time drives the
 * flag's timeout and the delayed destruction, and the references to both objects show which of
 * them still exist.
 */
#include "framework/core/ui/components/DefaultAnimActions.h"

#include <algorithm>
#include <gtest/gtest.h>

#include "testing/Stage.h"

namespace KvKit {
namespace {

class DefaultAnimActionsTest : public testing::Test {
 protected:
  Testing::Stage stage;
  Ref<Object> parent = System<Scenes>().CreateObject("Parent");
  Ref<DefaultAnimActions> actions = parent->AddChild("Star").Add<DefaultAnimActions>();
};

TEST_F(DefaultAnimActionsTest, AnEndIsReportedAndFlaggedForAMoment) {
  int ends = 0;
  // The parent owns the listener and stays active, so the loss of the listener further down comes
  // from disabling the star.
  actions->OnAnimationEnded.Listen(*parent, [&] { ++ends; });
  for (int i = 0; i < 2; ++i) {
    actions->AnimationEnded();
    // The second round ends 0.16 seconds after the first end, past the limit of 0.1. The flag is
    // still set only because the second end restarted the time.
    stage.Pass(0.08);
    EXPECT_TRUE(actions->AnimationClipEnded());
  }
  // 0.08 + 0.02 reaches the 0.1 seconds since the second end.
  stage.Pass(0.02);
  EXPECT_FALSE(actions->AnimationClipEnded());
  EXPECT_EQ(ends, 2);

  actions->DisableSceneObject();
  actions->AnimationEnded();
  EXPECT_EQ(ends, 2) << "disabling removes the listeners";
  // The call on the disabled object still set the flag, although nobody was told, so it is cleared
  // by hand.
  actions->ResetClipEndedFlag();
  EXPECT_FALSE(actions->AnimationClipEnded());
}

TEST_F(DefaultAnimActionsTest, ADelayedDestructionWarnsIfItComesTooLate) {
  actions->DestroyDelayed(2);
  // The first delay destroys the star after 2 seconds, so this one finds nothing at 3 seconds and
  // must only warn.
  actions->DestroyDelayed(3);
  stage.Pass(1.9);
  EXPECT_TRUE(actions);
  stage.Pass(0.2);
  EXPECT_FALSE(actions);
  EXPECT_TRUE(parent);
  stage.Pass(5);
  // Exactly one warning shows that the first destruction, which came in time, logged none.
  EXPECT_EQ(std::ranges::count(stage.Log(), "[Default AnimationAction]: Object Already deleted"), 1);
}

TEST_F(DefaultAnimActionsTest, DestroysTheParent) {
  actions->DestroyParent();
  stage.Pass(0.01);
  EXPECT_FALSE(parent);
}

}  // namespace
}  // namespace KvKit
