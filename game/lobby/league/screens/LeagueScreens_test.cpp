#include <gtest/gtest.h>

#include "engine/core/Clock.h"
#include "engine/data/Format.h"
#include "game/characters/roster/CharacterModel.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/lobby/league/LeagueController.h"
#include "localservices/league/League.h"
#include "testing/ChestReveal.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

bool IsOpen(std::string_view scene) { return System<Scenes>().IsLoaded(scene); }

// A player of level 6, who may join the league.
class LeagueScreens : public testing::Test {
 protected:
  LeagueScreens() {
    stage.LoadConfiguration();
    stage.GetService<CharacterModel>().SetSelectedCharacter("char1");
    stage.Credit("trophies", 260);
    stage.ChangePlayer([](auto& player) { player.chests.clear(); });  // the lobby would open them first
    stage.GetService<CurrencyModel>().InvalidateCache();
    leagues.MarkLeagueOnboardingSeen();
  }

  void FinishMatch(int profit) {
    const std::string id = stage.StoredPlayer().id;
    stage.Services.Transact("a match", [&](const LocalServices::Transaction& all) {
      LocalServices::ScoreInLeague(all.Players.Get(id), profit, all);
    });
  }
  DateTime SeasonEnd() { return stage.Await(leagues.GetPlayerLeague())->currentLeague.endDate.ToUtc(); }
  void OpenLobby() {
    stage.Open(SceneNameConstants::Lobby);
    stage.PassUntil([&] { return stage.Find("Play")->IsInteractable(); });
    stage.Pass(3, 0.1);  // the league's padlock bursts
  }
  void Tap(std::string_view button) {
    stage.Tap(button);
    stage.Pass(1, 0.05);
  }

  Testing::GameStage stage;
  LeagueController& leagues = stage.GetService<LeagueController>();
};

TEST_F(LeagueScreens, ARankingHasAFaceForEachPlayer) {
  FinishMatch(4000);
  OpenLobby();
  Tap("OpenLeague");
  stage.Pass(1, 0.05);
  EXPECT_TRUE(stage.Has("Guest"));
  stage.SaveScreenshot("/tmp/league/ranking.png");
}

TEST_F(LeagueScreens, Podium) {
  FinishMatch(4'000'000);
  System<Clock>().SetUtcNow(SeasonEnd() - TimeSpan::FromSeconds(10));
  OpenLobby();
  stage.SaveScreenshot("/tmp/league/lobby.png");
  stage.PassUntil([] { return IsOpen("PopupLeagueFinished"); }, 20);
  stage.Pass(2, 0.05);
  stage.SaveScreenshot("/tmp/league/podium.png");
}

}  // namespace
}  // namespace Gavelon
