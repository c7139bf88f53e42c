#include <gtest/gtest.h>
#include <set>

#include "engine/core/Scenes.h"
#include "engine/data/Format.h"
#include "engine/ui/Button.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/persistence/SQLDatabase.h"
#include "framework/services/identity/IAuthProvider.h"
#include "framework/services/shop/KvShop.h"
#include "framework/services/shop/ShopManager.h"
#include "game/core/api/GameApiClient.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/core/popups/screens/BasicPopup.h"
#include "game/pawnshop/directsale/DirectSaleBatch.h"
#include "game/pawnshop/directsale/DirectSaleModel.h"
#include "game/pawnshop/shop/TestPawnShop.h"
#include "game/progression/milestones/MilestoneProgressionModel.h"
#include "game/store/StoreController.h"
#include "testing/GameStage.h"
#include "vendors/billing/ScriptedBilling.h"

namespace Gavelon {
namespace {

using LocalServices::Trouble;
using Vendors::ScriptedBilling;
using Outcome = ScriptedBilling::Outcome;

TEST(DirectSaleBatch, HoldsTheMostValuablePieces) {
  ItemRepository items;
  for (const auto& [id, price] :
       std::initializer_list<std::pair<const char*, int>>{{"lamp", 100}, {"cup", 20}, {"vase", 300}})
    items.AddConfig({.Id = id, .Price = price});
  const std::vector<ItemData> stock = {
      {"lamp", 5}, {"cup", 8, 0, ItemQualityState::NEW}, {"vase", 3, 0, ItemQualityState::OLD}, {"unknown", 9}};
  const struct {
    int Pieces;
    double Factor;
    const char* Items;
    int Value, Profit;
  } cases[] = {{10, 1.25, "3 vase OLD, 5 lamp WORN, 2 cup NEW, ", 1440, 1800},
               {2, 1, "2 vase OLD, ", 600, 600},
               {99, 1.2, "3 vase OLD, 5 lamp WORN, 8 cup NEW, ", 1560, 1872}};
  for (const auto& [pieces, factor, wanted, value, profit] : cases) {
    GameConfig config;
    config.PawnDirectSaleMaxAmount = pieces;
    config.PawnDirectSaleModifier = factor;
    const DirectSaleBatch batch = ChooseDirectSaleBatch(stock, items, config);
    std::string text;
    for (const ItemMove& stack : batch.Items)
      text += Format("{0} {1} {2}, ", stack.quantity, stack.itemId, stack.state);
    EXPECT_EQ(text, wanted);
    EXPECT_EQ(batch.Value, value);
    EXPECT_EQ(batch.Profit, profit);
  }
}

// A player without coins, whose ten best pieces are worth 1490 coins. The direct sale pays 5960 for them.
class DirectSale : public testing::Test {
 protected:
  DirectSale() {
    Play();
    Restock();
  }

  void Play() {
    stage.LoadConfiguration();
    stage.PassUntil([] { return KvShop::Shop().IsInitialized(); });
  }
  void Restock() {
    stage.ChangePlayer([](auto& player) {
      player.currencies.softCurrency = 0;
      player.currencies.trophies = 20;  // a new rank would bring coins
      player.storage = {{.itemId = "item105", .quantity = 5, .state = "WORN"},
                        {.itemId = "item102", .quantity = 8, .state = "NEW"},
                        {.itemId = "item113", .quantity = 3, .state = "OLD"},
                        {.itemId = "item1201", .quantity = 1, .state = "OLD"},
                        {.itemId = "item1202", .quantity = 1, .state = "OLD"},
                        {.itemId = "item1202", .quantity = 9, .haulQuantity = 9, .state = "NEW"}};  // on the truck
      for (const char* state : {"OLD", "WORN", "NEW"})
        for (const char* junk : {"item1203", "item1204", "item1205", "item1206", "item1207"})
          player.storage.push_back({.itemId = junk, .quantity = 1, .state = state});
    });
    stage.GetService<SignalDispatcher>().Dispatch<InvalidateInventoryItems>();
    stage.GetService<CurrencyModel>().InvalidateCache();
  }
  void OpenPopup() {
    if (!IsOpen(SceneNameConstants::PawnShopController)) stage.Open(SceneNameConstants::PawnShopController);
    ShowPopup(SceneNameConstants::SellItemsIAPSceneUI);
    stage.PassUntil([&] { return stage.Find("Buy") != nullptr; });
    stage.Pass(1.2);
  }
  static ScriptedBilling& AppStore() { return ScriptedBilling::Current(); }
  static bool IsOpen(const char* scene) { return System<Scenes>().IsLoaded(scene); }
  void PassUntilClosed() {
    stage.PassUntil([] { return !IsOpen(SceneNameConstants::SellItemsIAPSceneUI); });
  }
  static std::size_t Rows() { return GameServices::GetService<SQLDatabase>().GetTable<PendingDelivery>().size(); }
  int Coins() { return stage.StoredPlayer().currencies.softCurrency; }
  int Requests() { return stage.Http.Count("POST", "/pawn/actions/direct-sale"); }

