#include "game/auction/powers/screens/MaskedClock.h"

#include <gtest/gtest.h>

#include "testing/Stage.h"

using namespace Gavelon;

TEST(MaskedClock, RunsForWholeSecondsOnceItIsPlayed) {
  Testing::Stage stage;
  MaskedClock& clock = AddMaskedClock(System<Scenes>().CreateObject("Screen"), "Clock", "coin");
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
