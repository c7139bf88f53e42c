#include "game/core/items/ItemPriceCalculator.h"

#include <gtest/gtest.h>

#include "engine/data/Format.h"
#include "framework/core/signals/GameServices.h"
#include "game/core/config/GameConfig.h"
#include "game/core/config/RarityConfig.h"
#include "game/core/items/ItemConfig.h"
#include "testing/GameStage.h"

namespace Gavelon {

using enum ItemQualityState;

struct ItemPriceTest : testing::Test {
  Testing::GameStage stage;
  ItemPriceCalculator calculator;

  ItemPriceTest() {
    GameServices::GetService<RarityRepository>().AddConfig(
        {.id = "Rare", .sellTrophies = 5, .sellTrophiesProfitByPct = 2});
  }

  void Price(const char* price) {
    const JsonDocument item(Format(R"({"id": "sofa", "rarity": "Rare", "archive": "Sofa", "price": "{0}"})", price));
    ItemConfig config;
    config.Init(item.Root());
    GameServices::GetService<ItemRepository>().AddConfig(std::move(config));
  }
};

TEST_F(ItemPriceTest, DependsOnTheCondition) {
  const struct {
    const char* price;
    ItemQualityState state;
    double modifier;
    int worth;
  } cases[] = {
      {"100", NEW, 1.25, 125},
      {"100", OLD, 0.57, 56},
      {"199.99", WORN, 1.5, 199},
      {"199.99", NEW, 1.5, 298},
  };
  for (const auto& [price, state, modifier, worth] : cases) {
    Price(price);
    GameServices::GetService<GameConfigRepository>().AddConfig(
        {.OldPriceModifier = modifier, .NewPriceModifier = modifier});
    EXPECT_EQ(calculator.CalculateItemPrice("sofa", state), worth) << price << " * " << modifier;
  }
  EXPECT_EQ(calculator.CalculateItemPrice("unknown", WORN), 0);

  calculator.SwitchToOfflineDao([](std::string_view, ItemQualityState state) { return state == OLD ? 40 : 0; });
  EXPECT_EQ(calculator.CalculateItemPrice("sofa", OLD), 40);
  calculator.SwitchToOnlineDao();
  EXPECT_EQ(calculator.CalculateItemPrice("sofa", WORN), 199);
}

TEST_F(ItemPriceTest, TrophiesFollowTheProfit) {
  const struct {
    const char* price;
    int offer;
    int trophies;
  } cases[] = {
      {"100", 150, 105}, {"100", 80, -35}, {"200", 99, -95}, {"0", 99, 5}, {"30000000", 90'000'000, 405},
  };
  for (const auto& [price, offer, trophies] : cases) {
    Price(price);
    EXPECT_EQ(calculator.CalculateItemTrophies("sofa", offer), trophies) << price << " sold for " << offer;
  }
  EXPECT_EQ(calculator.CalculateItemTrophies("unknown", 100), 0);
}

}  // namespace Gavelon