  Testing::GameStage stage;
};

TEST_F(DirectSale, ShowsTheHigherSumAndPaysIt) {
  int earned = 0;
  const auto listening = stage.GetService<SignalDispatcher>().AddListener<SellItemsIapFinishedSignal>(
      [&](const auto& sale) { earned = sale.softCurrency; });
  stage.Open(SceneNameConstants::PawnShopController);
  stage.Await(System<Scenes>().LoadAdditive(SceneNameConstants::PawnShopLobby));
  stage.PassUntil([&] { return stage.Find("DirectSale")->IsInteractable(); });
  stage.Tap("DirectSale");
  stage.PassUntilShown("5960");
  stage.Pass(0.5);
  EXPECT_EQ(stage.TextOf("Value"), "1490");
  EXPECT_EQ(stage.TextOf("Profit"), "5960");
  EXPECT_TRUE(stage.Has("Sell up to 10 pieces at once, 300% above list price."));
  EXPECT_EQ(stage.TextOf("Buy"), "$0.99");

  stage.Tap("Buy");
  stage.PassUntilShown("No money is taken");
  stage.Pass(0.4);
  stage.ExpectLog("[SellItemsIapUI] Could not purchase IAP product $pawnshop-sell-items. result=IapError");
  stage.Tap("Cancel");
  stage.PassUntil([] { return IsOpen(SceneNameConstants::PopupStoreFail); });
  stage.Pass(0.5);
  stage.Tap("Ok");
  stage.PassUntil([] { return !IsOpen(SceneNameConstants::PopupStoreFail); });
  EXPECT_EQ(Coins(), 0);

  stage.Pass(1);
  stage.Tap("Buy");
  stage.PassUntilShown("No money is taken");
  stage.Pass(0.4);
  stage.Tap("Pay");
  PassUntilClosed();
  EXPECT_EQ(Coins(), 5960);
  EXPECT_EQ(earned, 5960);
  EXPECT_TRUE(std::ranges::any_of(stage.Events, [](const std::string& event) {
    return event.contains(" credit_delta=5960 ") && event.ends_with("=PawnShopSellItemsIAPOffer");
  }));
  EXPECT_FALSE(stage.Find("DirectSale")->IsInteractable());
  EXPECT_TRUE(stage.Has("or more kinds of items"));
  stage.PassUntilShown("$ 5960");
  EXPECT_EQ(stage.StoredPlayer().storage.at(0).quantity, 6);
  EXPECT_EQ(Rows(), 0u);
  Restock();
  stage.PassUntil([&] { return stage.Find("DirectSale")->IsInteractable(); });
}

TEST_F(DirectSale, APaymentThatHasNotSoldYetIsUsedByTheNextTap) {
  AppStore().NextOutcome = Outcome::Pay;
  stage.Services.Add({.Path = "/direct-sale", .Times = 3, .Status = 503});
  for (const char* line : {"retrying", "retrying", "DirectSale StatusCode=503", "result=Error"}) stage.ExpectLog(line);
  OpenPopup();
  stage.Tap("Buy");
  stage.PassUntil([] { return IsOpen(SceneNameConstants::PopupStoreFail); });
  stage.Pass(0.5);
  stage.Tap("Ok");
  stage.PassUntilShown("You have already paid");
  EXPECT_EQ(Rows(), 1u);

  AppStore().NextOutcome = Outcome::Decline;  // a second payment would fail
  stage.Pass(0.5);
  stage.Tap("Buy");
  PassUntilClosed();
  EXPECT_EQ(Coins(), 5960);
  EXPECT_EQ(Rows(), 0u);
}

TEST_F(DirectSale, SellsOnceWhenTheResponsesAreLost) {
  AppStore().NextOutcome = Outcome::Pay;
  stage.Services.Add({.Path = "/direct-sale", .Times = 3, .Drop = true});
  for (const char* line : {"retrying", "retrying", "DirectSale StatusCode=0", "result=Error"}) stage.ExpectLog(line);
  OpenPopup();
  stage.Tap("Buy");
  stage.PassUntil([] { return IsOpen(SceneNameConstants::PopupStoreFail); });
  EXPECT_EQ(Coins(), 5960);
  stage.Pass(0.5);
  stage.Tap("Ok");
  stage.PassUntilShown("You have already paid");
  stage.Pass(0.5);
  EXPECT_EQ(stage.TextOf("Profit"), "5960") << "nothing else is promised for this payment";

  // The first response comes now. The player has earned more since, in a match for example.
  int earned = 0;
  const auto listening = stage.GetService<SignalDispatcher>().AddListener<SellItemsIapFinishedSignal>(
      [&](const auto& sale) { earned = sale.softCurrency; });
  stage.Credit("softCurrency", 500);
  stage.Tap("Buy");
  PassUntilClosed();
  EXPECT_EQ(earned, 5960);
  EXPECT_EQ(stage.Await(stage.GetService<CurrencyModel>().Get())->SoftCurrency, 6460);
  EXPECT_EQ(Coins(), 6460);
  EXPECT_EQ(Rows(), 0u);
}

TEST_F(DirectSale, OffersNothingThatIsOnItsWayToAShelf) {
  stage.Open(SceneNameConstants::PawnShopController);
  stage.Services.Add({.Path = "/pawn/multiple-v2", .Delay = 5});
  stage.GetService<IPawnShopModel>().PawnItems({{.Id = "item105", .Quantity = 5}});
  OpenPopup();
  EXPECT_FALSE(stage.Find("item105"));
  EXPECT_TRUE(stage.Find("item113"));
}

TEST_F(DirectSale, APaymentForPiecesThatAreGoneWaitsForAnotherBatch) {
  AppStore().NextOutcome = Outcome::Pay;
  OpenPopup();
  stage.ChangePlayer([](auto& player) { player.storage.erase(player.storage.begin()); });
  for (const char* line : {"DirectSale StatusCode=422", "result=Error"}) stage.ExpectLog(line);
  stage.Tap("Buy");
  stage.PassUntil([] { return IsOpen(SceneNameConstants::PopupStoreFail); });
  stage.Await(stage.GetService<StoreController>().SendPendingDeliveries());
  EXPECT_EQ(Coins(), 0) << "nothing is sold unseen";
  stage.Pass(0.5);
  stage.Tap("Ok");
  stage.PassUntilShown("You have already paid");
  stage.Pass(1.2);
  EXPECT_EQ(stage.TextOf("Profit"), "4160");

  AppStore().NextOutcome = Outcome::Decline;
  stage.Tap("Buy");
  PassUntilClosed();
  EXPECT_EQ(Coins(), 4160);
  EXPECT_EQ(Rows(), 0u);
}

TEST_F(DirectSale, OnlyARefusedReceiptEndsThePayment) {
  const struct {
    const char* Trouble;
    PurchaseCompleteResult Result;
    std::size_t Rows;
  } cases[] = {{R"(status=422 body={"type":"errors/42257"})", PurchaseCompleteResult::InvalidReceipt, 0},
               {R"(status=422 body={"type":"errors/42260"})", PurchaseCompleteResult::InvalidReceipt, 0},
               {"status=403 body=<html>errors/42257</html>", PurchaseCompleteResult::Error, 1},
               {"status=200 body={}", PurchaseCompleteResult::Error, 1}};
  AppStore().NextOutcome = Outcome::Pay;
  stage.AllowLog("Could not parse storage json");
  for (const auto& [trouble, result, rows] : cases) {
    SCOPED_TRACE(trouble);
    stage.Services.Add(LocalServices::ParseTrouble(std::string("/direct-sale times=1 ") + trouble));
    stage.ExpectLog("[PawnShopModel] DirectSale");
    const std::vector<ItemMove> batch = {{"item113", 1, "OLD"}};
    EXPECT_EQ(stage.Await(stage.GetService<DirectSaleModel>().Buy(batch)), result);
    EXPECT_EQ(Rows(), rows);
    stage.Await(stage.GetService<StoreController>().SendPendingDeliveries());
    EXPECT_EQ(Rows(), 0u);
  }
  EXPECT_EQ(Coins(), 2 * 1200);
}

TEST_F(DirectSale, SellsAfterThePopupHasBeenClosedAndOnlyWhatCanBeSold) {
  AppStore().NextOutcome = Outcome::Pay;
  AppStore().OutcomeDelay = 2;
  OpenPopup();
  stage.Tap("Buy");
  stage.Pass(0.5);
  stage.Tap("Close");
  PassUntilClosed();
  EXPECT_EQ(Coins(), 0);
  stage.PassUntil([&] { return Coins() == 5960; });
  stage.Pass(0.5);
  const auto late = stage.GetService<StoreController>().TakeLateResult();
  EXPECT_TRUE(late && late->IsDirectSale) << "the lobby shows it";

  stage.ChangePlayer([](auto& player) { player.storage.clear(); });
  stage.GetService<SignalDispatcher>().Dispatch<InvalidateInventoryItems>();
  OpenPopup();
  EXPECT_FALSE(stage.Find("Buy")->IsInteractable());
  stage.PressBack();
  PassUntilClosed();

  Restock();
  TestPawnShop::Register().IsTutorial = true;
  ShowPopup(SceneNameConstants::SellItemsIAPSceneUI);
  stage.PassUntil([&] { return stage.Find("Buy") != nullptr; });
  stage.Pass(1);
  EXPECT_FALSE(stage.Find("Buy")->IsInteractable());
}

// The app store answers after the game has given up, and the popup is open again.
TEST_F(DirectSale, ALateSaleClosesThePopupThatStillOffersItsBatch) {
  AppStore().NextOutcome = Outcome::Pay;
  AppStore().OutcomeDelay = 70;
  for (const char* line : {"lock purchase timeout ...", "result=IapError"}) stage.ExpectLog(line);
  OpenPopup();
  stage.Tap("Buy");
  stage.Pass(62, 1);
  stage.Pass(0.5);
  stage.Tap("Ok");
  stage.PassUntil([] { return !IsOpen(SceneNameConstants::PopupStoreFail); });
  EXPECT_EQ(stage.TextOf("Profit"), "5960");
  PassUntilClosed();
  EXPECT_EQ(Coins(), 5960);
}

TEST_F(DirectSale, APaymentStaysWithThePlayerWhoHasPaid) {
  OpenPopup();
  stage.Tap("Buy");
  stage.PassUntilShown("No money is taken");
  const std::string payer = GameApiClient::SignedInUser();
  KvApp::Auth().LogoutGameUser();
  stage.Await(KvApp::Auth().LoginWithInstallation());
  stage.Await(stage.GetService<GameApiClient>().PostProfileInfo("Other", "default"));
  Restock();
  stage.ExpectLog("result=Error");
  stage.Pass(0.4);
  stage.Tap("Pay");
  stage.Pass(3);
  EXPECT_EQ(Coins(), 0);
  const auto rows = GameServices::GetService<SQLDatabase>().GetTable<PendingDelivery>();
  ASSERT_EQ(rows.size(), 1u);
  EXPECT_EQ(rows[0].GameUserId, payer);
  EXPECT_FALSE(stage.GetService<DirectSaleModel>().HasPaid());
}

TEST_F(DirectSale, AnotherPlayerWhoLogsInDuringASaleHearsNothingOfIt) {
  AppStore().NextOutcome = Outcome::Pay;
  int sales = 0;
  const auto listening =
      stage.GetService<SignalDispatcher>().AddListener<SellItemsIapFinishedSignal>([&](const auto&) { ++sales; });
  stage.Services.Add({.Path = "/me", .Times = Trouble::Always, .Delay = 3});
  stage.GetService<DirectSaleModel>().Buy({{"item113", 1, "OLD"}});
  stage.PassUntil([&] { return Coins() > 0; });
  stage.GetService<CurrencyModel>().InvalidateCache();
  stage.Pass(0.3);
  KvApp::Auth().LogoutGameUser();
  stage.Await(KvApp::Auth().LoginWithInstallation());
  stage.Pass(10, 0.1);
  EXPECT_EQ(sales, 0);
  EXPECT_EQ(Rows(), 1u);
}

TEST_F(DirectSale, AKillInAnyFrameSellsOnce) {
  stage.Http.Latency = 0.02;
  stage.Services.Add({.Path = "/direct-sale", .Times = Trouble::Always, .Delay = 0.04});
  std::set<std::string> states;
  for (int frames = 0, isOver = false; !isOver; ++frames) {
    SCOPED_TRACE(frames);
    Restock();
    OpenPopup();
    stage.Tap("Buy");
    stage.PassUntilShown("No money is taken");
    stage.Pass(0.4);
    stage.Get<Button>("Pay").Click();
    for (int frame = 0; frame < frames; ++frame) stage.Pass(1.0 / 60);
    isOver = Coins() > 0 && Rows() == 0;
    states.insert(Format("unfinished={0} rows={1} coins={2}", AppStore().UnfinishedPayments().size(), Rows(), Coins()));

    stage.Kill();
    Play();
    stage.Await(stage.GetService<StoreController>().SendPendingDeliveries());
    auto& milestones = stage.GetService<MilestoneProgressionModel>();
    ASSERT_EQ(milestones.GetNewTrophies(), stage.StoredPlayer().currencies.trophies - 20);
    milestones.ConsumeTrophies();
    ASSERT_EQ(Coins(), 5960);
    ASSERT_EQ(Rows() + AppStore().UnfinishedPayments().size(), 0u);
  }
  for (const char* state : {"unfinished=1 rows=0 coins=0", "unfinished=0 rows=1 coins=0",
                            "unfinished=0 rows=1 coins=5960", "unfinished=0 rows=0 coins=5960"})
    EXPECT_TRUE(states.contains(state)) << state;
}

}  // namespace
}  // namespace Gavelon
