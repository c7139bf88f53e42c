#include <exception>
#include <stdexcept>

#include "framework/core/app/KvApp.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/core/signals/GameServices.h"
#include "framework/services/identity/IAuthProvider.h"
#include "framework/services/login/IKvLogin.h"
#include "game/core/analytics/AnalyticsService.h"
#include "game/core/api/GameApiClient.h"
#include "game/core/constants/PlayerPrefsConstants.h"
#include "game/core/facebook/FacebookClient.h"
#include "game/core/profile/PlayerProfile.h"
#include "game/startup/LastGameUser.h"
#include "game/startup/LoadingSteps.h"

namespace Gavelon {

namespace {

constexpr LoadingSequence::RetryPolicy ProfileValidation = {.ErrorCode = "Cod.0002 - ", .FirstPause = 0.5};
constexpr LoadingSequence::RetryPolicy GuestLogin = {
    .ErrorCode = "Cod.0003 - ", .FirstPause = 0.5, .LogText = "Login As Guest Failed! :"};
constexpr LoadingSequence::RetryPolicy InitialProfile = {.ErrorCode = "Cod.0004 - ", .FirstPause = 1};

GameApiClient& Api() { return GameServices::GetService<GameApiClient>(); }

Task<> LoginAsGuest(Ref<LoadingSequence> loading) {
  KvApp::Auth().LogoutCrossUser();
  KvApp::Auth().LogoutGameUser();
  return loading->RetryUntilSuccess([] { return KvApp::Auth().LoginWithInstallation(); }, GuestLogin);
}

Task<> PostInitialProfile() {
  if (KvApp::Auth().GetGameUserId().empty()) return {};  // logged out meanwhile: ReadProfile creates a new account
  const auto& facebook = GameServices::GetService<FacebookClient>();
  if (facebook.IsLoggedIn() && !facebook.GetUserName().empty())
    return Api().PostProfileInfo(facebook.GetUserName(), facebook.GetUserPhotoUrl());
  return Api().PostProfileInfo("Player" + KvApp::Auth().GetGameUserId().substr(0, 4), "default");
}

Task<> CreateInitialProfile(Ref<LoadingSequence> loading) {
  return loading->RetryUntilSuccess(PostInitialProfile, InitialProfile);
}

Task<> ReadProfile(Ref<LoadingSequence> loading) {
  co_await CreateAccount(loading);  // the identity service may have forgotten the user since the last attempt
  loading->BindToCurrentUser();
  std::exception_ptr missing;
  try {
    const JsonDocument response = co_await Api().GetProfile();
    if (response["profile"].IsObject()) co_return;
    throw std::runtime_error("The response holds no profile");
  } catch (const RequestFailureException& failure) {
    if (failure.StatusCode != 404 || !failure.IsRefusal()) throw;
    missing = std::current_exception();
  }
  loading->ConnectionFailed(std::string(ProfileValidation.ErrorCode));
  co_await CreateInitialProfile(loading);
  std::rethrow_exception(missing);  // the next attempt reads the new profile
}

}  // namespace

Task<> CreateAccount(Ref<LoadingSequence> loading) {
  co_await KvApp::Login().RepairLogin();
  if (!PlayerProfile::IsFirstTimeInGame()) co_return;
  co_await LoginAsGuest(loading);
  loading->Show("LoadingMessage1", 0.5f);
  co_await CreateInitialProfile(loading);
}

Task<> ValidateProfile(Ref<LoadingSequence> loading) {
  GameServices::GetService<AnalyticsService>().StartRouterFlow();
  return loading->RetryUntilSuccess([=] { return ReadProfile(loading); }, ProfileValidation);
}

Task<> DetectOtherGameUser(Ref<LoadingSequence>) {
  GameServices::GetService<LastGameUser>().Check();
  co_return;
}

Task<> ClaimMissingRewards(Ref<LoadingSequence>) {
  const bool isDue = KvPlayerPrefs::GetOrDefault(PlayerPrefsConstants::SHOULD_RETRY_CLAIM_AD_REWARD, false);
  if (isDue && !co_await Api().TryClaimVideoAdReward())
    KvDebug::LogWarning("The reward of a watched video can't be claimed yet", "LoadingSequence", SourceTypes::Game);
  Api().RepeatClaims();  // nothing else waits for them
}

}  // namespace Gavelon
