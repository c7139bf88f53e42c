#include "bench/Report.h"
#include "engine/net/InProcessHttp.h"
#include "framework/core/app/KvApp.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/scenes.h"
#include "localservices/Services.h"
#include "testing/Stage.h"

using namespace Gavelon;

namespace {

// The game on a device whose player has been here before, against the local services.
class Game {
 public:
  Game() {
    Launch();
    PassUntil([this] { return stage.Find("Accept"); });
    stage.Tap("Accept");
    PassUntil([this] { return stage.Find("PlayAsGuest"); });
    stage.Tap("PlayAsGuest");
    PassUntil(IsInLobby);
  }

  void StartAgain() {
    stage.Restart();
    Launch();
    PassUntil(IsInLobby);
  }

 private:
  void Launch() {
    stage.Runtime().Provide<IHttp, InProcessHttp>([this](const HttpRequest& call) { return services.Handle(call); });
    RegisterScenes();
    KvApp::LaunchApp();
  }
  void PassUntil(const std::function<bool()>& condition) {
    stage.PassUntil(condition, 60);
    stage.Pass(0.5);
  }
  static bool IsInLobby() { return System<Scenes>().IsLoaded(SceneNameConstants::Lobby); }

  Testing::Stage stage;
  LocalServices::Services services{{.Now = [] { return System<Clock>().UtcNow(); }}};
};

}  // namespace

void MeasureStart(Report& report) {
  Game game;
  report.Time("from the start to the lobby, all work", 300'000, [&] { game.StartAgain(); });
  report.Wait("from the start to the lobby, the game's own waits", 3, System<Clock>().RealTime() - 0.5);
}
