#include "engine/data/Format.h"
#include "framework/services/login/KvLogin.h"

// Restores the login of the last run. A login is stored in several places (the provider's session, the two users, the
// record), and the app can end between any two of them, or the identity service can forget a user.

namespace KvKit {

static bool WasRejected(const Task<>& login) {
  try {
    std::rethrow_exception(login.Failure());
  } catch (const ProviderTokenRejected&) {
    return true;
  } catch (...) {
    return false;
  }
}

Task<> KvLogin::StartUp() {
  if (!facebook.IsInitialized()) co_await facebook.Initialize();
  facebook.ActivateApp();
  co_await RestoreUser();
}

Task<> KvLogin::RepairLogin() {
  if (!restoring.IsRunning() && IsLoginIncomplete()) restoring = RestoreUser();
  return HasGameUser() ? Task<>() : restoring;
}

bool KvLogin::NeedsLogin() const { return !HasGameUser() && (!IsLoggedIntoSocial() || isTokenRejected); }

// Whether the player is logged in with a provider, but lacks a user that such a login creates.
bool KvLogin::IsLoginIncomplete() const {
  if (!HasGameUser()) return IsLoggedIntoSocial() || IsLoggedInto(Providers::Apple);
  return IsLoggedIntoSocial() && !authProvider.IsAnonymous() && !authProvider.GetServerUserId();
}

// Whether there is a Facebook session although the game user is a guest, an Apple player or another Facebook player.
bool KvLogin::IsFacebookLoginUnfinished() const {
  const auto session = facebook.CurrentToken();
  if (!session || !HasGameUser()) return false;
  const bool isOfAnother = !loggedUser->UserId.empty() && loggedUser->UserId != session->UserId;
  return authProvider.IsAnonymous() || IsLoggedInto(Providers::Apple) || isOfAnother;
}

Task<> KvLogin::RestoreUser() {
  loggedUser = KvLoginUser::Load();
  // Finishing that login now could replace the game user while the game is loading.
  if (IsFacebookLoginUnfinished()) co_await LogoutFromFacebook();
  if (IsLoggedIntoSocial())
    co_await LoadUserFromFacebook();
  else
    LoadUserFromPlayerPrefs();
  SubmitUserIdAnalytics();
  co_await CheckLegacyLogin();
}

Task<> KvLogin::LoadUserFromFacebook() {
  loggedUser.reset();
  const auto user = co_await socialNetwork.FetchUserData("me");
  const auto token = facebook.CurrentToken();
  if (!user || !token) co_return;  // no network, or logged out meanwhile
  loggedUser = KvLoginUser{*user, Providers::Facebook, token->UserId, token->Text};
  Log(Format("LoggedUser from Facebook: {0}", loggedUser->ToString()));
}

void KvLogin::LoadUserFromPlayerPrefs() {
  loggedUser = KvLoginUser::Load();
  Log(Format("LoggedUser from PlayerPrefs: {0}", loggedUser->ToString()));
}

Task<> KvLogin::CheckLegacyLogin() {
  Log("Checking legacy login...");
  if (IsLoggedIntoSocial() || IsLoggedInto(Providers::Apple))
    Log(Format("User is currently logged on {0}.", IsLoggedIntoSocial() ? "Facebook" : "Apple"));
  if (IsLoginIncomplete()) {
    co_await LoginAgain();
  } else {
    Log("No need to re-log user.");
    UpdateCloudSaveGameUserId();
  }
  Log("Legacy login finished.");
}

Task<> KvLogin::LoginAgain() {
  Log("User will be re-logged...");
  if (const auto token = facebook.CurrentToken()) {
    // The token is enough: a player who can't reach Facebook still gets their account.
    const KvLoginUser nameless{{.Id = token->UserId}, Providers::Facebook, token->UserId, token->Text};
    return RepeatFacebookLogin(loggedUser.value_or(nameless));
  }
  LogFailure("Persisted User is invalid.");  // Apple's token isn't stored, so the player has to log in by hand
  ForgetUser();
  return {};
}

// After a failure the session stays for the next attempt, unless Facebook itself has ended it.
Task<> KvLogin::RepeatFacebookLogin(KvLoginUser user) {
  const Task<> attempt = FacebookLogin(std::move(user));
  const KvLoginResult login = co_await FinishLogin(attempt, Providers::Facebook);
  Log(Format("Login with {0} {1}: {2}. ", EnumName(login.Provider), login.Success ? "successfully" : "failed",
             login.Message));
  isTokenRejected = !login.Success && WasRejected(attempt);
  if (!login.Success) co_await CheckFacebookSession();
}

void KvLogin::RefreshLoginStatus() {
  if (IsLoggedIntoSocial() && !refreshing.IsRunning()) refreshing = CheckFacebookSession();
}

Task<> KvLogin::CheckFacebookSession() {
  const AppConnectionStatus status = co_await socialNetwork.FetchAppConnectionStatus();
  if (status.StillConnected || !IsLoggedIntoSocial()) co_return;
  co_await LogoutFromFacebook();
  FinishLogout({true, "Logged out successfully", Providers::Facebook});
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
