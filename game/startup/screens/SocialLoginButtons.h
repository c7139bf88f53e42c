#pragma once

#include "engine/ui/Widgets.h"
#include "framework/services/identity/IAuthProvider.h"
#include "game/core/router/RouterService.h"
#include "game/core/screens/BusyFlag.h"
#include "game/onboarding/OnboardingAnalytics.h"

namespace Gavelon {

// The login screen's buttons for players with an account of Facebook or Apple. A login gives the player's profile the
// name and the picture of that account. Then the router loads the progress that belongs to it. After a failed login,
// the player is still on the login screen, and reads why.
class SocialLoginButtons final : public Component {
 public:
  struct Account {
    Providers Provider;
    const char* Button;
    const char* CaptionKey;
    OnboardingActions Tapped;
    OnboardingActions LoggedIn;
    RoutingSource Source;
  };

  Ref<Label> message;
  Ref<BusyFlag> busy;

  Task<> LogIn(Account account);

 private:
  static Task<> UpdateProfile();
};

// Adds the buttons of those accounts that this device supports.
void AddSocialLoginButtons(Stack& login);

}  // namespace Gavelon
