#include "game/pawnshop/stock/screens/MoneyStacks.h"

#include <gtest/gtest.h>

#include "testing/Stage.h"

namespace Gavelon {
namespace {

using Counts = std::vector<int>;

TEST(MoneyStacks, StandForAnAmount) {
  for (const auto& [money, bundles] : {std::pair(-5, 0), {0, 0}, {1, 1}, {625, 5}, {626, 6}, {700, 6}})
    EXPECT_EQ(BundleCountOf(money), bundles) << money;
  EXPECT_EQ(PilesOf(6, {2, 3, 1}), (Counts{0, 0, 1, 1, 1, 2}));
  EXPECT_EQ(PilesOf(1, {1, 1, 1}), Counts{0});
  EXPECT_EQ(CountByValue(700, {50, 500, 100}), (Counts{1, 2, 0}));
}

TEST(MoneyStacks, FlyInAndLeave) {
  Testing::Stage stage;
  System<Scenes>().Register("Vault", [](Object& root) { AddMoneyStacks(AddBackground(root)); });
  stage.Open("Vault");
  EXPECT_FALSE(stage.Has("$"));
  System<Scenes>().FindFirst<MoneyStacksCanvasController>()->ResetMoney(700);
  stage.PassUntilShown("$ 700", 1);
  EXPECT_TRUE(stage.Find("Bundle"));
  stage.Pass(2);
  EXPECT_FALSE(stage.Has("$"));
  EXPECT_EQ(stage.Get<Image>("Bundle").Alpha, 0);
}

}  // namespace
}  // namespace Gavelon
