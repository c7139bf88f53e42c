#pragma once

#include "game/core/popups/screens/BasicPopup.h"

namespace Gavelon {

// A popup of the tutorial. Only its own controls close it, not the back key, and it stays in sight for a moment longer.
class TutorialPopupController final : public BasicPopup {
 public:
  TutorialPopupController() { ShouldHandleBackKey = false; }

  double waitToCloseSeconds = 1;

  void Started() override;  // sets the trigger "Show" of the first animator on or below its object

 protected:
  Task<> DoClose() override;
};

}  // namespace Gavelon
