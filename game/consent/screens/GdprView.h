#pragma once

#include "framework/services/consent/IUserConsentSolver.h"
#include "game/core/popups/screens/BasicPopup.h"

namespace Gavelon {

// The question for the player's consent: the first thing that a new player sees, and again from the settings.
class GdprView final : public BasicPopup {
 public:
  Ref<Button> declineBtn;
  Ref<Button> acceptBtn;
  Ref<Button> iosIDFAContinueBtn;  // on Apple's devices, instead of the two: the answer is given to the device there
  Ref<Button> privacyPolicyTextButton;
  Ref<Button> termsOfServiceButton;

  void Started() override;

 protected:
  void HandleBackKey() override;
  Task<> DoClose() override;

 private:
  void AcceptTerms();
  void DeclineTerms();
  Task<> OpenIDFA();

  bool isFirstQuestion = true;
};

void BuildGdprPopup(Object& root);

class GdprUserConsentSolver final : public IUserConsentSolver {
 public:
  Task<> SolveConsent() override;
};

}  // namespace Gavelon
