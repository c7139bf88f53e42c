#include <gtest/gtest.h>

#include "game/auction/hud/screens/MaskedClock.h"
#include "game/auction/hud/screens/ProfitCounter.h"
#include "game/auction/hud/screens/RarityIndicator.h"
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

TEST(RarityIndicator, NamesTheRarityAfterItsDelayAndFadesWithoutItsComponent) {
  Testing::GameStage stage;
  RarityIndicator& indicator = AddRarityIndicator(AddWidget<Widget>(NewScreen(), "Prop"));
  const Task<> shown = indicator.ShowRarity("Epic");
  stage.Pass(0.45);
  EXPECT_TRUE(stage.Texts().empty());
  stage.Pass(1.9);
  EXPECT_TRUE(stage.Has("Epic"));
  EXPECT_TRUE(shown.IsRunning());
  stage.Await(shown, 0.3);
  indicator.DestroyComponent();
  stage.Pass(0.4);
  EXPECT_TRUE(stage.Texts().empty());
}

TEST(MaskedClock, RunsForWholeSecondsOnceItIsPlayed) {
  Testing::Stage stage;
  MaskedClock& clock = AddMaskedClock(NewScreen(), "Clock", "coin");
  const float& fill = clock.clockMask->Style.fillAmount;
  const Tween cooldown = clock.StartCountDown(2500, 1);
  stage.Pass(0.5);
  EXPECT_EQ(fill, 0);
  cooldown.Play();
  stage.Pass(1);
  EXPECT_NEAR(fill, 0.5, 0.02);

  const Tween effect = clock.StartCountDown(999, 0);
  EXPECT_EQ(fill, 1);
  effect.Play();
  stage.Pass(0.1);
  EXPECT_EQ(fill, 0);
}
