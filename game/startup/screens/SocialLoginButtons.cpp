#include "game/startup/screens/SocialLoginButtons.h"

#include "engine/data/Text.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/ui/KvBackKeyManager.h"
#include "framework/services/localization/Localize.h"
#include "framework/services/login/IKvLogin.h"
#include "game/core/api/GameApiClient.h"

namespace Gavelon {

using enum OnboardingActions;

static constexpr SocialLoginButtons::Account Accounts[] = {
    {Providers::Facebook, "FacebookLoginButton", "LoginFacebookButton", FTUEIntro_TapFacebook, FTUEIntro_LogInFacebook,
     RoutingSource::FacebookLogin},
    {Providers::Apple, "AppleLoginButton", "LoginAppleButton", FTUEIntro_TapApple, FTUEIntro_LogInApple,
     RoutingSource::AppleLogin},
};

Task<> SocialLoginButtons::LogIn(Account account) {
  if (busy->IsSet()) co_return;
  const Subscription loggingIn = busy->Hold();
  const Subscription staying = KvBackKeyManager::Instance().LockBackKey(*this);  // what follows a login is done here
  OnboardingAnalytics::TriggerAction(account.Tapped);
  const KvLoginResult login = co_await KvApp::Login().Login(account.Provider);
  if (!login.Success) {
    Localize(*message, login.Message.empty() ? "LoginCancelled" : "LoginFailed");
    message->GetObject().SetActive(true);
    co_return;
  }

  RoutingSource source = account.Source;
  try {
    co_await UpdateProfile();
    OnboardingAnalytics::TriggerAction(account.LoggedIn);
  } catch (const ServerStateException&) {  // the router shows it
    co_return;
  } catch (const std::exception& error) {
    KvDebug::LogError(std::string("The profile didn't get the account's name: ") + error.what(), "SocialLoginButtons",
                      SourceTypes::Game);
    source = RoutingSource::Disconnected;
  }
  GameServices::GetService<RouterService>().OpenRouter(source);
}

// Apple tells the name only at the first login.
Task<> SocialLoginButtons::UpdateProfile() {
  constexpr std::size_t longestName = 9;
  const auto& user = KvApp::Login().LoggedUser();
  if (!user || user->Name.empty()) return {};
  return GameServices::GetService<GameApiClient>().PostProfileInfo(
      std::string(FirstCharacters(user->Name, longestName)), user->PictureUrl);
}

void AddSocialLoginButtons(Stack& login) {
  auto& buttons = login.GetObject().Add<SocialLoginButtons>();
  buttons.busy = login.GetObject().Add<BusyFlag>();
  Spinner& spinner = AddSpinner(login);
  spinner.IgnoresLayout = true;
  spinner.GetObject().SetActive(false);
  buttons.busy->Changed.Listen(login, [&](bool isBusy) {
    login.Interactable = !isBusy;
    spinner.GetObject().SetActive(isBusy);
  });
  buttons.message = AddParagraph(login, "Message", "");
  buttons.message->GetObject().SetActive(false);
  Stack& row = AddRow(login, "Accounts");
  for (const auto& account : Accounts) {
    if (!KvApp::Login().CanLoginInto(account.Provider)) continue;
    Button& button = AddButton(row, account.Button, Localized(account.CaptionKey), ButtonKind::Secondary);
    button.Clicked.Listen(buttons, [&] { buttons.LogIn(account); });
  }
}

}  // namespace Gavelon
