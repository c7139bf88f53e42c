#include "testing/FirstWeek.h"

#include <algorithm>
#include <gtest/gtest.h>

#include "engine/core/Clock.h"
#include "engine/core/Runtime.h"
#include "game/Gavelon.h"
#include "testing/DiskFlushes.h"

namespace Gavelon {
namespace {

// Counts the waits for the disk while the player plays.
class WaitingStage final : public Testing::GameStage {
 public:
  WaitingStage() : GameStage(Testing::StartAt::FirstFrame) { WaitingFrame = 0.25; }

  int MostFlushesInAFrame = 0;
  int Flushes = 0;

 private:
  // A tap comes before its frame.
  void RunFrame(double seconds) override {
    if (System<Clock>().FrameCount() == 0) before = Testing::DiskFlushes().Count;
    GameStage::RunFrame(seconds);
    const int flushes = Testing::DiskFlushes().Count - std::exchange(before, Testing::DiskFlushes().Count);
    if (Testing::IsLoading()) return;
    MostFlushesInAFrame = std::max(MostFlushesInAFrame, flushes);
    Flushes += flushes;
  }

  int before = 0;
};

TEST(FirstWeek, ANewPlayerFindsTheirWayThroughTheWholeGame) {
  WaitingStage stage;
  Testing::FirstWeek(stage).Play();
  EXPECT_LE(stage.MostFlushesInAFrame, 1);
  EXPECT_LE(stage.Flushes, 10) << "only what the player is owed is worth a wait";
}

}  // namespace
}  // namespace Gavelon
