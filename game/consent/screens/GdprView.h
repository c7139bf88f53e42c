#pragma once

#include "framework/services/consent/IUserConsentSolver.h"
#include "game/core/popups/screens/BasicPopup.h"

namespace Gavelon {

// The privacy consent popup. A new player sees it during start-up, and the settings can open it again.
class GdprView final : public BasicPopup {
 public:
  Ref<Button> declineBtn;
  Ref<Button> acceptBtn;
  Ref<Button> iosIDFAContinueBtn;  // replaces Decline and Accept on iOS, where the system asks the question
  Ref<Button> privacyPolicyTextButton;
  Ref<Button> termsOfServiceButton;
  Ref<Widget> dim;

  void Started() override;

 protected:
  void HandleBackKey() override;
  Task<> DoClose() override;

 private:
  void AcceptTerms();
  void DeclineTerms();
  Task<> OpenIDFA();

  bool isStartingUp = true;
};

void BuildGdprPopup(Object& root);

class GdprUserConsentSolver final : public IUserConsentSolver {
 public:
  Task<> SolveConsent() override;
};

}  // namespace Gavelon
