#include "game/characters/powers/PowerModel.h"

#include <gtest/gtest.h>

#include "game/core/currencies/CurrencyModel.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

using enum PowerPurchaseError;

class PowerModelTest : public testing::Test {
 protected:
  PowerModelTest() { stage.LoadConfiguration(); }
  int Purchases() const { return stage.Http.Count("POST", "/powers/purchase-power"); }

  Testing::GameStage stage;
  PowerModel& powers = stage.GetService<PowerModel>();
};

TEST_F(PowerModelTest, ThirtyGemsBuyTwoPacksOfCalculators) {
  EXPECT_EQ(powers.GetPowerPrice("calculator"), 12);
  EXPECT_EQ(powers.GetPowerPurchaseAmount("calculator"), 3);
  for (const auto expected : {NoError, NoError, NotEnoughCurrency})
    EXPECT_EQ(stage.Await(powers.PurchasePower("calculator")), expected);
  EXPECT_EQ(Purchases(), 3);
  EXPECT_EQ(stage.Await(powers.GetUserPowerAmount("calculator")), 9);
  EXPECT_EQ(stage.Await(powers.GetUserPowerAmount("stop")), 3);
  EXPECT_EQ(stage.Await(stage.GetService<CurrencyModel>().Get())->HardCurrency, 6);
  EXPECT_EQ(stage.Http.Count("GET", "/me"), 0) << "the balances came with the responses";
}

TEST_F(PowerModelTest, AnyOtherFailureIsUnknown) {
  EXPECT_EQ(stage.Await(powers.PurchasePower("teleport")), Unknown);
  EXPECT_TRUE(stage.Log().back().contains(R"([PowerModel] StatusCode=404 {"type":"errors/40400")"));
  EXPECT_EQ(Purchases(), 1);
  stage.Services.Add({.Path = "/purchase-power", .Times = 4, .Status = 503});
  for (int i = 0; i < 2; ++i) stage.ExpectLog("Error on request");
  EXPECT_EQ(stage.Await(powers.PurchasePower("stop")), Unknown);
  EXPECT_EQ(Purchases(), 4);
  EXPECT_EQ(stage.StoredPlayer().currencies.hardCurrency, 30);
}

}  // namespace
}  // namespace Gavelon
