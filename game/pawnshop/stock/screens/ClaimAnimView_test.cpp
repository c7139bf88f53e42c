#include "game/pawnshop/stock/screens/ClaimAnimView.h"

#include <gtest/gtest.h>

#include "testing/Stage.h"

namespace Gavelon {
namespace {

TEST(ClaimAnimView, CountsTheMoneyUpAndLeaves) {
  Testing::Stage stage;
  System<Scenes>().Register("Counter", [](Object& root) { AddClaimAnimView(AddBackground(root)); });
  stage.Open("Counter");
  auto& claim = *System<Scenes>().FindFirst<ClaimAnimView>();

  const Task<> playing = claim.Play(125);
  stage.Pass(0.7);
  const int midway = std::stoi(stage.TextOf("Amount").substr(2));
  EXPECT_GT(midway, 30);
  EXPECT_LT(midway, 90);
  stage.PassUntilShown("$ 125", 0.7);
  stage.Pass(0.5);
  EXPECT_TRUE(playing.IsRunning());
  stage.Await(playing, 0.3);
  EXPECT_FALSE(stage.Has("$"));

  const Task<> first = claim.Play(10);
  stage.Pass(1);
  const Task<> second = claim.Play(20);  // keeps the view open
  stage.Await(first);
  stage.PassUntilShown("$ 20", 0.4);
  EXPECT_EQ(stage.Find("Amount")->GetObject().Motion.Offset.y, 0) << "in its place, though the first one flew off";
  stage.Await(second);
  EXPECT_FALSE(stage.Has("$"));
}

}  // namespace
}  // namespace Gavelon
