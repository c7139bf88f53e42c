/*
 * Checks how a stall counts once the clock follows a device.
 */
#include "engine/core/Clock.h"

#include <gtest/gtest.h>

namespace Engine {
namespace {

TEST(Clock, AStallOfARealDeviceSkipsLittleGameTimeAndNoRealTime) {
  Clock clock;
  clock.Advance(5);
  EXPECT_EQ(clock.GameTime(), 5) << "a test may take long frames";

  clock.FollowDevice();
  clock.SetScale(2);
  clock.Advance(0.05);
  clock.Advance(3);
  // The stall of 3 s is cut to 0.1 s and doubled by the scale; game time becomes 5 + 0.1 + 0.2.
  EXPECT_DOUBLE_EQ(clock.Delta(), 0.2);
  EXPECT_DOUBLE_EQ(clock.GameTime(), 5.3);
  EXPECT_DOUBLE_EQ(clock.RealDelta(), 3);
  EXPECT_DOUBLE_EQ(clock.RealTime(), 8.05);
}

}  // namespace
}  // namespace Engine
