#include "game/pawnshop/tutorial/OfflinePawnShopModel.h"

#include <gtest/gtest.h>

#include "framework/core/signals/SignalBoard.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/pawnshop/tutorial/OfflineInventoryModel.h"
#include "game/pawnshop/tutorial/PawnShopTutorialSignals.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

struct OfflinePawnShop : testing::Test {
  OfflinePawnShop() { stage.LoadConfiguration(); }

  // Whether the last sale has left nothing in stock.
  bool IsSoldOut() const {
    return stage.GetService<SignalBoard>().Look<OnPawnShopSellItemSignal>()->AllRepositoryItems;
  }

  Testing::GameStage stage;
  OfflineInventoryModel stock{{{.itemId = "item317", .quantity = 2}, {.itemId = "item101", .quantity = 1}}};
  OfflinePawnShopModel shop{stage.GetService<SignalDispatcher>(), stock};
};

TEST_F(OfflinePawnShop, ASaleFindsItsCustomerAtOnceAndPaysNothing) {
  EXPECT_EQ(stage.Await(stock.GetInventoryItems()).size(), 3);
  shop.PawnItems({{.Id = "item317", .Quantity = 1, .SlotIndex = 2}});
  const auto sold = shop.GetTimerById("timer_1");
  ASSERT_TRUE(sold);
  EXPECT_EQ(sold->OfferValue, 120);
  EXPECT_EQ(sold->SlotIndex, 2);
  EXPECT_EQ(stock.InventoryItemCount(), 2);
  EXPECT_FALSE(IsSoldOut());
  stage.Pass(0.1);
  EXPECT_TRUE(stage.Await(shop.HasFinishedTimers()));
  EXPECT_TRUE(stage.Await(shop.CanSellItems()));

  EXPECT_TRUE(stage.Await(shop.GetPawnShop()).pawnshop.itemStatusesQueue.empty());
  const auto hurried = stage.Await(shop.HurryQueueTimer([] -> Task<bool> { co_return true; }()));
  EXPECT_EQ(hurried->pawnshop.itemStatusesQueue, std::vector<std::string>{"timer_1"});

  for (int spin = 0; spin < 2; ++spin) EXPECT_EQ(stage.Await(shop.RenewOfferV2("timer_1"))->OfferValue, 165);
  EXPECT_FALSE(stage.Await(shop.HasFinishedTimers()));
  EXPECT_EQ(stage.Await(shop.ClaimSellV2("timer_1"))->rankProgression.trophiesEarned, 0);
  EXPECT_THROW(shop.RefuseOffer("timer_1"), std::logic_error);
}

// No screen needs these.
TEST_F(OfflinePawnShop, OlderSalesWaitForTheirCustomersAndPayTheListPrice) {
  auto& balances = stage.GetService<CurrencyModel>();
  balances.SwitchToOfflineDao();
  shop.PutItemsOnSale({{.Id = "item317", .Quantity = 1}, {.Id = "item101", .Quantity = 1}});
  shop.SellItem("item317", 3, ItemQualityState::WORN);
  EXPECT_TRUE(IsSoldOut());
  EXPECT_EQ(shop.GetTimerById("timer_1")->OfferValue, 172);
  stage.Pass(0.1);
  EXPECT_EQ(shop.ClaimAllItems(), std::vector<std::string>{"timer_3"});
  shop.HurryTimers();
  shop.RequestVIPOffer("timer_1");
  EXPECT_EQ(shop.GetTimerById("timer_1")->OfferValue, 180);
  shop.ClaimSell("timer_1");
  EXPECT_EQ(stage.Await(balances.Get())->SoftCurrency, 300);
  EXPECT_EQ(shop.ClaimAllItems(), std::vector<std::string>{"timer_2"});
}

}  // namespace
}  // namespace Gavelon
