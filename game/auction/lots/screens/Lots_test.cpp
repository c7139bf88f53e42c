#include <algorithm>
#include <gtest/gtest.h>

#include "engine/assets/Assets.h"
#include "engine/drawing/Pictures.h"
#include "engine/ui/Transform2D.h"
#include "engine/ui/WidgetTree.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "game/auction/lots/LotSignals.h"
#include "game/auction/lots/screens/LotController.h"
#include "game/auction/match/PowerUseSignals.h"
#include "game/auction/match/screens/HudLayout.h"
#include "game/core/screens/RarityBadge.h"
#include "testing/MatchStage.h"

namespace Gavelon {
namespace {

using Testing::MatchStage;

class Lots : public testing::Test {
 protected:
  void Open(MatchStage::MatchKind kind = MatchStage::MatchKind::Running) {
    stage.OpenScriptedMatch(kind);
    stage.PassUntil([] { return System<Scenes>().IsLoaded("AuctionWorld"); });
    Pass(0.1);
  }
  void Pass(double seconds) { stage.Pass(seconds, 0.05); }
  void Dispatch(const auto& signal) { stage.GetService<SignalDispatcher>().Dispatch(signal); }

  static LotController& Controller() { return *System<Scenes>().FindFirst<LotController>(); }
  static StorageDisplay& Display(int lot) { return *Controller().DisplayOf(lot); }
  static float RigX() { return Controller().cameraMover->CM_CameraControls->Position.x; }
  static Vector3 Follow() { return Controller().cameraMover->CameraFollow->Position; }
  static std::string Sky() { return Controller().view->GetObject().FindChild("Sky")->Get<Image>()->Style.picture->Key; }
  static std::string Door() { return Display(0).GetObject().FindChild("Door")->Get<Image>()->Style.picture->Key; }
  static std::vector<int> Highlighted(int lot) {
    std::vector<int> indices;
    for (int i = 0; const auto& item : Display(lot).Items()) {
      if (item->GetObject().FindChild("skillEffect")) indices.push_back(i);
      ++i;
    }
    return indices;
  }
  auto Readies() const { return std::ranges::count(room.Sent, "ready"); }

