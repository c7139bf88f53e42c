/*
 * Plays a short script over a scene with two buttons and checks which of them take taps, and what
 * is left when a script ends, is stopped or is destroyed. The fixture opens the scene, starts the
 * script and lets a second pass, so each test begins while the welcome line waits for a touch. A
 * tap beside the buttons then leads to the shop's step, and the shop's own click completes that
 * one through ShopOpened.
 */
#include "game/onboarding/screens/TutorialScript.h"

#include <gtest/gtest.h>

#include "engine/ui/Widgets.h"
#include "framework/core/ui/KvBackKeyManager.h"
#include "game/onboarding/screens/TutorialTarget.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

struct ShopOpened {};
using OpenShopStep = SignalStep<ShopOpened>;

void WriteScript(TutorialScript& script) {
  script.Say({TutorialSpeaker::Assistant, "Tutorial_LobbyWelcome"}, OnboardingActions::FTUEHUB_Welcome);
  script.Line({TutorialSpeaker::Assistant, "Tutorial_LobbyPlay"})
      .Add<OpenShopStep>(PointAt(OnboardingElementType::LOBBY_SHOP_BUTTON, OnboardingActions::FTUEHUB_Store));
  script.FreePlay().Pass(2).EndFreePlay();
  script.Add<TimelineFinishedPlayableBehaviour>();
}

struct TutorialScriptTest : testing::Test {
  TutorialScriptTest() {
    // Both buttons record their clicks, but only Shop is a target, so the list tells a blocked tap
    // from one that got through.
    System<Scenes>().Register("Shops", [this](Object& root) {
      AddBackground(root);
      Stack& row = AddRow(root, "Row").Across(Anchor::Bottom, 150, Theme::Margin, 200);
      for (const char* name : {"Other", "Shop"})
        AddButton(row, name, name).Clicked.Listen(root, [this, name] { clicked.push_back(name); });
      AddTutorialTarget(*root.FindChild("Shop")->GetWidget(), OnboardingElementType::LOBBY_SHOP_BUTTON);
      root.FindChild("Shop")->Get<Button>()->Clicked.Listen(root, [this] { signals.Dispatch<ShopOpened>(); });
      script = AddTutorialScript(root, "Script", WriteScript);
    });
    // Opening the scene runs the builder above, which sets script, so it has to come before Play.
    stage.Open("Shops");
    script->Play();
    stage.Pass(1);
  }

  // Taps places on the screen, so that anything lying over a button gets the tap in its stead.
  void TapAll() {
    for (const char* name : {"Other", "Shop"}) {
      stage.TapAt(stage.Find(name)->ScreenBounds().Center());
      stage.Pass(0.2);
    }
  }

  // Declared first, because signals is initialized from it.
  Testing::GameStage stage;
  SignalDispatcher& signals = stage.GetService<SignalDispatcher>();
  Ref<Timeline> script;
  std::vector<std::string> clicked;
};

TEST_F(TutorialScriptTest, OnlyWhatAStepPointsAtTakesTaps) {
  EXPECT_TRUE(stage.Has("This is your place. It will get fuller."));
  stage.TapAt({540, 1000});
  stage.Pass(1);
  // The first 54 characters end with FTUE, so the rest of the step's name isn't compared.
  EXPECT_EQ(stage.Events.back().substr(0, 54), "onboarding_step_finished step_number=33 step_name=FTUE");

  EXPECT_TRUE(stage.Has("Ready for a real auction? Tap Play!"));
  TapAll();
  EXPECT_EQ(clicked, std::vector<std::string>{"Shop"});

  // The step let go at 0.5 and TapAll took 0.2 after the shop's tap, so this leads to about 1.4,
  // well inside the free play. Both buttons now count: 1 + 2 = 3 clicks.
  stage.Pass(0.7);  // the player is free
  TapAll();
  EXPECT_EQ(clicked.size(), 3);
  stage.Pass(3);
  EXPECT_TRUE(script->IsDone());
  EXPECT_FALSE(System<Scenes>().IsLoaded("TutorialGuide"));
  TapAll();
  EXPECT_EQ(clicked.size(), 5);
}

TEST_F(TutorialScriptTest, ATargetThatAppearsDuringItsStepIsShownAtOnce) {
  Widget& shop = *stage.Find("Shop");
  // An inactive target isn't found, so the shop's step begins with nothing to point at.
  shop.GetObject().SetActive(false);
  stage.TapAt({540, 1000});
  stage.Pass(1);
  Button& second = AddButton(System<Scenes>().ActiveRoot(), "Second", "Second").At(Anchor::Center).Sized(400, 150);
  AddTutorialTarget(second, OnboardingElementType::LOBBY_SHOP_BUTTON);
  second.Clicked.Listen(second, [this] { signals.Dispatch<ShopOpened>(); });
  stage.Pass(1);
  stage.Tap("Second");
  EXPECT_EQ(second.LiftedTo, Layer::Screen) << "it must be put back";
}

// As when the lobby's script ends while the pawn shop's runs already.
TEST_F(TutorialScriptTest, TheEndOfAnotherGuideLeavesTheTargetWhereItCanBeTapped) {
  // Now two guides are open and both point at the shop. Closing one must not undo the lift that
  // the other still needs.
  System<Scenes>().LoadAdditive("TutorialGuide");
  stage.TapAt({540, 1000});
  stage.Pass(1);
  System<Scenes>().Unload("TutorialGuide");
  stage.Pass(0.1);
  stage.Tap("Shop");
  EXPECT_EQ(clicked, std::vector<std::string>{"Shop"});
}

TEST_F(TutorialScriptTest, TheEndOfAScriptLeavesTheStepOfTheNextOne) {
  auto& board = stage.GetService<SignalBoard>();
  // Takes the place of the record of the step that is running. When the script stops, that step
  // may take back its own record, but not this one.
  board.Publish(OnOnboardingStepStartedSignal{});
  script->Stop();
  EXPECT_TRUE(board.HasPublishedSignal<OnOnboardingStepStartedSignal>());
}

TEST_F(TutorialScriptTest, AScriptThatGoesLeavesNothingBehind) {
  stage.TapAt({540, 1000});
  stage.Pass(1);
  int pressed = 0;
  // Registered after the guide opened, and still the guide keeps the back key to itself until the
  // script is gone.
  const Subscription back = KvBackKeyManager::Instance().RegisterRecurringBackKeyEvent([&] { ++pressed; });
  stage.PressBack();
  EXPECT_EQ(pressed, 0);
  auto& board = stage.GetService<SignalBoard>();
  EXPECT_TRUE(board.HasPublishedSignal<OnOnboardingStepStartedSignal>());
  // The shop's step is still waiting here, so the cleaning up can't depend on the step being
  // completed.
  script->GetObject().Destroy();
  stage.Pass(0.1);
  stage.PressBack();
  EXPECT_EQ(pressed, 1);
  TapAll();
  EXPECT_EQ(clicked.size(), 2);
  EXPECT_FALSE(board.HasPublishedSignal<TutorialLine>());
  EXPECT_FALSE(board.HasPublishedSignal<OnOnboardingStepStartedSignal>());
}

}  // namespace
}  // namespace Gavelon
