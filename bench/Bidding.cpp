#include "bench/Report.h"
#include "engine/screen/Screen.h"
#include "engine/ui/WidgetTree.h"
#include "testing/MatchStage.h"

using namespace Gavelon;

// The whole screen of a match in its liveliest moment, without a bid.
void MeasureBidding(Report& report) {
  Testing::MatchStage stage;
  Testing::ScriptedRoom& room = stage.OpenScriptedMatch();
  room.OpenLot(0);
  stage.Pass(4);
  room.StartBidding();
  room.Bid("ada");

  Screen screen({.HasWindow = false});
  const auto frame = [&] {
    stage.Runtime().Frame(1.0 / 60);
    screen.Draw(DrawScenes);
  };
  room.CountDown();
  room.CountDown();
  for (int i = 0; i < 180; ++i) frame();
  report.Time("frame of bidding at going twice, drawn by the processor", 8000, frame);
}
