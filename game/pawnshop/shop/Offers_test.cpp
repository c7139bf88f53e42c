/*
 * Checks the arithmetic of offers, from the list price to the angle of the wheel. Only the first
 * test sets up a GameStage, for the prices of items; the others work on plain numbers.
 */
#include "game/pawnshop/shop/Offers.h"

#include <gtest/gtest.h>

#include "testing/GameStage.h"

namespace Gavelon {
namespace {

TEST(Offers, TheListPriceIsThatOfTheWholeStackInItsCondition) {
  Testing::GameStage stage;
  stage.LoadConfiguration();  // item102 costs 20
  const auto priceOf = [](ItemQualityState state, int quantity) {
    return ListPriceOf({.ItemId = "item102", .ItemState = state, .Quantity = quantity});
  };
  EXPECT_EQ(priceOf(ItemQualityState::WORN, 5), 100);
  EXPECT_LT(priceOf(ItemQualityState::OLD, 5), 100);
  EXPECT_GT(priceOf(ItemQualityState::NEW, 5), 100);
  // An unknown item is worth 0, the price for which ProfitPercent returns 0 instead of dividing.
  EXPECT_EQ(ListPriceOf({.ItemId = "unicorn", .Quantity = 5}), 0);
}

TEST(Offers, TheProfitIsRoundedTowardsZero) {
  // 302 and 298 are two thirds of a percent above and below 300. Both give 0, where rounding down
  // would make the second -1.
  for (const auto& [price, offer, percent] :
       std::initializer_list<std::tuple<int, int, int>>{{100, 125, 25},
                                                        {100, 90, -10},
                                                        {100, 100, 0},
                                                        {0, 50, 0},
                                                        {300, 302, 0},
                                                        {300, 298, 0},
                                                        {1, 2'000'000, 199999900}})
    EXPECT_EQ(ProfitPercent(price, offer), percent) << offer << " for " << price;
}

TEST(Offers, TheWheelStopsOnTheNearestSector) {
  const std::vector<int> values = SectorValues(100, {1.1f, 1.2f, 1.3f, 1.4f});
  EXPECT_EQ(values, std::vector({110, 121, 130, 140}));  // 1.2f * 100 lies just above 120
  // 135 is 5 away from both 130 and 140, so the earlier sector 2 wins. Offers beyond either end
  // get the sector at that end.
  for (const auto& [offer, sector] : {std::pair(130, 2), {120, 1}, {137, 3}, {112, 0}, {135, 2}, {9999, 3}, {-5, 0}})
    EXPECT_EQ(NearestSector(values, offer), sector) << offer;
  EXPECT_EQ(NearestSector({}, 100), -1);
  EXPECT_EQ(AngleOfSector(1), 135);
}

}  // namespace
}  // namespace Gavelon
