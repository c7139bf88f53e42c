#include "framework/services/login/KvLogin.h"

#include "engine/data/Format.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/logging/KvException.h"

namespace KvKit {

static KvException Failure(const std::string& message) { return KvException(message, KvStatusCode::ERROR_OPERATION); }

KvLogin::KvLogin(IAuthProvider& identity, ISocialNetwork& network, ICloudSaveUser& cloudSaves,
                 SocialAnalytics& analyticsSender, EngineSignInWithApple& apple)
    : authProvider(identity),
      socialNetwork(network),
      cloudSaveServices(cloudSaves),
      socialAnalytics(analyticsSender),
      appleSignIn(apple) {
  authProvider.LoggedIntoGameAuth.Listen(*this, [this] { UpdateCloudSaveGameUserId(); });
  authProvider.LoggedOffFromGameAuth.Listen(*this, [this] { UpdateCloudSaveGameUserId(); });
}

void KvLogin::Log(std::string_view text) { KvDebug::Log(text, "KvLogin", SourceTypes::Logs); }

void KvLogin::LogFailure(const std::string& text) {
  KvDebug::LogError("Error: ERROR_OPERATION. " + text, "KvLogin", SourceTypes::Logs);
}

bool KvLogin::IsLoggedInto(Providers provider) const {
  switch (provider) {
    case Providers::Apple:
      return loggedUser && loggedUser->Provider == Providers::Apple;
    case Providers::Backend:
      return authProvider.IsAnonymous();
    case Providers::Facebook:
      return IsLoggedIntoSocial();
    case Providers::None:
      break;
  }
  return false;
}

bool KvLogin::CanLoginInto(Providers provider) const {
  switch (provider) {
    case Providers::Apple:
      return appleSignIn.IsValidIOSVersion();
    case Providers::Backend:
      return true;
    case Providers::Facebook:
      return facebook.IsInitialized();
    case Providers::None:
      break;
  }
  return false;
}

Task<KvLoginResult> KvLogin::Login(Providers provider) {
  switch (provider) {
    case Providers::Apple:
      co_return co_await FinishLogin(AppleCrossAppLogin(), provider);
    case Providers::Backend:
      co_return co_await FinishLogin(LoginAnonymously(), provider);
    case Providers::Facebook:
      co_return co_await FinishLogin(FacebookCrossAppLogin(), provider);
    case Providers::None:
      break;
  }
  LogFailure("The identity provider is not supported");
  co_return KvLoginResult{false, "The identity provider is not supported", Providers::Facebook};
}

Task<KvLoginResult> KvLogin::FinishLogin(Task<> login, Providers provider) {
  KvLoginResult result{.Provider = provider};
  try {
    co_await login;
    result.Success = true;
    result.Message = Format("Login finished successfully. Provider: {0}", EnumName(provider));
    Log(result.Message);
    if (loggedUser) loggedUser->Save();
    UpdateCloudSaveGameUserId();  // the event of the identity module comes later than this one
    if (provider != Providers::Backend) Log("Finished syncing with cloud save");
  } catch (const std::exception& error) {
    result.Message = error.what();
    if (!result.Message.empty()) LogFailure(result.Message);
  }
  isLoggedIn = result.Success;
  OnLogin(result);
  co_return result;
}

static std::string PersonOf(const std::optional<Vendors::FacebookToken>& session) {
  return session ? session->UserId : "";
}

Task<> KvLogin::FacebookCrossAppLogin() {
  const std::string previous = PersonOf(facebook.CurrentToken());
  const SocialLoginResult session = co_await socialNetwork.Login();
  std::string problem = session.Message;
  if (session.Success) {
    try {
      co_return co_await FacebookLogin(*session.LoggedUser);
    } catch (const std::exception& error) {
      problem = error.what();
    }
  }
  // The game user, if there is one, keeps playing. The session that this login has opened ends with it.
  if (IsLoggedIntoSocial() && PersonOf(facebook.CurrentToken()) != previous) co_await LogoutFromFacebook();
  throw Failure(problem);
}

Task<> KvLogin::FacebookLogin(KvLoginUser user) {
  if (!user.IsValid()) throw Failure("Invalid user: " + user.ToString());
  co_await authProvider.LoginWithFacebook(user.AccessTokenString, user.UserId);
  loggedUser = std::move(user);
  SubmitCrossAppLoginAnalytics();
  SubmitUserIdAnalytics();
}

Task<> KvLogin::AppleCrossAppLogin() {
  const EngineSignInWithApple::CallbackArgs result = co_await appleSignIn.Login();
  const auto& info = result.userInfo;
  if (!info.error.empty()) throw Failure(Format("Apple login error: {0}.", info.error));
  if (result.credentialState != EngineSignInWithApple::UserCredentialState::Authorized)
    throw Failure(
        Format("User #{0} not authorized. Credential Status: {1}.", info.userId, EnumName(result.credentialState)));
  const KvLoginUser user{{info.userId, "", info.displayName}, Providers::Apple, info.userId, info.idToken};
  Log(Format("User data received from Apple: {0}", user.ToString()));
  if (!user.IsValid()) throw Failure("Invalid user: " + user.ToString());
  co_await authProvider.LoginWithApple(user.AccessTokenString, user.UserId);
  loggedUser = user;
}

Task<> KvLogin::LoginAnonymously() {
  co_await authProvider.LoginWithInstallation();
  if (IsLoggedIntoSocial()) co_await LogoutFromFacebook();  // the session of a login that was rejected
  if (loggedUser) loggedUser->Provider = Providers::Backend;
}

Task<KvLoginResult> KvLogin::Logout(Providers provider) {
  switch (provider) {
    case Providers::Facebook:
      if (!IsLoggedIntoSocial())
        co_return FinishLogout({false, "Cannot logout from Facebook because it is not logged in", provider});
      if (authProvider.IsAnonymous())
        co_await LogoutFromFacebook();  // the guest stays: nobody can log in as a former guest
      else
        co_await ReplaceByNewGuest(LogoutFromFacebook());
      break;
    case Providers::Backend:
      authProvider.LogoutGameUser();
      ForgetUser();
      break;
    case Providers::Apple:
      Log("Logging out of Apple.");
      ForgetUser();
      authProvider.LogoutCrossUser();
      co_await ReplaceByNewGuest({});
      co_return KvLoginResult{true, "Logging out of Apple.", provider};
    case Providers::None:
      co_return FinishLogout({false, "Error on logout, the identity provider is not supported.", provider});
  }
  co_return FinishLogout({true, "Logged out successfully", provider});
}

// The game user ends in the frame of the call, together with the session: a kill can't leave half a logout.
Task<> KvLogin::ReplaceByNewGuest(Task<> socialLogout) {
  authProvider.LogoutGameUser();
  co_await socialLogout;
  try {
    co_await authProvider.LoginWithInstallation();
  } catch (const std::exception& error) {  // the player needs a login
    LogFailure(Format("There is no new guest: {0}", error.what()));
  }
}

KvLoginResult KvLogin::FinishLogout(KvLoginResult result) {
  result.Success ? Log(result.Message) : LogFailure(result.Message);
  UpdateCloudSaveGameUserId();
  isLoggedIn = !result.Success;
  OnLogout(result);
  return result;
}

// Ends the Facebook session and logs the cross-app user out. The game user and an Apple player's record stay.
Task<> KvLogin::LogoutFromFacebook() {
  Log("Logging out of Facebook.");
  co_await socialNetwork.Logout(loggedUser);
  if (!IsLoggedInto(Providers::Apple)) ForgetUser();
  authProvider.LogoutCrossUser();
}

void KvLogin::ForgetUser() {
  loggedUser.reset();
  KvLoginUser::Clear();
}

}  // namespace KvKit
