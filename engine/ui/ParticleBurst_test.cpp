/*
 * Tests bursts by letting time pass on a stage, drawing the screen and counting sampled points
 * that aren't black. The fixture fills the screen with a black wall, so any other colour counts as
 * a particle. A Ref that turns false shows that its burst has been destroyed.
 */
#include "engine/ui/ParticleBurst.h"

#include <gtest/gtest.h>

#include "engine/screen/Screen.h"
#include "engine/ui/WidgetTree.h"
#include "testing/Memory.h"
#include "testing/Stage.h"

namespace Engine {
namespace {

struct ParticleBurstTest : testing::Test {
  ParticleBurstTest() { AddWidget<Box>(root, "Wall").Filling().Style = {.top = black, .bottom = black}; }

  // How much of the screen above and below its middle the particles cover.
  struct Cover {
    int above = 0, below = 0;
  };
  // Samples 36 by 64 points, 30 units apart. Since y grows upwards, the 32 rows from 970 on are
  // above the middle.
  Cover DrawAndMeasure() {
    screen.Draw(DrawScenes);
    Cover cover;
    for (float y = 10; y < 1920; y += 30)
      for (float x = 10; x < 1080; x += 30) (y > 960 ? cover.above : cover.below) += screen.ColorAt({x, y}) != black;
    return cover;
  }

  static constexpr Color black{0, 0, 0, 1};
  Testing::Stage stage;
  Screen screen{{.HasWindow = false}};
  Object& root = System<Scenes>().CreateObject("Prize");
};

// The fountain lasts 0.4 + 1.25 = 1.65 seconds; the three passes add up to 1.75.
TEST_F(ParticleBurstTest, RisesFallsAndRemovesItself) {
  const Ref<ParticleBurst> burst = PlayBurst(root, "coin", Bursts::Fountain);
  stage.Pass(0.45);
  const Cover rising = DrawAndMeasure();
  EXPECT_GT(rising.above, 30);
  EXPECT_LT(rising.below, 5);
  stage.Pass(0.5);
  EXPECT_GT(DrawAndMeasure().below, 5);
  stage.Pass(0.8);
  EXPECT_FALSE(burst);
}

TEST_F(ParticleBurstTest, AHiddenBurstEndsUnlessItIsKeptForReplay) {
  Widget& button = AddWidget<Widget>(root, "Button");
  const Ref<ParticleBurst> once = PlayBurst(button, "Particles/spark", Bursts::Sparks);
  const Ref<ParticleBurst> kept = PlayBurst(button, "Particles/spark", Bursts::Sparks);
  kept->DestroysWhenDone = false;
  stage.Pass(0.3);
  button.GetObject().SetActive(false);
  stage.Pass(0.1);
  EXPECT_FALSE(once);

  button.GetObject().SetActive(true);
  // Longer than the 0.81 seconds of the sparks, so the kept burst is over but still exists. Hiding
  // and showing the button then replays it.
  stage.Pass(2);
  EXPECT_EQ(DrawAndMeasure().above, 0);
  button.GetObject().SetActive(false);
  button.GetObject().SetActive(true);
  stage.Pass(0.3);
  EXPECT_GT(DrawAndMeasure().above, 5);

  PlayBurst(button, "Particles/spark", Bursts::Sparks);
  root.Destroy();
  stage.Pass(0.1);
}

TEST_F(ParticleBurstTest, NeedsNoMoreMemoryOrTexturesInFlight) {
  PlayBurst(root, "Particles/confetti", Bursts::Confetti);
  const auto fly = [&](int frames) {
    for (int i = 0; i < frames; ++i) {
      stage.Runtime().Frame(0.1);
      screen.Draw(DrawScenes);
    }
  };
  // The first frames let buffers and textures settle. All 22 frames take 2.2 seconds, within the
  // confetti's 2.68, so the burst is in flight throughout.
  fly(4);
  const size_t before = Testing::AllocatedBytes();
  fly(18);
  EXPECT_EQ(Testing::AllocatedBytes(), before);
}

}  // namespace
}  // namespace Engine
