/*
 * Checks how world cards seen through a camera map to screen rectangles, and how raycasts, taps
 * and text visibility follow depth. The fixture puts the camera at height 50 and z -500, so a card
 * at {0, 50, 500} is 1000 away. There it appears at full size around {540, 1060}, and the tests
 * derive their numbers from this point.
 */
#include "engine/ui/WorldView.h"

#include <gtest/gtest.h>

#include "engine/drawing/Pictures.h"
#include "engine/ui/WidgetTree.h"
#include "engine/ui/Widgets.h"
#include "testing/Stage.h"

namespace Engine {
namespace {

class WorldViewTest : public testing::Test {
 protected:
  WorldViewTest() {
    view.ViewCamera = camera;
    camera.Horizon = {0, 100};
    camera.GetObject().Position = {0, 50, -500};
  }

  // A round picture, 200 wide.
  Card& AddCoin(Object& parent, Vector3 position) {
    Card& card = AddWidget<Card>(parent, "Coin").Sized(200, 200);
    card.GetObject().Position = position;
    // The picture is the collider, so its round shape decides hits, not the card's square.
    card.Collider = AddImage(card, "Picture", "coin").Filling();
    card.CatchesTaps = true;
    return card;
  }

  Testing::Stage stage;
  Object& root = System<Scenes>().CreateObject("Root");
  Object& rig = root.AddChild("Rig");
  Camera& camera = rig.AddChild("Camera").Add<Camera>();
  WorldView& view = AddWidget<WorldView>(root, "World");
};

TEST_F(WorldViewTest, ACardsWidgetsAppearWhereTheCameraSeesIt) {
  Object& room = view.GetObject().AddChild("Room");
  room.Position = {400, 0, 1000};
  Card& card = AddCoin(room, {100, 150, 500});
  rig.Position.x = 300;
  // The card is at {500, 150, 1500}, which is {200, 100, 2000} from the camera. At twice the
  // full-size distance, 200 shrinks to 100 and the offset to {100, 50}. The centre is {640, 1110}
  // and the corner {590, 1060}.
  EXPECT_EQ(card.Collider->ScreenBounds(), (Rect{590, 1060, 100, 100}));
  card.Resolution = 2;
  EXPECT_EQ(card.Collider->ScreenBounds().width, 50);
  rig.Position.z = 2500;  // past it
  EXPECT_TRUE(card.Collider->ScreenBounds().IsEmpty());
}

TEST_F(WorldViewTest, RaysAndTapsHitOpaquePartsNearestFirst) {
  Card& near = AddCoin(view.GetObject(), {0, 50, 500});
  Card& far = AddCoin(view.GetObject(), {0, 50, 600}).Sized(600, 600);
  // The corner is about 136 from the centre: outside the near circle of radius 100, inside the far
  // one of about 273.
  const Vector2 middle{540, 1060}, corner = middle + Vector2{96, 96};
  using Cards = std::vector<Card*>;
  EXPECT_EQ(view.Raycast(middle), (Cards{&near, &far}));
  EXPECT_EQ(TopmostAt(middle), &near);
  EXPECT_EQ(view.Raycast(corner), Cards{&far});
  EXPECT_EQ(TopmostAt(corner), &far);
  float edge = middle.x;
  while (OpacityAt(near.Collider->Bounds(), near.Collider->Style, {edge, middle.y}) > 0.5f) ++edge;
  EXPECT_EQ(view.Raycast({edge + 10, middle.y}), (Cards{&near, &far})) << "just beside the picture";
  EXPECT_EQ(view.Raycast({edge + 20, middle.y}), Cards{&far});

  // Now 1200 from the camera, behind the far card at 1100.
  near.GetObject().Position.z = 700;
  EXPECT_EQ(view.Raycast(middle), (Cards{&far, &near}));
  far.GetObject().Motion.Opacity = 0;
  EXPECT_EQ(view.Raycast(middle), Cards{&near});
}

TEST_F(WorldViewTest, AFingerThatHitsNothingMeansTheNearestCard) {
  struct TapCounter final : Component, ITapTarget {
    void PointerDown(Vector2) override { ++Taps; }
    int Taps = 0;
  };
  Card& left = AddCoin(view.GetObject(), {-250, 50, 500});
  Card& right = AddCoin(view.GetObject(), {250, 50, 500});
  auto& taps = right.GetObject().Add<TapCounter>();
  const Vector2 middle{540, 1060};
  EXPECT_TRUE(view.Raycast(middle).empty()) << "farther than a fingertip from both";
  // This point is 90 from the left picture's edge, while the middle is 150 from both.
  EXPECT_EQ(view.Raycast(middle - Vector2{60, 0}), std::vector{&left});
  stage.TapAt(middle);
  EXPECT_EQ(taps.Taps, 0);
  stage.TapAt(middle + Vector2{60, 0});
  EXPECT_EQ(taps.Taps, 1);
}

TEST_F(WorldViewTest, NearCardsCoverFarOnesAndTheScreenCoversBoth) {
  Card& near = AddCoin(view.GetObject(), {0, 50, 0});
  AddText(AddCoin(view.GetObject(), {0, 50, 500}), "Text", "Far").Filling();
  EXPECT_FALSE(stage.Has("Far"));
  near.GetObject().Position.z = 501;
  EXPECT_TRUE(stage.Has("Far"));
  // As first sibling it still hides the world's text.
  AddBackground(root).GetObject().SetSiblingIndex(0);
  EXPECT_FALSE(stage.Has("Far"));
}

}  // namespace
}  // namespace Engine
