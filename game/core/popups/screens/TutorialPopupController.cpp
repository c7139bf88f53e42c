#include "game/core/popups/screens/TutorialPopupController.h"

#include "engine/core/Waits.h"
#include "engine/motion/Animator.h"

namespace Gavelon {

void TutorialPopupController::Started() {
  BasicPopup::Started();
  if (auto* animator = GetObject().GetInChildren<Animator>()) animator->SetTrigger("Show");
}

Task<> TutorialPopupController::DoClose() {
  co_await Seconds(waitToCloseSeconds);
  RemoveScene();
}

}  // namespace Gavelon
