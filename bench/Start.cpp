/*
 * Measures two ways into the lobby: a restart of the game, and the route from a match's end
 * through the router. Both wait until the lobby scene is loaded and then pass another 0.5 seconds,
 * so work that follows the loading counts too.
 */
#include "bench/Report.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/router/RouterService.h"
#include "testing/GameStage.h"

using namespace Gavelon;

// The start of a returning player, against the local services.
void MeasureStart(Report& report) {
  Testing::GameStage stage(Testing::StartAt::FirstFrame);
  stage.PlayToLobby();
  stage.Pass(10);
  report.Time("from the start to the lobby, all work", 100'000, [&] {
    stage.Restart();
    stage.PassUntil([] { return System<Scenes>().IsLoaded(SceneNameConstants::Lobby); }, 60);
    stage.Pass(0.5);
  });
  // Leaves out the 0.5 seconds that the timed work passes after the lobby has loaded.
  report.Wait("from the start to the lobby, the game's own waits", 3, System<Clock>().RealTime() - 0.5);

  report.Time("from a match's end through the router to the lobby, all work", 50'000, [&] {
    stage.GetService<RouterService>().OpenRouter(RoutingSource::ResultSend);
    // The old lobby is still loaded at first. Without this wait, the next one would end at once.
    stage.PassUntil([] { return !System<Scenes>().IsLoaded(SceneNameConstants::Lobby); });
    stage.PassUntil([] { return System<Scenes>().IsLoaded(SceneNameConstants::Lobby); }, 60);
    stage.Pass(0.5);
    if (stage.CanTap("CloseAd")) stage.Tap("CloseAd");
  });
}
