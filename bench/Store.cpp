#include "bench/Held.h"
#include "bench/Report.h"
#include "engine/screen/Screen.h"
#include "engine/ui/WidgetTree.h"
#include "game/core/constants/SceneNameConstants.h"
#include "testing/GameStage.h"

using namespace Gavelon;

static void MeasureIdleStore(Report& report, Testing::Stage& stage) {
  Screen screen({.HasWindow = false});
  // So short that no countdown changes.
  const auto frame = [&] {
    stage.Runtime().Frame(0.0001);
    screen.Draw(DrawScenes);
  };
  frame();  // fills the caches of textures
  report.AllocatesNothing("open store in which no countdown changes, drawn", frame);
}

// The page is built anew every day, and has the same offers on the same weekday.
static void MeasureRebuilds(Report& report, Testing::Stage& stage) {
  constexpr std::string_view name = "held after 98 rebuilds of the store";
  if (!report.IsWanted(name)) return;
  HeldCounter held;
  const auto passDays = [&](int days) {
    for (int day = 0; day < days; ++day) {
      System<Clock>().SetUtcNow(System<Clock>().UtcNow() + TimeSpan::FromDays(1));
      stage.Pass(3, 0.1);
      held.NotePictures();
    }
    return held.Count();
  };
  const Held first = passDays(14);  // by then, the offers that are listed only once have ended
  ReportGrowth(report, name, first, passDays(98));
}

void MeasureStore(Report& report) {
  Testing::GameStage stage;
  stage.LoadConfiguration();
  stage.Open(SceneNameConstants::StoreUI);
  stage.Pass(3);
  MeasureIdleStore(report, stage);
  MeasureRebuilds(report, stage);
}
