#include "game/startup/screens/GameFlowController.h"

#include "engine/core/PlatformInfo.h"
#include "engine/ui/Widgets.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalBoard.h"
#include "framework/services/localization/Localize.h"
#include "game/ads/IAdsService.h"
#include "game/core/audio/BgmManager.h"
#include "game/core/constants/AdLocationConstants.h"
#include "game/core/constants/AssetConstants.h"
#include "game/core/constants/PlayerPrefsConstants.h"
#include "game/core/profile/PlayerProfile.h"
#include "game/core/router/RouterService.h"
#include "game/core/screens/TitleScreen.h"
#include "game/onboarding/OnboardingAnalytics.h"
#include "game/settings/screens/PrivacyButton.h"
#include "game/startup/screens/PopUpUI.h"
#include "game/startup/screens/SocialLoginButtons.h"

namespace Gavelon {

void GameFlowController::Started() {
  loading.Changed.Listen(*this, [this] {
    loadingProgress->Reached = loading.Progress();
    if (loading.Progress() >= 1) loadingProgress->Bar->SetValue(1);  // there is no time left to glide
    if (!loading.Message().empty()) Localize(*loadingDescriptionText, loading.Message());
  });
  loading.ConnectionFailed.Listen(*this, [](const std::string& code) { OpenConnectionErrorPopup(code); });
  loading.LoginNeeded.Listen(*this, [this] { LoadLoginPopUp(); });
  const auto request = GameServices::GetService<SignalBoard>().Consume<RoutingRequest>();
  Init(request ? request->Source : RoutingSource::Initialization);
}

// A new player sees none until the second start. The lobby loads behind the ad.
static void OpenInterstitial() {
  auto& ads = GameServices::GetService<IAdsService>();
  if (KvPlayerPrefs::GetOrDefault(PlayerPrefsConstants::SESSION_COUNTER, 0) > 1 && ads.CanShowInterstitialAd())
    ads.ShowInterstitialVideo(AdLocationConstants::EndAuctionMapScreenAdLocation);
}

void GameFlowController::Init(RoutingSource source) {
  routingSource = source;
  switch (source) {
    case RoutingSource::RequiredUpdate:
      loadingIndicator->GetObject().SetActive(false);
      OpenRequiredUpdatePopup();
      return;
    case RoutingSource::ServerMaintenance:
      loadingIndicator->GetObject().SetActive(false);
      OpenServerMaintenancePopup();
      return;
    case RoutingSource::Disconnected:
    case RoutingSource::PawnShopScreen:
      // Without a game user every request fails, whatever the connection.
      if (!PlayerProfile::IsFirstTimeInGame())
        OpenConnectionErrorPopup(Format("Cod.0001:{0}Fail - ", EnumName(source)));
      break;
    case RoutingSource::ResultSend:
      OpenInterstitial();
      break;
    default:
      break;
  }
  loading.Run(routingSource);
}

void GameFlowController::LoadLoginPopUp() {
  GameServices::GetService<BgmManager>().PlayBgm(BGMFiles::Lobby);
  loadingIndicator->GetObject().SetActive(false);
  AddLogin();
  playButton->Clicked.Listen(*this, [this] { PlayAsGuest(); });
  KvPlayerPrefs::Set(PlayerPrefsConstants::USED_SOCIAL_LOGIN_SCREEN, true);
}

void GameFlowController::PlayAsGuest() {
  SocialLogin->GetObject().SetActive(false);
  loadingIndicator->GetObject().SetActive(true);
  OnboardingAnalytics::TriggerAction(OnboardingActions::FTUEIntro_Play);
  loading.RunAsGuest(routingSource);
}

static void AddLoadingIndicator(Object& root, GameFlowController& controller) {
  LoadingBar& bar = AddLoadingBar(root, LoadingBar::Phase::Router);
  controller.loadingProgress = bar;
  controller.loadingIndicator = bar.GetObject().GetWidget();
  controller.loadingDescriptionText = bar.Message;
}

// Adds the buttons late, because only a login module that is ready knows which accounts it can offer.
void GameFlowController::AddLogin() {
  Stack& login = AddPanel(GetObject(), "SocialLogin").At(Anchor::Bottom, {0, 108}).Sized(880, 0);
  login.FitsContent = true;
  AddHeader(login, Localized("LoginTitle"));
  AddSocialLoginButtons(login);
  playButton = AddButton(login, "PlayAsGuest", Localized("LoginGuestButton"));
  AddPrivacyButton(login);
  SocialLogin = login;
}

void BuildGameFlowRouter(Object& root) {
  auto& controller = root.Add<GameFlowController>();
  AddTitleScreen(root);
  AddLoadingIndicator(root, controller);
  AddText(root, "Version", "Version " + System<PlatformInfo>().AppVersion, Theme::Small, Theme::Kraft.Edge)
      .At(Anchor::Bottom, {0, 44})
      .Sized(400, 44);
}

}  // namespace Gavelon
