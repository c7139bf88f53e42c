#include "game/progression/cities/screens/InitNewLevelAnimationController.h"

#include <algorithm>
#include <gtest/gtest.h>

#include "engine/assets/Assets.h"
#include "engine/core/Scenes.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/services/localization/Localization.h"
#include "game/core/constants/PlayerPrefsConstants.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/currencies/CurrencyModel.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

class NewLevelDialog : public testing::Test {
 protected:
  NewLevelDialog() { stage.LoadConfiguration(); }

  void EnterLobby(int rank) {
    stage.ChangePlayer([=](auto& player) { player.currencies.rank = rank; });
    stage.GetService<CurrencyModel>().InvalidateCache();
    stage.Open(SceneNameConstants::Lobby);
    stage.Pass(1.5);
  }
  static bool IsOpen() { return System<Scenes>().IsLoaded(InitNewLevelAnimationController::SceneName); }
  static void ReachLevel() { KvPlayerPrefs::Set(PlayerPrefsConstants::UNLOCK_LEVEL_DIALOG_ONBOARDING, false); }

  Testing::GameStage stage;
};

TEST_F(NewLevelDialog, TheBossOfTheNewCitySpeaksOnceAndTheLobbyWaits) {
  ReachLevel();
  EnterLobby(4);
  EXPECT_FALSE(IsOpen()) << "this rank opens no city";
  EnterLobby(5);
  EXPECT_TRUE(stage.Has("All change, please."));
  EXPECT_FALSE(stage.Find("Play")->IsInteractable());
  stage.TapAt({540, 900});
  stage.Pass(0.5);
  EXPECT_TRUE(stage.Has("Lost luggage is my life's work."));
  stage.PressBack();
  stage.PassUntil([] { return !IsOpen(); });
  stage.Pass(0.2);
  EXPECT_TRUE(stage.Find("Play")->IsInteractable());
  EXPECT_EQ(std::ranges::count(stage.Events,
                               "onboarding_step_finished step_number=63 step_name=FTUEGoals_Narrative "
                               "optional=0 onboarding_version=4"),
            1);
  EnterLobby(5);
  EXPECT_FALSE(IsOpen());
}

TEST_F(NewLevelDialog, EachHasABossAndLinesThatFit) {
  for (const int rank : {2, 5, 8, 12, 16, 20, 25}) {
    const UnlockLevelDialog* dialog = FindUnlockLevelDialog(rank);
    ASSERT_TRUE(dialog) << rank;
    EXPECT_TRUE(System<Assets>().HasPicture(dialog->BossImage)) << rank;
    const auto popup =
        ShowPopup(InitNewLevelAnimationController::SceneName, TriggerNewLevelUnlockDialogSignal{.Rank = rank});
    for (const std::string& line : dialog->DialogKeys) {
      stage.PassUntilShown(Localization::Get(line));
      stage.Pass(0.8);
      stage.TapAt({540, 900});
    }
    stage.Await(popup);
  }
}

}  // namespace
}  // namespace Gavelon
