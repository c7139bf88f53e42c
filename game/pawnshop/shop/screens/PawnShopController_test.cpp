#include "game/pawnshop/shop/screens/PawnShopController.h"

#include <algorithm>
#include <gtest/gtest.h>

#include "engine/data/Format.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "game/ads/IAdsService.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/core/router/RouterService.h"
#include "game/pawnshop/shop/PawnShopModel.h"
#include "game/pawnshop/shop/screens/SlotButtonUI.h"
#include "testing/GameStage.h"
#include "vendors/ads/ScriptedAdNetwork.h"

namespace Gavelon {
namespace {

// The shelves with the real model, against the local services.
class PawnShopOnServer : public testing::Test {
 protected:
  PawnShopOnServer() {
    stage.ChangePlayer([](auto& player) {
      player.currencies.storageSlots = 5;
      player.storage = {{.itemId = "item117", .quantity = 7, .haulQuantity = 2, .state = "WORN"},  // stacks of 2
                        {.itemId = "item101", .quantity = 10, .state = "NEW"}};                    // stacks of 5
    });
    OpenShelves();
  }
  void OpenShelves() {
    stage.LoadConfiguration();
    stage.Await(stage.GetService<PawnShopModel>().Init());
    stage.Open(SceneNameConstants::PawnShopController);
    System<Scenes>().LoadAdditive(SceneNameConstants::PawnShopUI);
    stage.Pass(1);
  }
  // The picker lists the most valuable stacks first.
  void Sell(const std::string& slot, const std::vector<int>& stacks) {
    stage.Tap(slot);
    stage.Pass(1);
    for (const int index : stacks) stage.Tap("Item " + std::to_string(index));
    stage.Tap("Sell");
    stage.Pass(0.6);
  }
  // The number of pieces on each place, "-" for a free one.
  std::string Shelves() {
    std::string shelves;
    for (int i = 0; stage.Find(Format("Slot {0}", i)); ++i) {
      const auto& slot = stage.Get<SlotButtonUI>(Format("Slot {0}", i));
      const std::string& amount = slot.amountText->Text();
      shelves += slot.IsFree() ? "-" : amount.empty() ? "1" : amount.substr(1);
    }
    return shelves;
  }

