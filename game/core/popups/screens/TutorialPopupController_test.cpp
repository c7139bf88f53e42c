#include "game/core/popups/screens/TutorialPopupController.h"

#include <gtest/gtest.h>

#include "engine/motion/Animator.h"
#include "engine/ui/Widgets.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

void BuildHint(Object& root) {
  root.Add<Animator>(PopupMotion);
  root.Add<TutorialPopupController>().okButton = AddButton(root, "Ok", "Got it");
}

TEST(TutorialPopupController, ShowsItselfIgnoresTheBackKeyAndStaysASecondAfterTheTap) {
  Testing::GameStage stage;
  System<Scenes>().Register("Hint", BuildHint, Layer::Popup);
  const auto hint = ShowPopup("Hint");
  stage.PassUntilShown("Got it");
  stage.PressBack();
  stage.Pass(1.2);
  stage.Tap("Ok");
  stage.Pass(0.9);
  EXPECT_TRUE(stage.Has("Got it"));
  EXPECT_TRUE(stage.Await(hint, 0.2));
}

}  // namespace
}  // namespace Gavelon
