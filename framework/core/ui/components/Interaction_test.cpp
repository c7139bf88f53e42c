/*
 * Plays pointer input into a test stage and checks what monitored gestures report, and that a
 * sprite's collider covers its picture. Touch presses and starts monitoring, the callbacks record
 * into `moves` and `inCourseAtEnds`, and Release lifts the pointer and lets frames pass, so that
 * the tests can compare the two lists. The gesture has to be fetched while the pointer is down and
 * no other gesture is monitored.
 */
#include "framework/core/ui/components/Interaction.h"

#include <gtest/gtest.h>

#include "engine/core/Clock.h"
#include "engine/ui/WidgetTree.h"
#include "engine/ui/Widgets.h"
#include "testing/Stage.h"

namespace KvKit {
namespace {

class InteractionTest : public testing::Test {
 protected:
  // Dereferences the gesture, so no other one may be in course when this is called.
  std::shared_ptr<Interaction> Touch(Vector2 point) {
    input.PointerDown(point);
    auto gesture = KvInteractionLib::GetSingleTouchInteraction();
    Monitor(*gesture);
    return gesture;
  }
  void Monitor(Interaction& gesture) {
    gesture.MonitorTouch(
        owner, [this](const Interaction& moved) { moves.push_back(moved.position); },
        [this](const Interaction&) { inCourseAtEnds.push_back(KvInteractionLib::SingleInteractionInCourse()); });
  }
  // The frames that pass here give the monitoring time to notice the release and call `ended`.
  void Release(Vector2 point) {
    input.PointerUp(point);
    stage.Pass(0.1);
  }

  Testing::Stage stage;
  Input& input = System<Input>();
  Object& root = System<Scenes>().CreateObject("Root");
  Widget& owner = AddWidget<Widget>(root, "Owner");
  std::vector<Vector2> moves;
  // One entry for each call of `ended`, so its size also counts the ends.
  std::vector<bool> inCourseAtEnds;
};

TEST_F(InteractionTest, OneGestureAtATimeIsFollowedToItsEnd) {
  EXPECT_EQ(KvInteractionLib::GetSingleTouchInteraction(), nullptr);
  stage.Pass(0.1);
  const auto gesture = Touch({100, 100});
  EXPECT_EQ(moves, (std::vector<Vector2>{{100, 100}}));
  EXPECT_EQ(KvInteractionLib::GetSingleTouchInteraction(), nullptr);

  input.PointerMove({300, 400});
  stage.Pass(0.5);
  EXPECT_EQ(moves.back(), (Vector2{300, 400}));
  // One call at once, and about 30 in half a second of frames.
  EXPECT_NEAR(double(moves.size()), 31, 2);
  EXPECT_TRUE(inCourseAtEnds.empty());

  Release({300, 400});
  EXPECT_EQ(inCourseAtEnds, std::vector{true});
  // The 0.1 seconds that pass inside Release do not count: 0.6 would be outside the tolerance.
  EXPECT_NEAR(gesture->Duration(), 0.5, 0.04);
  EXPECT_FALSE(KvInteractionLib::SingleInteractionInCourse());
}

TEST_F(InteractionTest, EveryFrameCountsWhetherFramesAreUnevenOrTheGameIsPaused) {
  stage.Pass(0.02, 0.02);
  const auto gesture = Touch({100, 100});
  for (int i = 0; i < 10; ++i)
    for (const double frame : {0.019, 0.018, 0.02}) stage.Pass(frame, frame);
  // One call at once and 10 * 3 frames, which last 10 * (0.019 + 0.018 + 0.02) = 0.57 seconds.
  EXPECT_EQ(moves.size(), 31u);
  EXPECT_NEAR(gesture->Duration(), 0.57, 1e-3);

  // Game time stands still from here, yet the release must still be reported.
  System<Clock>().SetScale(0);
  Release({100, 100});
  EXPECT_EQ(inCourseAtEnds.size(), 1u);
}

TEST_F(InteractionTest, AClickIsOverBeforeItsEndIsReported) {
  input.PointerDown({100, 100});
  Monitor(*std::make_shared<Interaction>(Vector2{}, InteractionType::click));
  Release({100, 100});
  // The gesture was created at {0, 0}, so its position is taken from the pointer before the first
  // call.
  EXPECT_EQ(moves, (std::vector<Vector2>{{100, 100}}));
  EXPECT_EQ(inCourseAtEnds, std::vector{false});
}

TEST_F(InteractionTest, ATapMovesLessThanAHundredthOfTheScreenAlongEachAxis) {
  stage.ResizeScreen(1080, 2400);
  // The limits are 10.8 along x and 24 along y. The last case moves by exactly 24, which is no
  // longer less.
  const std::pair<Vector2, bool> cases[] = {{{10.7f, 23.9f}, true}, {{-10.9f, 0}, false}, {{0, -24}, false}};
  for (const auto& [by, isTap] : cases) {
    const auto gesture = Touch({500, 500});
    Release(Vector2{500, 500} + by);
    EXPECT_EQ(gesture->IsTap(), isTap) << by.x << ", " << by.y;
  }
}

TEST_F(InteractionTest, AGestureThatIsCutShortBlocksNoLaterOne) {
  input.PointerDown({100, 100});
  stage.ExpectLog("dropped it");
  KvInteractionLib::GetSingleTouchInteraction()->MonitorTouch(
      owner, [](const Interaction&) { throw std::runtime_error("dropped it"); }, nullptr);
  stage.Pass(0.1);
  // The pointer is still down, so a gesture here shows that the exception ended the monitoring.
  ASSERT_NE(KvInteractionLib::GetSingleTouchInteraction(), nullptr);

  Touch({100, 100});
  owner.GetObject().Destroy();
  stage.Pass(0.1);
  EXPECT_NE(KvInteractionLib::GetSingleTouchInteraction(), nullptr);
  Release({100, 100});
  EXPECT_TRUE(inCourseAtEnds.empty());
}

TEST_F(InteractionTest, TheColliderOfASpriteCoversItsPicture) {
  Image& sprite = AddImage(root, "Sprite", "coin").Sized(600, 200);
  const BoxCollider& collider = AddWidget<BoxCollider>(sprite, "Collider");
  EXPECT_FALSE(sprite.GetObject().Add<InteractableSprite>().drageable);
  AddImage(root, "Without collider", "coin").GetObject().Add<InteractableSprite>();
  root.AddChild("Without picture").Add<InteractableSprite>();

  for (const float scale : {1.0f, 2.0f, -2.0f}) {
    sprite.GetObject().Scale = {scale, std::abs(scale), 1};
    stage.Pass(0.01);
    // The picture is 200 wide inside the 600 wide widget, so its right edge is at 540 + 100 = 640,
    // and at 740 for both 2 and -2.
    const float edge = 540 + 100 * std::abs(scale);
    EXPECT_EQ(TopmostAt({edge - 1, 960}), &collider) << scale;
    EXPECT_EQ(TopmostAt({edge + 1, 960}), nullptr) << scale;
  }
  EXPECT_TRUE(sprite.GetObject().Get<InteractableSprite>()->drageable);
}

}  // namespace
}  // namespace KvKit