  Testing::GameStage stage;
};

TEST_F(PawnShopOnServer, StacksStandWhereThePlayerHasPutThemAlsoAfterARestart) {
  Sell("Slot 1", {3});
  stage.Pass(2);
  Sell("Slot 3", {3});
  stage.Pass(2);
  EXPECT_EQ(Shelves(), "-5-5-");
  Sell("Slot 2", {0, 1, 2});  // 7 pieces, of which 2 are on the truck
  stage.Pass(2);
  EXPECT_EQ(Shelves(), "15252");
  stage.Restart();
  OpenShelves();
  EXPECT_EQ(Shelves(), "15252");
  EXPECT_EQ(stage.StoredPlayer().pawned.size(), 5);
}

TEST_F(PawnShopOnServer, AVideoRentsShelvesUntilTheyAreAllRented) {
  auto& network = Vendors::ScriptedAdNetwork::Current();
  network.Script = {.RewardAt = 0.1};
  stage.Services.Add({.Path = "/pawn/actions/rent-slot", .Times = 5, .Status = 503});
  stage.AllowLog("503");
  stage.Tap("Rent");
  stage.PassUntilShown("No luck", 30);
  stage.Tap("Ok");
  stage.Pass(1);
  EXPECT_EQ(stage.TextOf("Available"), "0 / 5");

  stage.Tap("Rent");
  stage.PassUntilShown("More room!");
  stage.PressBack();  // closes the popup, and only that
  stage.Pass(1);
  EXPECT_EQ(stage.TextOf("Available"), "0 / 9");
  EXPECT_FALSE(stage.Find("Rent")->IsInteractable());
  EXPECT_EQ(std::ranges::count_if(stage.Events, [](auto& event) { return event.contains("rent-temporary-slots"); }), 1);
  Sell("Slot 6", {0, 1});
  stage.Pass(2);
  EXPECT_EQ(Shelves(), "------22-");
}

TEST_F(PawnShopOnServer, ARentalDoesNotEndWithTheShelves) {
  Vendors::ScriptedAdNetwork::Current().Script = {.RewardAt = 0.1};
  stage.Tap("Rent");
  stage.PressBack();  // does nothing during the video
  stage.Pass(0.1);
  EXPECT_TRUE(stage.Find("Shelves")->IsInteractable());
  stage.Tap("Back");
  stage.Pass(4);
  EXPECT_FALSE(System<Scenes>().IsLoaded(SceneNameConstants::PawnShopUI));
  EXPECT_EQ(stage.StoredPlayer().currencies.storageSlotsTemporary, 4);
}

TEST_F(PawnShopOnServer, ARetriedRequestShowsTheNoticeUntilItSucceeds) {
  stage.Services.Add({.Path = "/pawn/multiple-v2", .Times = 4, .Status = 503});
  stage.AllowLog("503");
  Sell("Slot 0", {0});
  stage.PassUntilShown("Bad connection");
  stage.PassUntil([&] { return !stage.Has("Bad connection"); }, 30);
  EXPECT_EQ(stage.Http.Count("POST", "/pawn/multiple-v2"), 5);
  EXPECT_EQ(stage.StoredPlayer().pawned.size(), 1);
}

TEST_F(PawnShopOnServer, KilledBeforeTheAnswerEachStackGetsAShelfOfItsOwn) {
  Sell("Slot 4", {3});
  stage.Pass(2);
  stage.Services.Add({.Path = "/pawn/multiple-v2", .Delay = 5});
  Sell("Slot 2", {0, 1, 2});
  EXPECT_EQ(stage.StoredPlayer().pawned.size(), 4);
  stage.Kill();
  OpenShelves();
  EXPECT_EQ(stage.TextOf("Available"), "4 / 5");
  EXPECT_EQ(stage.TextOf("Slot 4/Amount"), "x5");
}

// The server doesn't say which stack lies on a rented shelf.
TEST_F(PawnShopOnServer, AfterAKillEveryFreePlaceStillTakesAStack) {
  stage.ChangePlayer([](auto& player) {
    player.currencies.storageSlots = 2;
    player.currencies.storageSlotsTemporary = 1;
  });
  stage.GetService<CurrencyModel>().InvalidateCache();
  OpenShelves();
  stage.Services.Add({.Path = "/pawn/multiple-v2", .Delay = 5});
  Sell("Slot 2", {0});
  stage.Kill();
  OpenShelves();
  EXPECT_EQ(Shelves(), "2--");
  Sell("Slot 2", {0});
  stage.Pass(2);

  // The sale takes the rented shelf with it, and the stack that lies there moves.
  stage.ChangePlayer([](auto& player) { player.pawned.front().ends = System<Clock>().UtcNow(); });
  const std::string id = stage.StoredPlayer().pawned.front().id;
  EXPECT_TRUE(stage.Await(stage.GetService<PawnShopModel>().ClaimSellV2(id)));
  OpenShelves();
  EXPECT_EQ(Shelves(), "2-");
  Sell("Slot 1", {0});
  stage.Pass(2);
  EXPECT_EQ(stage.StoredPlayer().pawned.size(), 2);
}

TEST_F(PawnShopOnServer, StacksKeepTheirPlacesAndLeaveTheStockBeforeTheServerAnswers) {
  stage.Services.Add({.Path = "/pawn/multiple-v2", .Times = 3, .Status = 503});
  stage.AllowLog("503");
  Sell("Slot 1", {0, 1});
  stage.Tap("Back");
  stage.Pass(0.5);
  System<Scenes>().LoadAdditive(SceneNameConstants::PawnShopUI);
  stage.Pass(0.5);
  EXPECT_EQ(Shelves(), "-22--");
  Sell("Slot 0", {0});
  stage.Pass(8);
  EXPECT_EQ(Shelves(), "122--");
  EXPECT_EQ(stage.StoredPlayer().pawned.size(), 3);
}

TEST_F(PawnShopOnServer, AStockThatCannotBeLoadedLeadsToTheRouter) {
  stage.GetService<SignalDispatcher>().Dispatch<InvalidateInventoryItems>();
  stage.Services.Add({.Path = "/me", .Times = 5, .Status = 503});
  stage.AllowLog("503");
  stage.Tap("OpenInventory");
  stage.PassUntil([] { return System<Scenes>().IsLoaded(RouterService::SceneName); }, 30);
}

TEST_F(PawnShopOnServer, TheControllerGoesWithItsScene) {
  auto& shop = stage.GetService<IPawnShopController>();
  EXPECT_TRUE(stage.Await(shop.CanShowTemporarySlotAd()));
  EXPECT_TRUE(shop.CanShowQueueHurryAd());
  Vendors::ScriptedAdNetwork::Current().Script = Vendors::AdScript{};  // closed early
  EXPECT_FALSE(stage.Await(shop.ShowQueueHurryAd()));
  stage.Open(SceneNameConstants::PopupAdFailure);
  EXPECT_EQ(GameServices::FindService<IPawnShopController>(), nullptr);
}

}  // namespace
}  // namespace Gavelon
