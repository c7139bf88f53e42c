/*
 * Drives the inspect phase through a scripted match: a test opens a lot, taps its props, passes
 * time, and then reads the screen, the signal board and the recorded events. The fixture keeps the
 * stage, the scripted room and the display of the lot opened last, so OpenLot must come before the
 * helpers that look up props.
 */
#include "game/auction/inspect/screens/InspectController.h"

#include <gtest/gtest.h>

#include "framework/core/signals/SignalBoard.h"
#include "game/auction/lots/screens/LotController.h"
#include "game/auction/match/InspectAnalyticsSignal.h"
#include "game/auction/room/AuctionSignals.h"
#include "game/core/config/GameConfig.h"
#include "testing/MatchStage.h"

namespace Gavelon {
namespace {

class InspectTest : public testing::Test {
 protected:
  // Lot 0 starts a new match; a higher index goes on in the running one, whose statistics then
  // carry over.
  void OpenLot(int lotIndex = 0, Testing::MatchStage::MatchKind kind = Testing::MatchStage::MatchKind::Running) {
    if (lotIndex == 0) stage.OpenScriptedMatch(kind);
    stage.Pass(0.1);
    room.OpenLot(lotIndex);
    stage.PassUntilShown("Have a look!");
    stage.Pass(0.5);
    display = System<Scenes>().FindFirst<LotController>()->DisplayOf(lotIndex);
  }
  // The result is dereferenced unchecked, so the id must be in the lot that was opened last.
  LotItem& Item(std::string_view id) const {
    return **std::ranges::find(display->Items(), id, [](auto& item) -> std::string_view { return item->Item.Id; });
  }
  void Touch(const LotProp& prop) { stage.TapAt(prop.picture->ScreenBounds().Center()); }
  // Touches the prop and lets the whole inspection pass. Returns the seconds until its tip.
  double TimeToTip(const LotProp& prop, std::string_view tip) {
    Touch(prop);
    const double start = System<Clock>().GameTime();
    stage.PassUntilShown(tip);
    const double seconds = System<Clock>().GameTime() - start;
    // The tip stays for 1 second, so at 0.9 it must still be there; at 1.7 the tag's exit of 0.2
    // seconds is over too.
    stage.Pass(0.9);
    EXPECT_TRUE(stage.Has(tip) && IsScanned(prop));
    stage.Pass(0.8);
    EXPECT_FALSE(stage.Has(tip));
    return seconds;
  }
  // Needs a published signal, which the controller provides as soon as it starts.
  InspectAnalyticsSignal Statistics() const { return *stage.GetService<SignalBoard>().Look<InspectAnalyticsSignal>(); }
  long CountEvents(std::string_view part) const {
    return std::ranges::count_if(stage.Events, [&](const std::string& event) { return event.contains(part); });
  }
  static bool IsScanned(const LotProp& prop) {
    std::vector<ScanEffect*> effects;
    prop.GetObject().CollectInChildren(effects);
    return std::ranges::any_of(effects, &ScanEffect::IsOn);
  }
  static bool LooksNormal(const LotProp& prop) {
    return prop.body->GetObject().Motion.Scale.y == 1 && !IsScanned(prop);
  }

