#include <gtest/gtest.h>

#include "engine/data/Format.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/router/RouterService.h"
#include "game/lobby/screens/LobbyController.h"
#include "testing/ChestReveal.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

// Plays one round of the game by taps, against the bots of the local services.
class RoundTrip : public testing::Test {
 protected:
  void TapWhenReady(std::string_view button) {
    stage.PassUntil([&] { return stage.Find(button) && stage.Find(button)->IsInteractable(); }, 30);
    stage.Pass(1);  // until it stands still
    stage.Tap(button);
  }

  // The player never bids. Long frames make the match cheap.
  void SitThroughTheMatch() {
    const auto isOver = [] { return System<Scenes>().IsLoaded(SceneNameConstants::ResultsSceneUI); };
    for (int second = 0; second < 900 && !isOver(); ++second) stage.Pass(1, 0.25);
    ASSERT_TRUE(isOver());
  }

  Testing::GameStage stage{Testing::StartAt::FirstFrame};
};

TEST_F(RoundTrip, AMatchWithALevelUpEndsInTheLobbyWithTheNewLevelAndBalances) {
  stage.PlayToLobby();
  stage.Credit("trophies", 29);  // one short of level 3
  stage.GetService<RouterService>().OpenRouter(RoutingSource::Initialization);
  stage.PassUntil([] { return !LobbyController::GetInstance(); });
  stage.PlayToLobby();
  EXPECT_EQ(stage.TextOf("Player/TrophyBar"), "49 / 50");

  stage.Tap("Play");
  TapWhenReady("City01/Play");
  SitThroughTheMatch();
  TapWhenReady("Collect");
  Testing::TapThroughReveal(stage);
  TapWhenReady("Results/Ok");
  for (const char* line : {"Welcome to Mildew Beach!", "Every hut on this sand is mine"}) {
    stage.PassUntilShown(line, 60);
    stage.Pass(1);
    stage.Tap("Continue");
  }
  stage.Pass(2);

  const auto balances = stage.StoredPlayer().currencies;
  EXPECT_GT(balances.softCurrency, 2000 - 30 + 430) << "the fee, the level's reward and its chest";
  EXPECT_EQ(stage.TextOf("SoftCurrency"), std::to_string(balances.softCurrency));
  EXPECT_EQ(stage.TextOf("Player/LevelStar"), "3");
  EXPECT_TRUE(stage.TextOf("Player/TrophyBar").starts_with(Format("{0} / ", balances.trophies)));
  EXPECT_TRUE(stage.Find("Play")->IsInteractable()) << "the results have played all trophies";
}

}  // namespace
}  // namespace Gavelon
