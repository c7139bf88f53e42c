#include "game/auction/lots/screens/RarityIndicator.h"

#include <gtest/gtest.h>

#include "testing/GameStage.h"

using namespace Gavelon;

TEST(RarityIndicator, NamesTheRarityAfterItsDelayAndFadesWithoutItsComponent) {
  Testing::GameStage stage;
  RarityIndicator& indicator = AddRarityIndicator(AddWidget<Widget>(System<Scenes>().CreateObject("Screen"), "Prop"));
  const Task<> shown = indicator.ShowRarity("Epic");
  stage.Pass(0.45);
  EXPECT_TRUE(stage.Texts().empty());
  stage.Pass(1.9);
  EXPECT_TRUE(stage.Has("Epic"));
  EXPECT_TRUE(shown.IsRunning());
  stage.Await(shown, 0.3);
  indicator.DestroyComponent();
  stage.Pass(0.4);
  EXPECT_TRUE(stage.Texts().empty());
}
