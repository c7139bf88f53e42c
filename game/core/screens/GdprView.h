#pragma once

#include "engine/core/Component.h"
#include "engine/ui/Button.h"
#include "framework/services/consent/IUserConsentSolver.h"
#include "game/Gavelon.h"

namespace Gavelon {

// The question for the player's consent: the first thing that a new player sees, and again from the settings.
class GdprView final : public Component {
 public:
  Ref<Button> declineBtn;
  Ref<Button> acceptBtn;
  Ref<Button> iosIDFAContinueBtn;  // on Apple's devices, instead of the two: the answer is given to the device there
  Ref<Button> privacyPolicyTextButton;
  Ref<Button> termsOfServiceButton;

  // Ends when the popup is out of sight; whoever has opened its scene closes it then.
  Task<> Answered() const { return answered.Task(); }

  void Started() override;

 private:
  void RegisterBackKey();
  void AcceptTerms();
  void DeclineTerms();
  Task<> OpenIDFA();
  Task<> ClosePopup();

  TaskGroup listeners;  // to the buttons and the back key, until there is an answer
  bool isUsingKvBackKeyManager = false;
  Completion<> answered;
};

void BuildGdprPopup(Object& root);

// Opens the popup over whatever is there, and ends when it has gone again.
Task<> ShowGdprPopup();

class GdprUserConsentSolver final : public IUserConsentSolver {
 public:
  Task<> SolveConsent() override { return ShowGdprPopup(); }
};

}  // namespace Gavelon
