/*
 * Checks on a simulated stage what the loading screen covers, when it goes away and whether the
 * back key works again afterwards. The fixture gives each test its own stage, registers two empty
 * scenes and counts the back presses that reach the default action. A test starts loads or waits,
 * lets stage time pass, then looks at the open scenes, the number of curtains and the back key.
 */
#include "framework/core/ui/KvLoadingScreenManager.h"

#include <gtest/gtest.h>

#include "engine/ui/Widgets.h"
#include "framework/core/ui/KvBackKeyManager.h"
#include "testing/Stage.h"

namespace KvKit {
namespace {

// Renaming the object leaves a trace that Show was called. Hide is inherited, so a hidden curtain
// is destroyed and drops out of the count in Curtains().
struct Curtain final : LoadingScreenBase {
  void Show() override { GetObject().Name = "Shown"; }
};
const Template CurtainTemplate{"Curtain", [](Object& root) { root.Add<Curtain>(); }};

class LoadingScreenTest : public testing::Test {
 protected:
  LoadingScreenTest() {
    // The order gives the scene indexes: "Lobby" is 0 and "Shop" is 1, which the load by index
    // relies on.
    for (const char* scene : {"Lobby", "Shop"}) System<Scenes>().Register(scene, [](Object&) {});
    KvBackKeyManager::Instance().SetDefaultAction(KvBackKeyManager::Instance(), [this] { ++backs; });
  }

  static int Curtains() { return static_cast<int>(System<Scenes>().FindAll<Curtain>().size()); }
  // Sends a real press and reports whether the default action ran, so each successful call also
  // raises the count.
  bool BackKeyWorks() {
    const int before = backs;
    stage.PressBack();
    return backs > before;
  }
  static bool IsOpen(const char* scene) { return System<Scenes>().IsLoaded(scene); }

  Testing::Stage stage;
  int backs = 0;
};

TEST_F(LoadingScreenTest, CoversPanelsButNotPopups) {
  static const Template wall{"Wall", [](Object& root) {
                               root.Add<Curtain>();
                               AddBackground(root);
                             }};
  System<Scenes>().Register("Hud", [](Object& root) { AddText(root, "Bid", "Bid"); }, Layer::Panel);
  System<Scenes>().Register("Consent", [](Object& root) { AddText(root, "Accept", "Accept"); }, Layer::Popup);
  stage.Await(System<Scenes>().LoadAdditive("Hud"));
  stage.Await(System<Scenes>().LoadAdditive("Consent"));
  // The wall's background is what hides "Bid" in the panel layer, while "Accept" in the popup
  // layer must stay visible.
  KvLoadingScreenManager::WaitScreen(0, &wall);
  EXPECT_EQ(stage.Texts(), std::vector<std::string>{"Accept"});
}

TEST_F(LoadingScreenTest, ASceneOpensBehindTheScreenAfterItsTimeAtTheEarliest) {
  const LoadingScreenBase* screen = KvLoadingScreenManager::LoadScene("Lobby", &CurtainTemplate, 2);
  ASSERT_TRUE(screen);
  EXPECT_EQ(screen->GetObject().Name, "Shown");
  stage.Pass(1.8);
  EXPECT_FALSE(IsOpen("Lobby"));
  EXPECT_FALSE(BackKeyWorks());
  // 1.8 + 0.3 = 2.1 seconds, just past the minimum of 2.
  stage.Pass(0.3);
  EXPECT_TRUE(IsOpen("Lobby"));
  EXPECT_EQ(Curtains(), 0);
  EXPECT_TRUE(BackKeyWorks());

  KvLoadingScreenManager::LoadScene(1, &CurtainTemplate, 2);
  stage.Pass(1);
  // Only 1 of the 2 seconds has passed, so "Shop" can open this early only because the wait is cut
  // short.
  KvLoadingScreenManager::ForceFinish(true);
  stage.Pass(0.1);
  EXPECT_TRUE(IsOpen("Shop"));
}

TEST_F(LoadingScreenTest, OneScreenStaysUntilEverythingHasLoaded) {
  LoadingScreenBase* screen = KvLoadingScreenManager::WaitScreen(0, &CurtainTemplate);
  // No template is given here, so getting the same pointer back shows that the wait's screen is
  // reused.
  EXPECT_EQ(KvLoadingScreenManager::LoadScene("Lobby", nullptr, 1), screen);
  KvLoadingScreenManager::LoadScene("Shop", &CurtainTemplate, 2);
  // At 1.5 seconds the load of 1 second is done and the one of 2 seconds is not, so the screen
  // must stay. At 2.5 seconds both are done.
  stage.Pass(1.5);
  EXPECT_TRUE(IsOpen("Lobby"));
  EXPECT_EQ(Curtains(), 1);
  EXPECT_FALSE(BackKeyWorks());
  stage.Pass(1);
  EXPECT_TRUE(IsOpen("Shop"));
  EXPECT_EQ(Curtains(), 0);
  EXPECT_TRUE(BackKeyWorks()) << "the wait without an end ended with its screen";
}

TEST_F(LoadingScreenTest, AWaitEndsByItselfOrByForceFinish) {
  KvLoadingScreenManager::ForceFinish(true);  // nothing is shown: it counts for nothing
  KvLoadingScreenManager::WaitScreen(3, &CurtainTemplate);
  // If the earlier ForceFinish were remembered, this wait would end at once instead of lasting its
  // 3 seconds.
  stage.Pass(2.8);
  EXPECT_EQ(Curtains(), 1);
  stage.Pass(0.3);
  EXPECT_EQ(Curtains(), 0);

  KvLoadingScreenManager::WaitScreen(0, &CurtainTemplate);
  stage.Pass(60, 1);
  EXPECT_EQ(Curtains(), 1);
  KvLoadingScreenManager::ForceFinish(true);
  stage.Pass(0.1);
  EXPECT_EQ(Curtains(), 0);
  EXPECT_TRUE(BackKeyWorks());
}

TEST_F(LoadingScreenTest, AnInvalidOrFailingSceneLeavesTheGameUsable) {
  EXPECT_EQ(KvLoadingScreenManager::LoadScene("", &CurtainTemplate), nullptr);
  EXPECT_EQ(KvLoadingScreenManager::LoadScene(-1, &CurtainTemplate), nullptr);
  EXPECT_EQ(Curtains(), 0);
  EXPECT_TRUE(BackKeyWorks());

  stage.ExpectLog("There is no scene \"Nowhere\"");
  // The name is not empty but was never registered, so the load fails. The screen must still go
  // and the back key come back, or the player would be stuck.
  KvLoadingScreenManager::LoadScene("Nowhere", &CurtainTemplate);
  stage.Pass(0.1);
  EXPECT_EQ(Curtains(), 0);
  EXPECT_TRUE(BackKeyWorks());
}

}  // namespace
}  // namespace KvKit
