#include "bench/Report.h"
#include "game/core/constants/SceneNameConstants.h"
#include "testing/GameStage.h"

using namespace Gavelon;

// The requests that a lobby with four chests has sent when it opens, and ten minutes later. One chest counts down, and
// it turns ready meanwhile.
static void MeasureRow(Report& report, std::string_view name) {
  Testing::GameStage stage;
  stage.LoadConfiguration();
  stage.ChangePlayer([](LocalServices::Player& player) {
    const DateTime end = System<Clock>().UtcNow() + TimeSpan::FromMinutes(5);
    player.chestSlots = {{"1", player.id, "wooden", "OPENING", end}};
    for (const char* id : {"2", "3", "4"}) player.chestSlots.push_back({id, player.id, "basic", "LOCKED", end});
  });
  stage.Open(SceneNameConstants::Lobby);
  stage.Pass(10, 0.1);
  const std::size_t atFirst = stage.Http.Requests.size();
  stage.Pass(600, 0.1);
  report.DoesNotGrow(name, "requests", atFirst, stage.Http.Requests.size());
}

void MeasureChests(Report& report) {
  constexpr std::string_view name = "lobby with four chests, one counting down, after ten minutes";
  if (report.IsWanted(name)) MeasureRow(report, name);
}