  Testing::MatchStage stage;
  // Initialised from the stage's script, so it has to be declared after the stage.
  Testing::ScriptedRoom& room = *stage.Script;
  Ref<StorageDisplay> display;
};

TEST_F(InspectTest, AnItemTakesItsTimeOncePerLot) {
  OpenLot();
  EXPECT_NEAR(TimeToTip(Item("item101"), "$11"), 1, 0.1);
  EXPECT_NEAR(TimeToTip(Item("item101"), "$11"), 0, 0.1);
  EXPECT_TRUE(LooksNormal(Item("item101")));
  EXPECT_EQ(Statistics().GetStorageInspectByRarity(0), "1,0,0");
  EXPECT_EQ(Statistics().repeatedInspects, 1);

  room.StartBidding();
  room.Sell();
  stage.Pass(9);
  // The new lot has a new controller with an empty set, so item101 takes its second again and
  // counts anew, though its id is listed once.
  OpenLot(1);
  EXPECT_NEAR(TimeToTip(Item("item1201"), "$2"), 0, 0.1);
  EXPECT_NEAR(TimeToTip(Item("item101"), "$11"), 1, 0.1);
  // The box adds nothing to the count: the two items alone make "2,0,0".
  EXPECT_NEAR(TimeToTip(*display->Boxes()[0], "Could be gold."), 0, 0.1);
  EXPECT_EQ(Statistics().GetStorageInspectByRarity(1), "2,0,0");
  EXPECT_EQ(Statistics().GetItemIdsInspected(), "item101,item1201");
  EXPECT_EQ(CountEvents("FTUEAuct1_InspectTap"), 0);

  room.SellLot(4, "");
  room.SendRewards();
  stage.Pass(3, 0.1);
  EXPECT_EQ(CountEvents("auction_inspect arena=City01 room_id=scripted inspect_unit_1=1,0,0 inspect_unit_2=2,0,0 "), 1);
}

TEST_F(InspectTest, TakesTheRemoteTimesAndKeepsTheTipOnTheScreen) {
  stage.RemoteValues["InspectRemoteConfig"] = R"([{"Id": "item101", "AuctionInspectTimeSeconds": 2}])";
  OpenLot();
  // Moves the item to the floor's left edge, to put the clamping of the tag to work.
  Item("item101").GetObject().Position.x = -display->floor.width / 2;
  EXPECT_NEAR(TimeToTip(Item("item101"), "$11"), 2, 0.1);
  Touch(Item("item101"));
  stage.Pass(0.5);
  EXPECT_GE(stage.Get<Widget>("InspectPrice/Tag").ScreenBounds().x, 0);
}

TEST_F(InspectTest, AnAbandonedMatchLeavesNoStatisticsToTheNext) {
  OpenLot();
  room.StartBidding();
  stage.OpenScriptedMatch();
  // With the old signal gone, the next match's first controller starts counting from nothing.
  EXPECT_FALSE(stage.GetService<SignalBoard>().HasPublishedSignal<InspectAnalyticsSignal>());
}

TEST_F(InspectTest, AScreenThatHasMissedTheEndOfThePhaseLeaves) {
  stage.OpenScriptedMatch().OpenLot(0);
  room.StartBidding();
  // Loaded after the bidding began, the screen has missed the signal and must close by itself; 0.6
  // seconds cover its exit of 0.5.
  stage.Await(System<Scenes>().LoadAdditive("InspectUI"));
  stage.Pass(0.6);
  EXPECT_FALSE(System<Scenes>().IsLoaded("InspectUI"));
}

TEST_F(InspectTest, InspectsOneThingAtATimeAndEndsWithThePhase) {
  OpenLot();
  Touch(Item("item117"));
  stage.Pass(0.3);
  Touch(Item("item1201"));
  stage.Pass(0.1);
  EXPECT_EQ(Item("item1201").animator->State(), "Refuse");
  stage.Pass(0.3);
  EXPECT_FALSE(LooksNormal(Item("item117")));
  EXPECT_TRUE(LooksNormal(Item("item1201")));

  // Unloading the screen drops the running task: the prop is restored, and the lot keeps its entry
  // without an item.
  room.StartBidding();
  stage.Pass(1);
  EXPECT_TRUE(LooksNormal(Item("item117")));
  EXPECT_EQ(Statistics().inspectUnities.size(), 1);
  EXPECT_EQ(Statistics().GetItemIdsInspected(), "");
}

TEST_F(InspectTest, TheFrontOneOfTwoAnswersAndAnUnknownItemDoesNot) {
  room.State().lots[0].items["new"] = {"item-of-tomorrow", "NEW"};
  stage.ExpectLog("Missing Config! item-of-tomorrow");
  OpenLot();
  Touch(Item("item-of-tomorrow"));
  stage.Pass(0.2);
  EXPECT_TRUE(LooksNormal(Item("item-of-tomorrow")));

  LotBox &back = *display->Boxes()[0], &front = *display->Boxes()[1];
  // z points to the back, so 2 less puts the second box before the first, and a tap at the first
  // one's middle meets it.
  front.GetObject().Position = back.GetObject().Position - Vector3{0, 0, 2};
  Touch(back);
  stage.Pass(0.2);
  EXPECT_TRUE(LooksNormal(back));
  EXPECT_FALSE(LooksNormal(front));
}

TEST_F(InspectTest, ReportsAFirstInspectionInTheTutorial) {
  OpenLot(0, Testing::MatchStage::MatchKind::Tutorial);
  TimeToTip(Item("item1201"), "$2");
  TimeToTip(Item("item1201"), "$2");
  EXPECT_EQ(CountEvents("FTUEAuct1_InspectTap"), 1);
}

TEST_F(InspectTest, CountsDownToZero) {
  OpenLot();
  const double duration = stage.GetService<GameConfigRepository>().GetConfig().InspectDuration / 1000.0;
  // About 2.6 seconds of the phase are gone when OpenLot returns.
  EXPECT_NEAR(std::stod(stage.TextOf("InspectCountdown")), duration - 2.6, 0.2);
  stage.Pass(duration, 0.1);
  EXPECT_EQ(stage.TextOf("InspectCountdown"), "0.0 s");
}

TEST_F(InspectTest, AnXRayLastsTenSecondsFromTheStartOfTheBiddingOrUntilItsBoxOpens) {
  OpenLot();
  LotBox& box = *display->Boxes()[0];
  stage.GetService<SignalDispatcher>().Dispatch(OnLotEffectSignal{.xray = {{"cardboard", "item102", 0}}});
  Touch(box);  // its scan, which the bidding cuts short, must leave the x-ray on
  EXPECT_FALSE(box.xRayEffect->IsOn());
  room.StartBidding();
  // 9.9 seconds after StartBidding is just inside the ten; the 0.7 passed below leads beyond them,
  // to 10.6.
  stage.Pass(9.9);
  EXPECT_TRUE(box.xRayEffect->IsOn());
  EXPECT_EQ(box.xRayEffect->item->Alpha, 1);
  EXPECT_EQ(box.xRayEffect->item->Style.picture->Key,
            stage.GetService<ItemRepository>().GetConfig("item102")->Thumbnail);
  EXPECT_FALSE(display->Boxes()[1]->xRayEffect->IsOn());
  stage.Pass(0.7);
  EXPECT_FALSE(box.xRayEffect->IsOn());

  box.ActivateXRay("item102");
  box.OpenBox(nullptr);
  stage.Pass(0.6);
  EXPECT_FALSE(box.xRayEffect->IsOn());
}

}  // namespace
}  // namespace Gavelon
