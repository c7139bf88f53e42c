#include "localservices/league/League.h"

#include <algorithm>
#include <filesystem>

#include "bench/Report.h"
#include "engine/ui/Widgets.h"
#include "framework/services/localization/Localization.h"
#include "game/characters/avatars/AvatarController.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/scenes/WithRecord.h"
#include "game/core/screens/CountdownLabel.h"
#include "game/progression/league/LeagueController.h"
#include "game/progression/league/LeagueSignals.h"
#include "testing/GameStage.h"

using namespace Gavelon;

static void MeasureCountdown(Report& report) {
  Testing::Stage stage;
  Localization::Init();
  Object& object = System<Scenes>().CreateObject("League");
  auto& countdown = object.Add<CountdownLabel>();
  countdown.text = AddText(object, "TimeLeft", "");
  countdown.format = [](TimeSpan left) { return TimerUtils::FormatTimerTextLetters(left, false); };
  countdown.Start(System<Clock>().UtcNow() + TimeSpan::FromDays(5) + TimeSpan::FromSeconds(45));
  report.AllocatesNothing("league: ten seconds of a countdown that shows minutes", [&] { stage.Runtime().Frame(0.1); });
}

// A rival's picture that is drawn gets a file, so the ranking finds none at its second opening.
static void MeasureRanking(Report& report) {
  constexpr std::string_view name = "league: avatars drawn by a ranking that is opened again";
  if (!report.IsWanted(name)) return;
  Testing::GameStage stage;
  stage.LoadConfiguration();
  stage.Credit("trophies", 260);
  const std::string id = stage.StoredPlayer().id;
  stage.Services.Transact("a match", [&](const LocalServices::Transaction& all) {
    LocalServices::ScoreInLeague(all.Players.Get(id), 0, all);
  });
  const LeagueInfoSignal info{*stage.Await(stage.GetService<LeagueController>().GetPlayerLeague())};
  const auto drawnByOpening = [&] {
    const std::filesystem::path files = AvatarController::GetImageDirectory();
    std::filesystem::remove_all(files);
    const Ref<Object> ranking =
        stage.Await(System<Scenes>().LoadAdditive(SceneNameConstants::LeagueInfo, WithRecord(info)));
    stage.Pass(1);
    System<Scenes>().UnloadSceneOf(*ranking);
    stage.Pass(0.1);
    return exists(files) ? std::ranges::distance(std::filesystem::directory_iterator(files)) : 0;
  };
  if (drawnByOpening() < 19) throw std::logic_error("The ranking has drawn no avatars");
  report.DoesNotGrow(name, "pictures", 0, static_cast<std::size_t>(drawnByOpening()));
}

void MeasureLeague(Report& report) {
  MeasureCountdown(report);
  MeasureRanking(report);
}
