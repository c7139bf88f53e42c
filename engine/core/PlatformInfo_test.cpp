/*
 * Checks that the device id and the store survive a restart, and that the clock can follow the
 * device's time. Each Runtime in its own scope stands for one run of the game, and both runs share
 * a folder.
 */
#include "engine/core/PlatformInfo.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include "engine/core/Clock.h"
#include "engine/core/Runtime.h"
#include "engine/data/EngineStore.h"

namespace Engine {
namespace {

TEST(PlatformInfo, KeepsItsDeviceIdAndWritesTheStoreWhenTheGamePauses) {
  // The process id keeps test processes that run at the same time out of each other's folder.
  const std::filesystem::path folder = testing::TempDir() + "platform_test_" + std::to_string(getpid());
  std::string id;
  {
    Runtime runtime;
    ProvidePlatform(ReadPlatform(folder));
    id = System<PlatformInfo>().DeviceId;
    EXPECT_EQ(id.size(), 36u);
    EXPECT_GT(System<PlatformInfo>().SystemMemoryMb, 0);
    System<EngineStore>().SetText("Provider", "Facebook");
    System<AppEvents>().Paused();
    // A second store reads the file while the first is still open, which proves that pausing wrote
    // it.
    EXPECT_EQ(EngineStore(folder / "EngineStore.json").Text("Provider"), "Facebook");
  }
  {
    Runtime runtime;
    // No id is given here, so it can only match if it came from the file.
    ProvidePlatform({.DataFolder = folder});
    EXPECT_EQ(System<PlatformInfo>().DeviceId, id);
  }
  std::filesystem::remove_all(folder);
}

TEST(Clock, FollowsTheDeviceThatSleepsWhileTheGameStandsStill) {
  Clock clock;
  clock.Advance(60);
  EXPECT_EQ(clock.UtcNow(), DateTime(2026, 6, 1, 12, 1, 0));
  clock.FollowDevice();
  // Over eleven days of game time must not move the clock away from the device's.
  clock.Advance(1e6);
  EXPECT_LT((SystemUtcNow() - clock.UtcNow()).TotalSeconds(), 60);
  EXPECT_GE(SystemUtcNow(), clock.UtcNow());
}

}  // namespace
}  // namespace Engine
