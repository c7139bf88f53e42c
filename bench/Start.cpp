#include "bench/Report.h"
#include "engine/screen/Screen.h"
#include "engine/ui/WidgetTree.h"
#include "game/core/constants/SceneNameConstants.h"
#include "testing/GameStage.h"

using namespace Gavelon;

static void MeasureIdleLobby(Report& report, Testing::Stage& stage) {
  Screen screen({.HasWindow = false});
  // So short that no countdown changes.
  const auto frame = [&] {
    stage.Runtime().Frame(0.0001);
    screen.Draw(DrawScenes);
  };
  frame();  // fills the caches of textures
  report.AllocatesNothing("idle lobby with the debug panel closed, drawn", frame);
}

// The start of a returning player, against the local services.
void MeasureStart(Report& report) {
  Testing::GameStage stage(Testing::StartAt::FirstFrame);
  stage.PlayToLobby();
  stage.Pass(10);
  MeasureIdleLobby(report, stage);
  report.Time("from the start to the lobby, all work", 300'000, [&] {
    stage.Restart();
    stage.PassUntil([] { return System<Scenes>().IsLoaded(SceneNameConstants::Lobby); }, 60);
    stage.Pass(0.5);
  });
  report.Wait("from the start to the lobby, the game's own waits", 3, System<Clock>().RealTime() - 0.5);
}