  MatchStage stage;
  Testing::ScriptedRoom& room = *stage.Script;
};

TEST_F(Lots, ALotOpensZoomsAndIsSoldAndTheCameraMovesOn) {
  Open();
  EXPECT_TRUE(stage.Has("UNIT 1"));
  EXPECT_EQ(Display(2).GetObject().Position.x, 802);
  room.OpenLot(0);
  Pass(1.9);
  EXPECT_EQ(Display(0).animator->State(), "Open");
  EXPECT_EQ(Follow().z, 0);
  Pass(0.6);
  EXPECT_GT(Follow().z, 0);
  room.StartBidding();
  Pass(0.5);
  EXPECT_EQ(Follow().z, 0);
  EXPECT_EQ(Display(0).animator->State(), "Open");

  room.Bid("ada");
  room.Sell();
  Pass(1.5);
  EXPECT_EQ(stage.TextOf("Unit 1/SoldSign"), "Sold!");
  Pass(4.4);
  EXPECT_EQ(RigX(), 0);
  Pass(0.9);
  EXPECT_NEAR(RigX(), 300, 25);
  Pass(2.1);
  EXPECT_EQ(RigX(), 401);
  EXPECT_EQ(Readies(), 0);
  Pass(0.3);
  EXPECT_EQ(Readies(), 1);
  EXPECT_EQ(Display(1).animator->State(), "Locked");
}

TEST_F(Lots, NothingFollowsTheLastLot) {
  room.State().lots.resize(1);
  Open();
  room.SellLot(0, "");
  Pass(10);
  EXPECT_EQ(stage.TextOf("SoldSign"), "No sale");
  EXPECT_EQ(RigX(), 0);
  EXPECT_EQ(Readies(), 0);
}

TEST_F(Lots, TheTutorialGetsItsLotsLateAndMovesTheCameraItself) {
  const std::vector<LotState> lots = std::exchange(room.State().lots, {});
  room.City = "City02";
  Open(MatchStage::MatchKind::Tutorial);
  room.State().lots = lots;
  room.OpenLot(0);
  Pass(3);
  EXPECT_EQ(Follow().z, 0);
  EXPECT_EQ(Sky(), "Skybox/default");
  EXPECT_EQ(Door(), "Storage/default/door");
  room.SellLot(0, "me");
  Pass(10);
  EXPECT_EQ(RigX(), 0);
  Dispatch(MoveToNextLotSignal{1});
  Pass(4);
  EXPECT_EQ(RigX(), 401);
  EXPECT_EQ(Readies(), 0);
}

TEST_F(Lots, ACityHasItsOwnRoomAndSkyOrElseTheDefaults) {
  room.City = "City02";
  Open();
  EXPECT_EQ(Sky(), "Skybox/noon");
  EXPECT_EQ(Door(), "Storage/beachhut/door");

  System<Assets>().Missing = {"Skybox/noon", "Storage/beachhut/front"};
  stage.ExpectLog("Skybox material not found. Addressable=Skybox/noon");
  stage.ExpectLog("Storage Prefab not found. Addressable=Storage/beachhut");
  Open();
  EXPECT_EQ(Sky(), "Skybox/default");
  EXPECT_EQ(Door(), "Storage/default/door");
}

TEST_F(Lots, ARejoinResumesAtTheCurrentLot) {
  room.Start();
  room.SellLot(0, "me");
  room.SellLot(1, "ada");
  room.OpenLot(2);
  room.StartBidding();
  room.IsRejoined = true;
  Open();
  EXPECT_EQ(RigX(), 802);
  Dispatch(OnAuctionStartedSignal{});
  Pass(2);
  EXPECT_EQ(System<Scenes>().FindAll<StorageDisplay>().size(), 5);
  EXPECT_EQ(Display(0).animator->State(), "reconnectWinner");
  EXPECT_EQ(Display(1).animator->State(), "Sold");
  EXPECT_EQ(Display(2).animator->State(), "Open");

  for (const int lot : {0, 1, 3}) Display(lot).animator->SetTrigger("collect");
  Pass(1.5);
  for (const int lot : {0, 1, 3}) {
    EXPECT_EQ(Display(lot).animator->State(), "Open");
    EXPECT_TRUE(IsShown(*Display(lot).interior));
    EXPECT_FALSE(IsShown(*Display(lot).GetObject().FindChild("SoldSign")));
    EXPECT_FALSE(IsShown(*Display(lot).GetObject().FindChild("Padlock")));
  }
}

TEST_F(Lots, ASaleBeforeTheSceneOpenedStillLeadsToTheNextLot) {
  room.Start();
  room.Lot().status = "FINISHED";
  room.Announce();
  Open();
  Pass(3.2);
  EXPECT_EQ(RigX(), 401);
  EXPECT_EQ(Readies(), 1);
}

TEST_F(Lots, ALotThatOpensCutsThePausesShort) {
  Open();
  room.OpenLot(0);
  room.IsCut = true;
  room.SellLot(0, "ada");
  room.SellLot(1, "me");
  room.OpenLot(2);
  room.StartBidding();
  room.IsCut = false;
  room.Announce();
  Pass(3.2);
  EXPECT_EQ(RigX(), 802);
  Pass(7);
  EXPECT_EQ(RigX(), 802);
  EXPECT_EQ(Follow().z, 0);
  EXPECT_EQ(Readies(), 0);
  EXPECT_EQ(Display(1).animator->State(), "Sold");
  EXPECT_EQ(Display(2).animator->State(), "Open");
}

TEST_F(Lots, EffectsWaitForTheBiddingOfTheirLot) {
  room.Lot().randomSeed = 42;  // draws 0.668 first: the third of three copies
  for (const char* key : {"a", "b"}) room.Lot().items[key] = {"item111", "NEW"};
  Open();
  room.OpenLot(0);
  Dispatch(OnLotEffectSignal{.highlight = {"item999", "item111"}});
  Dispatch(OnLotEffectSignal{.xray = {{.itemId = "item102", .index = 1}}});
  Pass(2);
  EXPECT_TRUE(Highlighted(0).empty());
  EXPECT_FALSE(Display(0).Boxes()[1]->xRayEffect->IsOn());

  room.StartBidding();
  EXPECT_EQ(Highlighted(0), std::vector{5});
  EXPECT_EQ(stage.Get<Image>("skillEffect").Style.tint, RarityStyleOf("Rare").Shade.Top);
  EXPECT_FALSE(Display(0).Boxes()[0]->xRayEffect->IsOn());
  EXPECT_TRUE(Display(0).Boxes()[1]->xRayEffect->IsOn());
  Pass(1.2);
  EXPECT_TRUE(stage.Has("Rare"));
  Dispatch(OnLotEffectSignal{.highlight = {"item101"}});
  EXPECT_EQ(Highlighted(0), (std::vector{0, 5}));

  room.Sell();
  room.OpenLot(1);
  room.StartBidding();
  Pass(0.1);
  EXPECT_TRUE(Highlighted(0).empty());
  EXPECT_TRUE(Highlighted(1).empty());
}

TEST_F(Lots, AHeldViewPansOnlyWhileTheFingerMoves) {
  Open();
  room.OpenLot(0);
  Pass(3);
  System<Input>().PointerDown({540, 1500});
  System<Input>().PointerMove({810, 1500});
  Pass(0.05);
  EXPECT_FLOAT_EQ(Follow().x, Controller().cameraMover->InspectPositions.x / 2);
  Pass(0.05);
  EXPECT_EQ(Follow().x, 0);
}

TEST_F(Lots, TheCalculatorsScanSweepsFromTheBackToTheDoorInFourSecondsEachTime) {
  Open();
  room.OpenLot(0);
  room.StartBidding();
  Pass(0.6);
  EXPECT_FALSE(stage.Find("ScanGrid"));
  Dispatch(CalculatorScanSignal{});
  const Object& carriage = *stage.Find("Unit 1/ScanGrid")->GetObject().Parent();
  const float back = carriage.Position.z;
  Pass(2);
  EXPECT_NEAR(carriage.Position.z, back / 2, back / 50);
  Dispatch(CalculatorScanSignal{});
  Pass(3.9);
  EXPECT_TRUE(stage.Find("ScanGrid"));
  Pass(0.2);
  EXPECT_FALSE(stage.Find("ScanGrid"));
  EXPECT_EQ(carriage.Position.z, back);
}

TEST_F(Lots, TwoRowsStandInTheMiddleOfTheRoomAndALotMayBeEmpty) {
  room.State().lots[1] = {};
  Open();
  std::vector<float> depths;
  for (const auto& prop : Display(0).propGroup->Children()) depths.push_back(prop->Position.z);
  EXPECT_NEAR(std::ranges::min(depths), -std::ranges::max(depths), 0.01);
  EXPECT_TRUE(Display(1).IsEmpty());
}

// Safes fill their pictures, so they hide the most.
TEST_F(Lots, NineThingsFitTheFloorAndCanBeTappedBetweenTheHudsParts) {
  room.State().lots.resize(1);
  room.Lot().items = {};
  for (int i = 0; i < 9; ++i) room.Lot().boxes[std::to_string(i)] = {.boxId = "safe"};
  Open();
  room.OpenLot(0);
  const Floor floor = Display(0).floor;
  const auto& boxes = Display(0).Boxes();
  // Each hit test would run the drawing again, so it is replaced by its pixels.
  const auto safe = std::make_shared<Picture>(
      Picture{.Width = 64, .Height = 64, .Rgba = Rasterize(*boxes[0]->picture->Style.picture, 64, 64).rgba});
  for (const auto& box : boxes) box->picture->Style.picture = safe;
  for (int seed = 0; seed < 1000; ++seed) {
    if (seed == 0 || seed == 500) Pass(1.8);  // at rest, then in the held zoom
    std::vector<PropSize> sizes(std::size_t(2 + seed % 2), floor.box);
    sizes.resize(9, floor.item);
    for (const auto& [prop, position, angle] : CenterRows(LayOutLot(sizes, seed * 2'000'003, floor))) {
      ASSERT_LE(std::abs(position.x) + sizes[prop].width / 2, floor.width / 2) << seed;
      ASSERT_LE(std::abs(position.z) + sizes[prop].depth / 2, floor.depth / 2) << seed;
      boxes[prop]->Stand(position, angle, 0);
    }
    Widget::ArrangeAll(
        Controller().view->GetObject());  // once: Raycast and ScreenBounds would lay out anew for each thing
    for (const auto& box : boxes) {
      const Image& picture = *box->picture;
      const Rect bounds =
          BoxAround(picture.LastBounds(), [&](Vector2 at) { return ToScreen(picture.GetObject(), at); });
      ASSERT_GE(bounds.width, 240) << seed;
      ASSERT_GE(bounds.y, HudLayout::BottomHeight) << seed;
      ASSERT_LE(bounds.Top(), Engine::Display::MinHeight - HudLayout::TopHeight) << seed;
      for (const auto& other : boxes)
        if (other->card->Order >= box->card->Order)
          ASSERT_EQ(other->card->IsHitAt(bounds.Center()), other == box) << seed;
    }
  }
  EXPECT_GT(Follow().z, 0);
  EXPECT_LT(stage.Get<Label>("Unit 1/Number").ScreenBounds().Top(),
            stage.Get<Widget>("Auctioneer/Bubble").ScreenBounds().y);
  EXPECT_EQ(std::ranges::count(stage.Log(), "Could Not Insert Box"), 0);
}

TEST_F(Lots, AnOverfullLotWithUnknownThingsCanBeCollectedByTaps) {
  room.State().lots.resize(1);
  room.Lot().items["unknown"] = {"item9999", "NEW"};
  room.Lot().boxes["2"] = {"basket", "item103", "OLD"};
  for (int i = 0; i < 32; ++i) room.Lot().items[std::to_string(i)] = {"item101", "NEW"};
  stage.ExpectLog("Missing Config! item9999");
  stage.ExpectLog("Missing Box Config! basket");
  Open();
  std::vector<OnCollectItemSignal> collected;
  const Subscription listening = stage.GetService<SignalDispatcher>().AddListener<OnCollectItemSignal>(
      [&](const auto& signal) { collected.push_back(signal); });
  StorageDisplay& display = Display(0);
  display.Open();
  Pass(2);

  display.collecting = true;
  display.Items()[0]->InvokeOnItemClicked();  // before the rewards
  display.collecting = false;
  room.State().status = "REWARDS_SENT";
  display.Boxes()[0]->InvokeOnBoxClicked();  // while another lot is collected
  ASSERT_EQ(display.Items().size() + display.Boxes().size(), 40);

  display.collecting = true;
  const Ref<LotItem> first = display.Items()[0];
  for (int i = 0; i < 2; ++i) first->InvokeOnItemClicked();
  for (int taps = 0; taps < 100 && !display.IsEmpty(); ++taps) {
    const LotProp& prop = display.Items().empty() ? static_cast<LotProp&>(*display.Boxes()[0]) : *display.Items()[0];
    stage.TapAt(prop.picture->ScreenBounds().Center());
    stage.Pass(0.4, 0.4);
  }
  EXPECT_TRUE(display.IsEmpty());
  ASSERT_GE(collected.size(), 39);
  EXPECT_EQ(std::ranges::count_if(collected, [](const auto& signal) { return !signal.Item.Id.empty(); }), 39);
  EXPECT_EQ(std::ranges::count(collected, true, &OnCollectItemSignal::LastItem), 1);
  EXPECT_TRUE(collected.back().LastItem);
}

}  // namespace
}  // namespace Gavelon
