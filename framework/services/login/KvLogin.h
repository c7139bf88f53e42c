#pragma once

#include "engine/core/Owner.h"
#include "engine/core/Runtime.h"
#include "framework/KvKit.h"
#include "framework/core/app/IKvAppComponent.h"
#include "framework/services/login/EngineSignInWithApple.h"
#include "framework/services/login/IKvLogin.h"
#include "framework/services/login/ISocialNetwork.h"
#include "framework/services/login/SocialAnalytics.h"
#include "framework/services/saves/ICloudSaveUser.h"
#include "vendors/facebook/Facebook.h"

namespace KvKit {

class KvLogin final : public IKvLogin, public IKvAppComponent, public Owner {
 public:
  KvLogin(IAuthProvider& identity, ISocialNetwork& network, ICloudSaveUser& cloudSaves,
          SocialAnalytics& analyticsSender, EngineSignInWithApple& apple);

  void Initialize() override { restoring = StartUp(); }
  void NotifyAppResume() override { RefreshLoginStatus(); }
  void NotifyGotFocus() override { RefreshLoginStatus(); }

  const std::optional<KvLoginUser>& LoggedUser() const override { return loggedUser; }
  EngineSignInWithApple& AppleSignIn() const override { return appleSignIn; }
  bool IsLoggedIn() const override { return isLoggedIn; }
  Task<KvLoginResult> Login(Providers provider) override;
  Task<KvLoginResult> Logout(Providers provider) override;
  Task<> RepairLogin() override;
  bool NeedsLogin() const override;
  bool IsLoggedIntoSocial() const override { return socialNetwork.IsLoggedIn(); }
  bool IsLoggedInto(Providers provider) const override;
  bool CanLoginInto(Providers provider) const override;

 private:
  // The login of each provider. A failure throws.
  Task<> FacebookCrossAppLogin();
  Task<> FacebookLogin(KvLoginUser user);
  Task<> AppleCrossAppLogin();
  Task<> LoginAnonymously();
  Task<KvLoginResult> FinishLogin(Task<> login, Providers provider);

  Task<> LogoutFromFacebook();
  Task<> ReplaceByNewGuest(Task<> socialLogout);
  KvLoginResult FinishLogout(KvLoginResult result);
  void ForgetUser();

  Task<> StartUp();
  bool IsLoginIncomplete() const;
  bool IsFacebookLoginUnfinished() const;
  Task<> RestoreUser();
  Task<> LoadUserFromFacebook();
  void LoadUserFromPlayerPrefs();
  Task<> CheckLegacyLogin();
  Task<> LoginAgain();
  Task<> RepeatFacebookLogin(KvLoginUser user);
  void RefreshLoginStatus();
  Task<> CheckFacebookSession();
  Task<> SubmitCrossAppLoginAnalytics();
  void SubmitUserIdAnalytics();
  static void Log(std::string_view text);
  static void LogFailure(const std::string& text);
  bool HasGameUser() const { return !authProvider.GetGameUserId().empty(); }
  void UpdateCloudSaveGameUserId() { cloudSaveServices.SetUserId(authProvider.GetGameUserId()); }

  IAuthProvider& authProvider;
  ISocialNetwork& socialNetwork;
  ICloudSaveUser& cloudSaveServices;
  SocialAnalytics& socialAnalytics;
  EngineSignInWithApple& appleSignIn;
  Vendors::IFacebook& facebook = System<Vendors::IFacebook>();

  std::optional<KvLoginUser> loggedUser;
  bool isLoggedIn = false;
  bool isTokenRejected = false;  // so that only the player can repeat the login
  Task<> restoring;
  Task<> refreshing;
};

}  // namespace KvKit
