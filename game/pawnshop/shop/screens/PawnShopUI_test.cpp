#include "game/pawnshop/shop/screens/PawnShopUI.h"

#include <gtest/gtest.h>

#include "game/core/api/RequestSignals.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/pawnshop/shop/PawnShopSignals.h"
#include "game/pawnshop/shop/TestPawnShop.h"
#include "game/pawnshop/shop/screens/InventoryUI.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

using Lines = TestPawnShop::Lines;

class ShelvesTest : public testing::Test {
 protected:
  ShelvesTest() { stage.LoadConfiguration(); }

  void Open() {
    stage.Open(SceneNameConstants::PawnShopUI);
    stage.Pass(1);
  }
  // Chooses the first stacks of the picker, and puts them on sale.
  void Sell(int stacks) {
    stage.Pass(1);
    for (int i = 0; i < stacks; ++i) stage.Tap("Item " + std::to_string(i));
    stage.Tap("Sell");
    stage.Pass(1);
  }
  std::string Available() { return stage.TextOf("Available"); }

  Testing::GameStage stage;
  TestPawnShop& shop = TestPawnShop::Register();
};

TEST_F(ShelvesTest, FillFromTheTappedPlaceAndAroundTheEnd) {
  shop.Slots = 5;
  shop.MaxRentedSlots = 0;
  shop.AddTimer("item101", 2, 600);
  shop.AddTimer("item102", 1, 600);
  shop.Timers[0].SlotIndex = 1;
  shop.Timers[1].SlotIndex = 3;
  shop.Stock.Items = {{.Id = "item117", .Amount = 7, .HaulAmount = 2}, {.Id = "item101", .Amount = 3, .HaulAmount = 4}};
  Open();
  EXPECT_EQ(Available(), "2 / 5");
  EXPECT_EQ(stage.TextOf("Slot 1/Amount"), "x2");
  EXPECT_FALSE(stage.Find("Rent"));
  int signals = 0;
  const Subscription listening =
      stage.GetService<SignalDispatcher>().AddListener<OnPawnShopPawnItemsSignal>([&] { ++signals; });

  stage.Tap("Slot 1");  // it is taken
  stage.Pass(1);
  EXPECT_FALSE(stage.Find("Sell"));
  stage.Tap("Slot 2");
  Sell(3);
  EXPECT_EQ(shop.Take(), Lines({"pawn 2xitem117 2", "pawn 2xitem117 4", "pawn 1xitem117 0"}));
  EXPECT_EQ(signals, 1);
  EXPECT_EQ(Available(), "5 / 5");
  EXPECT_FALSE(stage.Find("OpenInventory")->IsInteractable());
}

TEST_F(ShelvesTest, AVideoRentsPlacesOfTheirOwnKind) {
  shop.Slots = 3;
  shop.RentedSlots = 1;
  Open();
  EXPECT_EQ(Available(), "0 / 4");
  EXPECT_FALSE(stage.Find("Slot 4"));
  EXPECT_GT(stage.Find("Slot 3")->Bounds().y, stage.Find("Slot 2")->Bounds().y - 1);
  EXPECT_LT(stage.Find("Slot 3")->Bounds().x, stage.Find("Slot 0")->Bounds().x);  // rented places come first

  EXPECT_TRUE(stage.Has("Ad: 1 extra shelf"));
  shop.EarnsAdReward = false;
  stage.Tap("Rent");
  stage.PassUntilShown("No luck");
  stage.Tap("Ok");
  stage.Pass(1);
  EXPECT_EQ(Available(), "0 / 4");

  shop.EarnsAdReward = true;
  stage.Tap("Rent");
  stage.PassUntilShown("More room!");
  stage.Tap("Ok");
  stage.Pass(1);
  EXPECT_EQ(Available(), "0 / 5");
  EXPECT_FALSE(stage.Find("Rent")->IsInteractable());
  EXPECT_TRUE(stage.Has("All extra shelves rented"));
  shop.Take();

  shop.Stock.Items = {{.Id = "item101", .Amount = 1}};
  stage.Tap("Slot 4");
  Sell(1);
  EXPECT_EQ(shop.Take(), Lines({"pawn 1xitem101 1004"}));
}

