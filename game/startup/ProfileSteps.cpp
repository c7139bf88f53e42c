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
#include "game/core/currencies/CurrencyModel.h"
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

Task<> LoginAsGuest() {
  if (!PlayerProfile::IsFirstTimeInGame()) co_return;  // an earlier attempt has ended late
  const KvLoginResult login = co_await KvApp::Login().Login(Providers::Backend);
  if (!login.Success) throw std::runtime_error(login.Message);
}

Task<> PostInitialProfile() {
  if (KvApp::Auth().GetGameUserId().empty()) return {};  // logged out meanwhile, which ReadProfile notices
  const auto& facebook = GameServices::GetService<FacebookClient>();
  if (facebook.IsLoggedIn() && !facebook.GetUserName().empty())
    return Api().PostProfileInfo(facebook.GetUserName(), facebook.GetUserPhotoUrl());
  return Api().PostProfileInfo("Player" + KvApp::Auth().GetGameUserId().substr(0, 4), "default");
}

Task<> CreateInitialProfile(Ref<LoadingSequence> loading) {
  return loading->RetryUntilSuccess(PostInitialProfile, InitialProfile);
}

Task<> ReadProfile(Ref<LoadingSequence> loading) {
  // The identity service may have forgotten the user since the last attempt.
  if (KvApp::Auth().GetGameUserId().empty()) co_await RequireAccount(loading);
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

// The balances may have been read before the reward of a video arrives.
Task<> ClaimEarnedRewards() {
  const bool isVideoDue = KvPlayerPrefs::GetOrDefault(PlayerPrefsConstants::SHOULD_RETRY_CLAIM_AD_REWARD, false);
  if (isVideoDue && !co_await Api().TryClaimVideoAdReward())
    KvDebug::LogWarning("The reward of a watched video can't be claimed yet", "LoadingSequence", SourceTypes::Game);
  Api().RepeatClaims();  // nothing else waits for them
  if (!isVideoDue) co_return;
  auto& balances = GameServices::GetService<CurrencyModel>();
  balances.InvalidateCache();
  co_await balances.DispatchBalances();
}

}  // namespace

Task<> RequireAccount(Ref<LoadingSequence> loading) {
  co_await KvApp::Login().RepairLogin();
  if (PlayerProfile::IsFirstTimeInGame()) {
    loading->RequireGuest();
    co_await loading->RetryUntilSuccess(LoginAsGuest, GuestLogin);
  } else if (!GameServices::GetService<LastGameUser>().IsNewGuest()) {
    co_return;
  }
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

Task<> ClaimMissingRewards(Ref<LoadingSequence> loading) {
  loading->RunInBackground(ClaimEarnedRewards());
  return {};
}

}  // namespace Gavelon
