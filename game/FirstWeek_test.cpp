#include "testing/FirstWeek.h"

#include <gtest/gtest.h>

namespace Gavelon {

TEST(FirstWeek, ANewPlayerFindsTheirWayThroughTheWholeGame) {
  Testing::GameStage stage(Testing::StartAt::FirstFrame);
  stage.WaitingFrame = 0.25;
  Testing::FirstWeek(stage).Play();
}

}  // namespace Gavelon
