#include "bench/Report.h"
#include "game/core/constants/SceneNameConstants.h"
#include "testing/GameStage.h"

using namespace Gavelon;

// The start of a returning player, against the local services.
void MeasureStart(Report& report) {
  Testing::GameStage stage(Testing::StartAt::FirstFrame);
  stage.PlayToLobby();
  stage.Pass(10);
  report.AllocatesNothing("idle lobby with the debug panel closed", [&] { stage.Runtime().Frame(1.0 / 60); });
  report.Time("from the start to the lobby, all work", 300'000, [&] {
    stage.Restart();
    stage.PassUntil([] { return System<Scenes>().IsLoaded(SceneNameConstants::Lobby); }, 60);
    stage.Pass(0.5);
  });
  report.Wait("from the start to the lobby, the game's own waits", 3, System<Clock>().RealTime() - 0.5);
}
