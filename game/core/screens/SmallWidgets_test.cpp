#include "game/core/screens/SmallWidgets.h"

#include <gtest/gtest.h>

#include "engine/ui/Widgets.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

TEST(ShrinkButtonOnClick, ShrinksAndComesBackUnlessItShallStaySmall) {
  Testing::Stage stage;
  Object& button = AddButton(System<Scenes>().CreateObject("Screen"), "Buy", "Buy").GetObject();
  auto& shrink = button.Add<ShrinkButtonOnClick>();
  stage.Pass(0.1);
  stage.Tap("Buy");
  stage.PassUntil([&] { return button.Scale.x < 0.82f; }, 0.1);
  stage.Pass(0.3);
  EXPECT_EQ(button.Scale.x, 1);

  shrink.animateBack = false;
  stage.Tap("Buy");
  stage.Pass(0.3);
  EXPECT_FLOAT_EQ(button.Scale.y, 0.8f);
  shrink.DestroyComponent();
  stage.Pass(0.1);
  EXPECT_EQ(button.Scale.y, 1);
}

TEST(RotateImage, TurnsByTimeAndNotByFrames) {
  Testing::Stage stage;
  Object& wheel = System<Scenes>().CreateObject("Wheel");
  wheel.Add<RotateImage>();
  stage.Pass(1);
  stage.Pass(2, 0.1);
  EXPECT_NEAR(wheel.Rotation, 30, 0.5);
}

TEST(GraphicAnimatorVisibility, AnAnimatorRunsOnlyWhileItsWidgetIsScrolledIntoSight) {
  Testing::Stage stage;
  ScrollView& list = AddScrollView(System<Scenes>().CreateObject("Screen"), "List");
  AddRow(list, "Above", 3000);
  Stack& row = AddRow(list, "Animated");
  auto& visibility = row.GetObject().Add<GraphicAnimatorVisibility>();
  visibility.graphic = row;
  visibility.animator = row.GetObject().Add<Animator>(PopupMotion);
  stage.Pass(0.1);
  EXPECT_FALSE(visibility.animator->IsActive());
  list.SetOffset(list.MaxOffset());
  stage.Pass(0.1);
  EXPECT_TRUE(visibility.animator->IsActive());
}

TEST(PlayAudio, PlaysItsOwnSoundOrTheGivenOne) {
  Testing::GameStage stage;
  auto& audio = System<Scenes>().CreateObject("Button").Add<PlayAudio>();
  audio.audioId = "sfx_padlock";
  audio.Play("sfx_level_up");
  EXPECT_TRUE(KvApp::Audio().IsSoundPlaying("sfx_level_up"));
  EXPECT_FALSE(KvApp::Audio().IsSoundPlaying("sfx_padlock"));
  audio.Play();
  EXPECT_TRUE(KvApp::Audio().IsSoundPlaying("sfx_padlock"));
}

}  // namespace
}  // namespace Gavelon
