#include "game/characters/powers/screens/PowerIntroduction.h"

#include <gtest/gtest.h>

#include "framework/core/persistence/KvPlayerPrefs.h"
#include "game/core/constants/PlayerPrefsConstants.h"
#include "game/core/constants/SceneNameConstants.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

void ForgetIntroductions() {
  KvPlayerPrefs::DeleteValue(PlayerPrefsConstants::HAS_SHOWN_BIDBOOM_ONBOARDING);
  KvPlayerPrefs::DeleteValue(PlayerPrefsConstants::HAS_SHOWN_CALCULATOR_ONBOARDING);
}

TEST(PowerIntroduction, ShowsEachPowerOnceInTheOrderOfTheUnlocks) {
  Testing::GameStage stage;
  ForgetIntroductions();
  const auto isOpen = [](const char* scene) { return System<Scenes>().IsLoaded(scene); };
  const std::vector<std::string> unlocks = {"calculator", "haul", "stop"};
  const Task<> showing = ShowPowerIntroductions(unlocks);
  stage.PassUntil([&] { return isOpen(SceneNameConstants::FTUE_PowerCalculator); });
  stage.PressBack();
  stage.Pass(1);
  EXPECT_TRUE(isOpen(SceneNameConstants::FTUE_PowerCalculator));
  stage.Tap("Skip");

  stage.PassUntil([&] { return isOpen(SceneNameConstants::FTUE_PowerBidBoom); });
  stage.PassUntilShown("New power", 1);
  stage.PassUntil([&] { return stage.Find("PlayAgain"); }, 15);
  stage.Pass(60, 1);
  EXPECT_TRUE(stage.Has("It's yours!"));
  stage.Tap("PlayAgain");
  stage.Pass(0.5);
  EXPECT_FALSE(stage.Find("PlayAgain") || stage.Has("It's yours!") || stage.Has("New power"));
  EXPECT_EQ(stage.TextOf("Price"), "300");
  stage.PassUntil([&] { return stage.Find("PlayAgain"); }, 15);
  stage.Tap("Skip");
  stage.Await(showing);
  stage.Await(ShowPowerIntroductions(unlocks), 1);

  std::string steps;
  for (const std::string& event : stage.Events)
    if (const size_t name = event.find("FTUEPower_"); name != std::string::npos)
      steps += event.substr(name + 10, event.find(' ', name) - name - 9);
  EXPECT_EQ(steps, "Calc_start Calc_stop BBoom_start BBoom_replay BBoom_stop ");
}

TEST(PowerIntroduction, TheLobbyMakesUpForAMissedOne) {
  Testing::GameStage stage(Testing::StartAt::FirstFrame);
  stage.PlayToLobby();
  ForgetIntroductions();
  stage.Credit("trophies", 100);
  stage.Kill();
  stage.PlayToLobby();
  stage.PassUntil([] { return System<Scenes>().IsLoaded(SceneNameConstants::FTUE_PowerCalculator); }, 20);
}

}  // namespace
}  // namespace Gavelon
