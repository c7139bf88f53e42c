#include "bench/Report.h"
#include "engine/screen/Screen.h"
#include "engine/ui/WidgetTree.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/progression/events/EventsConfig.h"
#include "testing/GameStage.h"

using namespace Gavelon;

// The countdowns tick every second, but show only days, hours and minutes.
void MeasureEvents(Report& report) {
  Testing::GameStage stage;
  stage.LoadConfiguration();
  auto& events = stage.GetService<EventsRepository>();
  for (const char* id : {"event01", "event02", "event03"}) {
    EventsConfig event = *events.GetConfig(id);
    event.EndDate = System<Clock>().UtcNow() + TimeSpan::FromSeconds(3 * 86'400 + 40);
    events.AddConfig(event);
  }
  stage.Open(SceneNameConstants::EventsSelectionUI);
  stage.Pass(3);

  Screen screen({.HasWindow = false});
  const auto frame = [&] {
    stage.Runtime().Frame(1.0 / 60);
    screen.Draw(DrawScenes);
  };
  frame();  // fills the caches of textures
  report.AllocatesNothing("events with ticking countdowns whose texts don't change, drawn", frame);
}
