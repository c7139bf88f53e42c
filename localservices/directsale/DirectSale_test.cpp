#include <gtest/gtest.h>

#include "engine/data/Format.h"
#include "localservices/TestPlayer.h"

namespace LocalServices {
namespace {

// A player with 2000 coins, and twelve toasters at 11 coins, of which ten are still on the truck.
struct DirectSaleTest : testing::Test {
  DirectSaleTest() {
    services.Transact("a match", [&](const Transaction& all) {
      all.Players.Get(player.Id).storage = {{.itemId = "item101", .quantity = 12, .haulQuantity = 10, .state = "OLD"}};
    });
  }
  const JsonDocument& Sell(int quantity, std::string_view receipt, std::string_view product = "pawnshop-sell-items",
                           std::string_view item = "item101") {
    const std::string purchase = JsonObject("store", "google", "storeItemId", product, "receipt", receipt);
    const std::string stack = JsonObject("itemId", item, "quantity", quantity, "state", "OLD");
    return player.Post("/pawn/actions/direct-sale", "{\"purchase\": " + purchase + ",\"items\": [" + stack + "] }");
  }
  // Pieces, those on the truck, coins and trophies.
  static std::string StateIn(const JsonDocument& response) {
    const JsonNode item = response["storage"][0], balances = response["currencies"];
    return Format("{0} {1} {2} {3}", item["quantity"].Int(), item["haulQuantity"].Int(), balances["softCurrency"].Int(),
                  balances["trophies"].Int());
  }

  Services services{{}};
  TestPlayer player{services};
};

TEST_F(DirectSaleTest, PaysTheBonusOnListPricesAndSellsOnceForAReceipt) {
  EXPECT_EQ(StateIn(player.Get("/me")), "12 10 2000 20");
  const JsonDocument sold = Sell(5, "r1");
  EXPECT_EQ(StateIn(sold), "7 7 2220 25");  // 5 x 11 x 4
  EXPECT_EQ(sold["rankProgression"]["trophiesEarned"].Int(), 5);
  const JsonDocument again = Sell(3, "r1");
  EXPECT_EQ(player.Status, 200);
  EXPECT_EQ(StateIn(again), "7 7 2220 25");
  EXPECT_EQ(StateIn(Sell(1, "r2")), "6 6 2264 26");
}

TEST_F(DirectSaleTest, RefusesOtherReceiptsAndBatchesWithoutUsingThem) {
  const struct {
    int Quantity;
    const char *Receipt, *Product, *Item, *Error;
  } cases[] = {{1, "", "pawnshop-sell-items", "item101", "errors/42257"},
               {1, "r", "gems1", "item101", "errors/42257"},
               {0, "r", "pawnshop-sell-items", "item101", "errors/42200"},
               {11, "r", "pawnshop-sell-items", "item101", "errors/42200"},
               {1, "r", "pawnshop-sell-items", "item102", "errors/42200"}};
  for (const auto& [quantity, receipt, product, item, error] : cases)
    EXPECT_EQ(Sell(quantity, receipt, product, item)["type"].Text(), error) << quantity << receipt << product << item;
  EXPECT_EQ(StateIn(player.Get("/me")), "12 10 2000 20");
  EXPECT_EQ(StateIn(Sell(10, "r")), "2 2 2440 30");
}

}  // namespace
}  // namespace LocalServices
