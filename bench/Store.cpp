#include "bench/Held.h"
#include "bench/Report.h"
#include "game/core/constants/SceneNameConstants.h"
#include "testing/GameStage.h"

using namespace Gavelon;

// The page is built anew every day, and has the same offers on the same weekday.
void MeasureStore(Report& report) {
  constexpr std::string_view name = "held after 98 rebuilds of the store";
  if (!report.IsWanted(name)) return;
  Testing::GameStage stage;
  stage.LoadConfiguration();
  stage.Open(SceneNameConstants::StoreUI);
  stage.Pass(1);  // its requests are answered
  HeldCounter held;
  const auto passDays = [&](int days) {
    for (int day = 0; day < days; ++day) {
      System<Clock>().Sleep(TimeSpan::FromDays(1));
      stage.Pass(3, 0.1);
      held.NotePictures();
    }
    return held.Count();
  };
  const Held first = passDays(14);  // by then, the offers that are listed only once have ended
  ReportGrowth(report, name, first, passDays(98));
}
