#include "engine/data/Format.h"
#include "framework/services/login/KvLogin.h"

// Who was logged in at the last start, and whether they still are.

namespace KvKit {

Task<> KvLogin::RestoreUser() {
  if (!facebook.IsInitialized()) co_await facebook.Initialize();
  facebook.ActivateApp();
  if (IsLoggedIntoSocial()) {
    const auto user = co_await socialNetwork.FetchUserData("me");
    const auto token = facebook.CurrentToken();
    if (!user || !token) co_return;  // no network, or logged out meanwhile
    loggedUser = KvLoginUser{*user, Providers::Facebook, token->UserId, token->Text};
    Log(Format("LoggedUser from Facebook: {0}", loggedUser->ToString()));
  } else {
    loggedUser = KvLoginUser::Load();
    Log(Format("LoggedUser from PlayerPrefs: {0}", loggedUser->ToString()));
  }
  SubmitUserIdAnalytics();
  co_await CheckLegacyLogin();
}

// A player who is logged in with a provider, but has no game user, is logged in again.
Task<> KvLogin::CheckLegacyLogin() {
  Log("Checking legacy login...");
  const bool isOnFacebook = IsLoggedIntoSocial();
  const bool isOnProvider = isOnFacebook || IsLoggedInto(Providers::Apple);
  if (isOnProvider) Log(Format("User is currently logged on {0}.", isOnFacebook ? "Facebook" : "Apple"));
  if (!isOnProvider || !authProvider.GetGameUserId().empty()) {
    Log("No need to re-log user.");
    UpdateCloudSaveGameUserId();
  } else {
    Log("User will be re-logged...");
    if (loggedUser->IsValid()) {
      const KvLoginResult login = co_await FinishLogin(FacebookLogin(*loggedUser), Providers::Facebook);
      Log(Format("Login with {0} {1}: {2}. ", EnumName(login.Provider), login.Success ? "successfully" : "failed",
                 login.Message));
    } else {
      LogFailure("Persisted User is invalid.");
    }
  }
  Log("Legacy login finished.");
}

void KvLogin::RefreshLoginStatus() {
  if (IsLoggedIntoSocial() && !refreshing.IsRunning()) refreshing = CheckFacebookSession();
}

Task<> KvLogin::CheckFacebookSession() {
  const AppConnectionStatus status = co_await socialNetwork.FetchAppConnectionStatus();
  if (!status.StillConnected && IsLoggedIntoSocial()) co_await Logout(Providers::Facebook);
}

Task<> KvLogin::SubmitCrossAppLoginAnalytics() {
  const auto friends = co_await socialNetwork.GetFriends();
  if (!loggedUser) co_return;  // logged out meanwhile
  socialAnalytics.LogFacebookLogin(FacebookLoginAction::LogIn, loggedUser, friends);
  Log(Format("Logged user: {0}", loggedUser->ToString()));
}

void KvLogin::SubmitUserIdAnalytics() {
  if (loggedUser && !loggedUser->Id.empty()) socialAnalytics.SetUserId(loggedUser->Id);
}

}  // namespace KvKit
