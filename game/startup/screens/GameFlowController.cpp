#include "game/startup/screens/GameFlowController.h"

#include "engine/core/PlatformInfo.h"
#include "engine/ui/Widgets.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalBoard.h"
#include "framework/services/localization/Localize.h"
#include "game/core/audio/BgmManager.h"
#include "game/core/constants/AssetConstants.h"
#include "game/core/constants/PlayerPrefsConstants.h"
#include "game/core/router/RouterService.h"
#include "game/onboarding/OnboardingAnalytics.h"
#include "game/startup/screens/PopUpUI.h"
#include "game/startup/screens/TitleScreen.h"

namespace Gavelon {

void GameFlowController::Started() {
  loading.Changed.Listen(*this, [this] {
    loadingProgress->Reached = loading.Progress();
    if (!loading.Message().empty()) Localize(*loadingDescriptionText, loading.Message());
  });
  loading.ConnectionFailed.Listen(*this, [](const std::string& code) { OpenConnectionErrorPopup(code); });
  const auto request = GameServices::GetService<SignalBoard>().Consume<RoutingRequest>();
  Init(request ? request->Source : RoutingSource::Initialization);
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
      OpenConnectionErrorPopup(Format("Cod.0001:{0}Fail - ", EnumName(source)));
      break;
    default:
      break;
  }
  if (LoadingSequence::IsFirstTimeInGame())
    LoadLoginPopUp();
  else
    loading.Run(routingSource);
}

void GameFlowController::LoadLoginPopUp() {
  GameServices::GetService<BgmManager>().PlayBgm(BGMFiles::Lobby);
  loadingIndicator->GetObject().SetActive(false);
  SocialLogin->GetObject().SetActive(true);
  playButton->Clicked.Listen(*this, [this] { PlayAsGuest(); });
  KvPlayerPrefs::Set(PlayerPrefsConstants::USED_SOCIAL_LOGIN_SCREEN, true);
}

void GameFlowController::PlayAsGuest() {
  SocialLogin->GetObject().SetActive(false);
  loadingIndicator->GetObject().SetActive(true);
  OnboardingAnalytics::TriggerAction(OnboardingActions::FTUEIntro_Play);
  loading.Run(routingSource);
}

static void AddLoadingIndicator(Object& root, GameFlowController& controller) {
  Box& indicator = AddWidget<Box>(root, "LoadingIndicator").At(Anchor::Bottom, {0, 140}).Sized(960, 200);
  indicator.Style = Theme::Surface(Theme::Night, Theme::PanelRadius, 0, 24);
  controller.loadingIndicator = indicator;
  controller.loadingDescriptionText =
      AddText(indicator, "Message", Localized("LoadingMessage_Config_1"), Theme::Body, Theme::Cream)
          .Across(Anchor::Bottom, 60, Theme::Gap, 34);
  Slider& bar = AddProgressBar(indicator, "Progress").Across(Anchor::Top, 44, 90, -50);
  controller.loadingProgress = bar.GetObject().Add<LoadingBar>();
  Image& truck = AddImage(bar, "Truck", "truck").At(Anchor::UpperLeft, {0, -18}).Sized(190, 190);
  truck.Pivot = Anchor::Bottom;
  bar.Changed.Listen(truck, [&truck](float value) { truck.AnchorMin.x = truck.AnchorMax.x = value; });
}

static void AddLogin(Object& root, GameFlowController& controller) {
  Stack& login = AddPanel(root, "SocialLogin").At(Anchor::Bottom, {0, 140}).Sized(960, 0);
  login.FitsContent = true;
  AddHeader(login, Localized("LoginTitle"));
  AddImage(login, "Picture", "gavel").Sized(280, 280);
  controller.playButton = AddButton(login, "PlayAsGuest", Localized("LoginGuestButton"));
  controller.SocialLogin = login;
  login.GetObject().SetActive(false);
}

void BuildGameFlowRouter(Object& root) {
  auto& controller = root.Add<GameFlowController>();
  AddTitleScreen(root);
  AddLoadingIndicator(root, controller);
  AddLogin(root, controller);
  AddText(root, "Version", "Version " + System<PlatformInfo>().AppVersion, Theme::Small)
      .At(Anchor::Bottom, {0, 44})
      .Sized(400, 44);
}

}  // namespace Gavelon
