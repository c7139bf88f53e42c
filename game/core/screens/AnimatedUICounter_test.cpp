#include "game/core/screens/AnimatedUICounter.h"

#include <gtest/gtest.h>

#include "engine/ui/Widgets.h"
#include "testing/Stage.h"

namespace Gavelon {
namespace {

TEST(AnimatedUICounter, RunsFromTheNumberShownToItsNewValue) {
  Testing::Stage stage;
  System<Scenes>().Register("Hud",
                            [](Object& root) { root.Add<AnimatedUICounter>().text = AddText(root, "Coins", ""); });
  stage.Open("Hud");
  auto& counter = *System<Scenes>().FindFirst<AnimatedUICounter>();
  const auto shown = [&] { return std::stoi(stage.Get<Label>("Coins").Text()); };

  counter.Init(100);
  EXPECT_EQ(shown(), 100);
  const Task<TweenEnd> up = counter.UpdateValue(900);
  stage.Pass(0.2);
  const int midway = shown();
  EXPECT_GT(midway, 100);
  EXPECT_LT(midway, 900);
  const Task<TweenEnd> down = counter.UpdateValue(0);
  stage.Pass(0.05);
  EXPECT_LT(shown(), midway);
  stage.Pass(1);
  EXPECT_EQ(shown(), 0);
  EXPECT_EQ(stage.Await(up), TweenEnd::Killed);
  EXPECT_EQ(stage.Await(down), TweenEnd::Completed);

  const Task<TweenEnd> interrupted = counter.UpdateValue(500);
  stage.Pass(0.2);
  counter.Init(42);
  stage.Pass(1);
  EXPECT_EQ(shown(), 42);
  EXPECT_EQ(stage.Await(interrupted), TweenEnd::Killed);

  counter.format = "{VALUE} of {VALUE}";
  counter.SetValue(7);
  EXPECT_TRUE(stage.Has("7 of 7"));
}

}  // namespace
}  // namespace Gavelon
