#include "game/progression/milestones/screens/FeatureLockComponent.h"

#include <gtest/gtest.h>

#include "game/core/api/GameApiClient.h"
#include "game/progression/milestones/MilestoneProgressionModel.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

class FeatureLockTest : public testing::Test {
 protected:
  void Load() {
    stage.LoadConfiguration();
    stage.Await(stage.GetService<GameApiClient>().GetProfile());
    stage.Await(stage.GetService<MilestoneProgressionModel>().GetMilestones());
  }

  // A button with a lock, whose key is set in code.
  Button& AddFeature(std::string key, bool isShown = true) {
    Object& root = System<Scenes>().CreateObject("Screen");
    root.SetActive(isShown);
    Button& button = AddIconButton(root, "Feature", "Powers/icon_calculator").Sized(160, 160);
    button.Clicked.Listen(button, [this] { ++uses; });
    auto& lock = AddFeatureLock(button);
    lock.featureIcon = icon = button.GetObject().FindChild("Icon")->Get<Image>();
    lock.SetFeatureStringKey(std::move(key));
    stage.Pass(0.05);
    return button;
  }

  void TapFeature() { stage.TapAt(stage.Find("Feature")->ScreenPosition()); }
  bool IsCovered() const { return stage.Find("FeatureLock") != nullptr; }

  Testing::GameStage stage;
  Ref<Image> icon;
  int uses = 0;
};

TEST_F(FeatureLockTest, ALockedFeatureNamesItsLevelAndShakesInsteadOfWorking) {
  Load();
  AddFeature("Calculator");
  EXPECT_EQ(stage.TextOf("FeatureLock/Level"), "Opens at level 4");
  EXPECT_LT(icon->Style.tint.r, 1);

  const Pose& pose = stage.Find("FeatureLock")->GetObject().Motion;
  TapFeature();
  stage.PassUntil([&] { return pose.Offset.x != 0; }, 0.2);
  TapFeature();
  stage.Pass(3);
  EXPECT_EQ(pose.Offset.x, 0) << "a second shake must not leave the lock aside";
  EXPECT_EQ(uses, 0);
}

TEST_F(FeatureLockTest, TheUnlockPlaysOnceOnTheDeviceAndOnlyWhenItIsSeen) {
  stage.Credit("trophies", 1000);
  Load();
  Button& feature = AddFeature("calculator", false);
  stage.Pass(3);
  feature.GetObject().Parent()->SetActive(true);
  stage.Pass(1.7);
  EXPECT_TRUE(IsCovered());
  stage.Pass(0.4);
  EXPECT_FALSE(IsCovered());
  EXPECT_EQ(icon->Style.tint.r, 1);

  stage.Kill();
  Load();
  AddFeature("calculator");
  TapFeature();
  EXPECT_EQ(uses, 1);
}

TEST_F(FeatureLockTest, AFeatureOfNoMilestoneIsFreeAndALockWithoutAKeyStays) {
  Load();
  AddFeature("teleport");
  EXPECT_FALSE(IsCovered());
  EXPECT_EQ(icon->Style.tint.r, 1);

  AddFeature("");
  EXPECT_TRUE(IsCovered());
}

}  // namespace
}  // namespace Gavelon