TEST_F(ShelvesTest, ASecondTapWhereThePickersButtonWasStartsNoVideo) {
  shop.Stock.Items = {{.Id = "item101", .Amount = 1}};
  Open();
  stage.Tap("Slot 1");
  stage.Pass(1);
  stage.Tap("Item 0");
  const Rect button = stage.Find("Sell")->ScreenBounds();
  for (int tap = 0; tap < 2; ++tap) {
    stage.TapAt({button.Center().x, button.y + button.height / 4});
    stage.Pass(0.7);
  }
  EXPECT_EQ(shop.Take(), Lines({"pawn 1xitem101 1"}));
  stage.Pass(0.7);
  stage.Tap("Rent");
  EXPECT_EQ(shop.Take(), Lines({"rent"}));
}

TEST_F(ShelvesTest, KeepThePlaceOfEveryTimerThatHasOne) {
  shop.Slots = 3;
  for (const auto& [item, code] : {std::pair("item101", 1004), {"an item of a newer version", 0}, {"item101", -1}}) {
    shop.AddTimer(item, 1, 600);
    shop.Timers.back().SlotIndex = code;
  }
  stage.ExpectLog("Invalid Item! an item of a newer version");
  stage.ExpectLog("Invalid Slot Index! -1");
  Open();
  EXPECT_EQ(Available(), "2 / 4");  // a rented place, although no more are rented, and a parcel
  EXPECT_TRUE(stage.Find("Slot 4/Picture"));
  EXPECT_FALSE(stage.Has("x1"));
}

TEST_F(ShelvesTest, TheNoticeOfABadConnectionGoesWithTheRetriesAndWithTheShelves) {
  Open();
  auto& signals = stage.GetService<SignalDispatcher>();
  const std::string notice = "Bad connection";
  signals.Dispatch<TryingToReconnectSignal>();
  EXPECT_TRUE(stage.Has(notice));
  signals.Dispatch(ReconnectionFinishedSignal{});
  EXPECT_FALSE(stage.Has(notice));

  signals.Dispatch<TryingToReconnectSignal>();
  stage.Tap("OpenInventory");
  stage.PassUntilShown("Your storage is empty");
  EXPECT_TRUE(stage.Has(notice));
  stage.PressBack();  // closes the picker
  stage.Pass(1);
  stage.PressBack();
  stage.Pass(1);
  EXPECT_FALSE(System<Scenes>().IsLoaded(SceneNameConstants::PawnShopUI));
  EXPECT_FALSE(stage.Has(notice));
}

TEST_F(ShelvesTest, TheTutorialSellsEverythingTheQuickestFirstAndLeavesByTheBackButton) {
  shop.IsTutorial = true;
  shop.MaxRentedSlots = 0;
  shop.Stock.Items = {{.Id = "item101", .Amount = 1}, {.Id = "item108", .Amount = 1}};  // 20 s and 45 s
  Open();
  stage.Tap("Slot 0");
  stage.Pass(1);
  stage.Tap("Item 0");
  EXPECT_FALSE(stage.Find("Sell")->IsInteractable());
  stage.Pass(1);
  stage.Tap("Item 0");  // can't be put back
  stage.PressBack();
  EXPECT_FALSE(stage.Find("Close"));
  stage.Tap("Item 1");
  stage.Tap("Sell");
  stage.Pass(1);
  EXPECT_EQ(shop.Take(), Lines({"pawn 1xitem101 0", "pawn 1xitem108 1"}));

  int backs = 0;
  const Subscription listening = stage.GetService<SignalDispatcher>().AddListener<PawnShopBackSignal>([&] { ++backs; });
  stage.PressBack();
  stage.Pass(1);
  EXPECT_EQ(backs, 0);
  stage.Tap("Back");
  stage.Pass(1);
  EXPECT_EQ(backs, 1);
  EXPECT_FALSE(System<Scenes>().IsLoaded(SceneNameConstants::PawnShopUI));
}

}  // namespace
}  // namespace Gavelon
