/*
 * Times the drawing of the lot screen, without a window, in a run of states that one scripted
 * match passes through: bidding, camera travel, zoom and sale. The steps between the measurements
 * run whatever the report's filter picks, because each later measurement needs the state they
 * leave.
 */
#include "bench/Report.h"
#include "engine/screen/Screen.h"
#include "engine/ui/WidgetTree.h"
#include "game/auction/lots/screens/LotController.h"
#include "testing/MatchStage.h"

using namespace Gavelon;

void MeasureLots(Report& report) {
  Testing::MatchStage stage;
  for (LotState& lot : stage.Script->State().lots)
    for (const char* item : {"item201", "item301", "item401"}) lot.items[item] = {item, "WORN"};  // nine things in all
  Testing::ScriptedRoom& room = stage.OpenScriptedMatch();
  stage.Pass(1);
  const LotController& lots = *System<Scenes>().FindFirst<LotController>();
  Screen screen({.HasWindow = false});
  const auto draw = [&] { screen.Draw(DrawScenes); };
  // Every frame has another position, with two units in sight.
  const auto travel = [&, step = 0]() mutable {
    // Step 1 gives 61, step 39 gives 99 and step 40 gives 60 again. Time takes its work by value,
    // so both uses of travel start at step 0.
    lots.cameraMover->CM_CameraControls->Position.x = float(60 + ++step % 40);
    draw();
  };

  room.OpenLot(0);
  room.StartBidding();
  stage.Pass(8);
  draw();
  report.Time("lot: a frame of the bidding in which nothing moves", 300, draw);
  report.AllocatesNothing("lot: a frame of the bidding in which nothing arrives", [&] {
    stage.Runtime().Frame(0.001);
    draw();
  });
  report.Time("lot: a frame of the camera's travel from an open unit, 540 x 960", 8000, travel);
  lots.cameraMover->StartInspect(true);
  stage.Pass(1);
  report.Time("lot: a frame of panning in the zoom, 540 x 960", 8000, [&, step = 0]() mutable {
    lots.cameraMover->CM_CameraControls->Position.x = float(++step % 20);
    draw();
  });
  room.Sell();
  stage.Pass(3);
  report.Time("lot: a frame of the camera's travel after a sale, 540 x 960", 8000, travel);
}
