#include "game/characters/powers/screens/AnimationTriggers.h"

#include <gtest/gtest.h>
#include <set>

#include "engine/ui/ParticleBurst.h"
#include "testing/Stage.h"

namespace Gavelon {
namespace {

using Names = std::set<std::string>;

// Every trigger leads to a state of its name, and from there back to rest.
const AnimatorController Echo = [] {
  AnimatorController echo{.States = {{.Name = "Rest"}}};
  for (const char* trigger : {"Select", "Unselect", "Show", "Start", "StartBidBoom", "StartCalculator", "Explode",
                              "Shake", "Destroy", "Scan", "Press", "Release"})
    echo.States.push_back({.Name = trigger, .Next = "Rest"});
  return echo;
}();

class StagedPowers : public testing::Test {
 protected:
  StagedPowers() {
    System<Scenes>().Register("Staged", [this](Object& scene) { root = scene; });
    stage.Open("Staged");
  }

  Animator& AddEcho(const std::string& name) {
    auto& animator = root->AddChild(name).Add<Animator>(Echo);
    animator.StateBegan.Listen(animator, [this, name](const std::string& state) {
      if (state != "Rest") played.insert(name + " " + state);
    });
    return animator;
  }
  Names Played() {
    stage.Pass(0.1);
    return std::exchange(played, {});
  }

  Names played;
  Testing::Stage stage;
  Ref<Object> root;
};

TEST_F(StagedPowers, OnlyTheLocalPlayerLosesTheButtonAndSeesTheScan) {
  auto& staged = root->Add<AnimationTriggers>();
  for (const std::string slot : {"0", "1"})
    staged.slots.push_back({AddEcho("selector" + slot), AddEcho("frame" + slot), AddEcho("explosion" + slot),
                            AddImage(*root, "Boomed"), AddImage(*root, "Cooldown")});
  staged.messageHolder = AddEcho("message");
  staged.shakeUI = AddEcho("ui");
  staged.destroyBidButton = AddEcho("button");
  staged.powerFx = AddEcho("intro");
  staged.bidBoomFx = AddEcho("bomb");
  staged.calculatorFx = AddEcho("calculator");
  staged.mathScan = AddEcho("grid");

  staged.SetTargetOponent(true);
  EXPECT_EQ(Played(), (Names{"selector0 Select", "selector1 Select", "message Show"}));
  staged.SetTargetOponent(false);
  EXPECT_EQ(Played(), (Names{"selector0 Unselect", "selector1 Unselect"}));

  staged.targetPlayer = 1;
  staged.BidBombAnimation();
  EXPECT_EQ(Played(), (Names{"intro StartBidBoom", "bomb Start", "explosion1 Explode", "ui Shake", "frame1 Show"}));
  EXPECT_EQ(staged.slots[0].powerCoolDown->Style.fillAmount, 0);
  EXPECT_EQ(staged.slots[1].bidBoomFrameCoolDown->Style.fillAmount, 0);
  staged.CalculatorAnimation();
  EXPECT_EQ(Played(), (Names{"intro StartCalculator", "calculator Start", "grid Scan", "message Show"}));

  std::swap(staged.sourcePlayer, staged.targetPlayer);
  staged.TargetExplode();
  EXPECT_TRUE(Played().contains("button Destroy"));
  staged.CalculatorAnimation();
  EXPECT_EQ(Played(), (Names{"intro StartCalculator", "calculator Start"}));
}

TEST_F(StagedPowers, AGroupOfBurstsPlaysAndStopsAlone) {
  auto& fx = AddEcho("button").GetObject().Add<AnimationTrigger_FX>();
  for (const char* name : {"Sparks", "Smoke"}) {
    fx.FXList.emplace_back(root->AddChild("Group"));
    Object& burst = fx.FXList.back()->AddChild(name);
    burst.SetActive(false);
    burst.Add<ParticleBurst>("Particles/spark", Bursts::Sparks).DestroysWhenDone = false;
  }
  fx.PlayFX(1);
  fx.OnPress();
  fx.OnRelease();
  EXPECT_EQ(Played(), (Names{"button Press", "button Release"}));
  EXPECT_TRUE(stage.Find("Smoke"));
  EXPECT_FALSE(stage.Find("Sparks"));
  fx.StopFX(1);
  EXPECT_FALSE(stage.Find("Smoke"));
}

}  // namespace
}  // namespace Gavelon
