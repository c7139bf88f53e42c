#include "game/auction/results/screens/ProfitCounter.h"

#include <gtest/gtest.h>

#include "testing/GameStage.h"

using namespace Gavelon;

namespace {

Object& NewScreen() { return System<Scenes>().CreateObject("Screen"); }

// The digits that have stopped, from the left; "*" for one that spins.
std::string Reels(const ProfitCounter& counter) {
  std::string shown;
  for (const auto& slot : counter.NumberSlots)
    if (slot->digit->IsActive()) shown.insert(0, slot->animator->State() == "Spin" ? "*" : slot->digit->Text());
  return (counter.minusSign->IsActive() ? "-" : "") + shown;
}

Color ColorOf(const ProfitCounter& counter) { return counter.NumberSlots[0]->digit->Style.color; }

}  // namespace

TEST(ProfitCounter, StopsFromTheUnitsUpAndThenShowsTheLoss) {
  Testing::GameStage stage;
  ProfitCounter& counter = AddProfitCounter(NewScreen(), "Profit");
  counter.SetProfit(-250);
  counter.StartCounter();
  stage.Pass(1.06);
  EXPECT_EQ(Reels(counter), "***");
  for (const char* expected : {"**0", "*50", "250"}) {
    stage.Pass(0.25);
    EXPECT_EQ(Reels(counter), expected);
    EXPECT_EQ(ColorOf(counter), (Color{0, 0, 0}));
  }
  stage.Pass(0.15);
  EXPECT_EQ(Reels(counter), "-250");
  EXPECT_EQ(ColorOf(counter), (Color{1, 0, 0}));
}

TEST(ProfitCounter, CountsAgainWithAsManySlotsAsDigits) {
  Testing::GameStage stage;
  ProfitCounter& counter = AddProfitCounter(NewScreen(), "Profit");
  counter.SetProfit(-7);  // interrupted by the next one
  counter.StartCounter();
  stage.Pass(0.5);
  const std::pair<int, Color> cases[] = {{0, {0, 0, 0}}, {-123456, {1, 0, 0}}, {1204, {0, 1, 0}}, {0, {0, 0, 0}}};
  for (const auto& [profit, color] : cases) {
    counter.SetProfit(profit);
    counter.StartCounter();
    stage.Pass(3, 0.05);
    EXPECT_EQ(Reels(counter), std::to_string(profit));
    EXPECT_EQ(ColorOf(counter), color) << profit;
  }
}
