#include "game/pawnshop/haul/HaulController.h"

#include <gtest/gtest.h>

#include "engine/data/Format.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/pawnshop/haul/HaulRules.h"
#include "game/pawnshop/stock/Stacks.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

using LocalServices::Player;

TEST(HaulRules, TheSlotsPriceDoublesUpToItsMaximum) {
  const HaulConfig config{.SlotsAmount = 5, .UpgradeSlots = 2, .UpgradePrice = 10, .UpgradePriceMax = 100};
  const std::pair<int, int> cases[] = {{5, 10}, {7, 20}, {9, 40}, {11, 80}, {13, 100}, {5 + 2 * 5000, 100}};
  for (const auto& [slots, price] : cases) EXPECT_EQ(UpgradeSlotsPrice(config, slots), price) << slots;
  EXPECT_EQ(UpgradeSlotsPrice({.UpgradePrice = 10, .UpgradePriceMax = 100}, 7), 10) << "without a size of the upgrade";
}

class HaulControllerTest : public testing::Test {
 protected:
  HaulControllerTest() {
    stage.LoadConfiguration();
    stage.ChangePlayer([](Player& player) {
      player.storage = {{.itemId = "item101", .quantity = 9, .haulQuantity = 7, .state = "WORN"},
                        {.itemId = "item102", .quantity = 4, .state = "NEW"},
                        {.itemId = "item121", .quantity = 1, .haulQuantity = 1, .state = "OLD"}};
    });
  }
  std::string Stacks() {
    std::string text;
    for (const ItemData& stack : stage.Await(haul.FetchInventory()))
      text += Format("{0} {1}, ", stack.Id, stack.Amount);
    return text;
  }

  Testing::GameStage stage;
  HaulController& haul = stage.GetService<HaulController>();
};

TEST_F(HaulControllerTest, TheServerPaysWhatTheGameHasShown) {
  EXPECT_TRUE(stage.Await(haul.ShouldOpenHaul()));
  EXPECT_EQ(Stacks(), "item101 5, item101 2, item121 1, ");
  const int coins = stage.StoredPlayer().currencies.softCurrency;

  const auto stacks = stage.Await(haul.FetchInventory());
  const std::vector kept{stacks[0]}, sold{stacks[1], stacks[2]};
  const int shown = static_cast<int>(haul.SellModifier(true) * CalculatePrice(sold));
  EXPECT_EQ(shown, 2004) << "110% of 22 and 1800";
  const auto sale = stage.Await(haul.MoveItemsAndSellExcess(kept, sold, true));
  EXPECT_EQ(sale->Amount, shown);
  EXPECT_EQ(sale->Multiplier, 1.1);
  EXPECT_EQ(stage.StoredPlayer().currencies.softCurrency, coins + shown);
  EXPECT_EQ(stage.Events.back(),
            "haul_item_collected room_id=undefined slots_available=6 slots_used=1 items_rarity_available=(1,0,0) "
            "items_rarity_got=(1,0,0) automatic_sales_result=2004 automatic_bonus_result=547 slots_bought=0");
  EXPECT_FALSE(stage.Await(haul.ShouldOpenHaul()));
}

TEST_F(HaulControllerTest, AMoveIsRepeatedAndPaidOnce) {
  const int coins = stage.StoredPlayer().currencies.softCurrency;
  stage.Services.Add({.Path = "/haul/move-and-sell-excess-v2", .Times = 3, .Status = 503});
  stage.AllowLog("Error on request");
  stage.ExpectLog("[HaulModel] StatusCode=503");
  const auto stacks = stage.Await(haul.FetchInventory());
  EXPECT_FALSE(stage.Await(haul.MoveItemsAndSellExcess({}, stacks, false)));
  EXPECT_TRUE(stage.Await(haul.ShouldOpenHaul())) << "nothing is lost";

  stage.Services.Add({.Path = "/haul/move-and-sell-excess-v2", .Drop = true});
  const auto sale = stage.Await(haul.MoveItemsAndSellExcess({stacks[0]}, {stacks[1], stacks[2]}, false));
  EXPECT_EQ(sale->Amount, 1457);
  EXPECT_EQ(stage.StoredPlayer().currencies.softCurrency, coins + 1457);
  EXPECT_EQ(stage.Await(stage.GetService<CurrencyModel>().Get())->SoftCurrency, coins + 1457);
  EXPECT_EQ(stage.Http.Count("POST", "/haul/move-and-sell-excess-v2"), 5);
}

TEST_F(HaulControllerTest, TheNextLoadIsSoldAlsoWhenTheLastSaleGotNoAnswer) {
  stage.AllowLog("Error on request");
  stage.AllowLog("[HaulModel] StatusCode=");
  stage.Services.Add({.Path = "/haul/move-and-sell-excess-v2", .Times = 3, .Drop = true});
  EXPECT_FALSE(stage.Await(haul.MoveItemsAndSellExcess({}, stage.Await(haul.FetchInventory()), false)));
  stage.ChangePlayer([](Player& player) {
    player.storage = {{.itemId = "item103", .quantity = 1, .haulQuantity = 1, .state = "WORN"}};
  });
  EXPECT_TRUE(stage.Await(haul.MoveItemsAndSellExcess({}, stage.Await(haul.FetchInventory()), false)));
  EXPECT_FALSE(stage.Await(haul.ShouldOpenHaul()));
}

TEST_F(HaulControllerTest, WithoutItsFeatureOrItemsThereIsNoHaul) {
  stage.ChangePlayer([](Player& player) {
    for (auto& item : player.storage) item.haulQuantity = 0;
  });
  EXPECT_FALSE(stage.Await(haul.ShouldOpenHaul()));
  const int reads = stage.Http.Count("GET", "/me");
  stage.GetService<HaulRepository>().AddConfig({.HaulEnabled = false});
  EXPECT_FALSE(stage.Await(haul.ShouldOpenHaul()));
  EXPECT_EQ(stage.Http.Count("GET", "/me"), reads);
}

}  // namespace
}  // namespace Gavelon
