#include "game/lobby/screens/LobbyController.h"

#include <algorithm>

#include "engine/core/Waits.h"
#include "engine/data/Format.h"
#include "engine/motion/Tween.h"
#include "framework/core/analytics/KvAnalytics.h"
#include "framework/core/app/ISession.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/ui/KvBackKeyManager.h"
#include "game/characters/roster/CharacterModel.h"
#include "game/core/analytics/AnalyticsService.h"
#include "game/core/constants/AnalyticsConstants.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/core/lobby/LobbySignals.h"
#include "game/core/popups/screens/BasicPopup.h"
#include "game/core/router/RouterService.h"
#include "game/lobby/LobbyAnalytics.h"
#include "game/lobby/MatchStart.h"
#include "game/lobby/screens/ButtonSelect.h"
#include "game/lobby/tutorial/screens/LobbyOnboardingController.h"
#include "game/pawnshop/shop/IPawnShopModel.h"

namespace Gavelon {

static void UpdateCurrentScreen(const char* screenName) {
  GameServices::GetService<AnalyticsService>().UpdateCurrentScreen(screenName);
}

Ref<LobbyController> LobbyController::GetInstance() { return GameServices::FindService<LobbyController>(); }

void LobbyController::Created() {
  GameServices::RegisterService<LobbyController>(*this);
  GameServices::RegisterService<ILobby>(*this);
  GameServices::GetService<CurrencyModel>().OnRequestFailure.Listen(
      *this, [] { GameServices::GetService<RouterService>().OpenRouter(RoutingSource::Disconnected); });
  // Outside of the pawn shop, the player can go on without it.
  GameServices::GetService<IPawnShopModel>().OnRequestFailure.Listen(*this, [] {
    if (System<Scenes>().IsLoaded(SceneNameConstants::PawnShopLobby))
      GameServices::GetService<RouterService>().OpenRouter(RoutingSource::PawnShopScreen);
  });

  KvApp::Session().SessionStart.Listen(*this, [this] { ReloadOnNewDay(); });  // after a long absence

  std::vector<SceneConfig> scenes;
  for (const SubScreen& screen : subScreens) scenes.push_back({screen.Scene, screen.Group, screen.ClosesMainView});
  sceneFlowController.emplace(std::move(scenes));
  for (const SubScreen& screen : subScreens)
    sceneFlowController->SetCallbackEventForScene(
        screen.Scene, [this, screen] { OnSubScreenOpened(screen); }, [this, screen] { OnSubScreenClosed(screen); });
}

void LobbyController::Started() {
  for (const SubScreen& screen : subScreens)
    if (screen.Button) ConnectButton(screen);
  auctionButton->Clicked.Listen(*this, [this] { ShowLobbyMainScreen(); });
  KvBackKeyManager::Instance().RegisterRecurringBackKeyEvent(*this, [this] { HandleBackkey(); });
  GameServices::GetService<AnalyticsService>().LogLoadToHub();
  UpdateCurrentScreen(ScreenAnalyticConstants::LobbyScreen);
  LogAccessWithPawnShop(*this, "screen_hub");
  GameServices::GetService<CharacterModel>().GetCharacters();  // fills the cache for the sub-screens
  Enter();
}

// The tutorial starts before `turn` ends, so nothing can open between the last step and the tutorial's guide.
Task<> LobbyController::Enter() {
  const Subscription turn = co_await presenting;
  co_await Present(entrySteps);
  onboardingController->RunLobbyOnboarding();
  DisableLobbyLoading();
}

Task<> LobbyController::TriggerLobbyPopups(std::vector<EntryStep> steps) {
  const Subscription turn = co_await presenting;
  if (!onboardingController->IsOnboarding()) co_await Present(std::move(steps));
}

Task<> LobbyController::Present(std::vector<EntryStep> steps) {
  SetHudButtonInteractable(false);
  co_await Until([] { return System<Scenes>().TakesInput(Layer::Screen); });  // an ad of the router may cover the lobby
  co_await RunSteps(std::move(steps));
  SetHudButtonInteractable(true);
}

Task<> LobbyController::RunSteps(std::vector<EntryStep> steps) {
  patience.Renew();
  for (const EntryStep& step : steps) {
    try {
      co_await step.Run(*this);
    } catch (const std::exception& error) {
      co_return LogError(Format("The lobby's entry step {0} failed: {1}", step.Name, error.what()));
    } catch (const TaskCancelled&) {
      co_return LogWarning(Format("The lobby's entry step {0} was cancelled", step.Name));
    }
  }
}

void LobbyController::SetHudButtonInteractable(bool isActive) {
  lobbyButtons->Interactable = isActive;
  lobbyTabs->Alpha = isActive ? 1 : 0.5f;  // unlike the other buttons, a tab has no face that turns grey
}

void LobbyController::DisableLobbyLoading() {
  if (!std::exchange(loadingLobbyPanel->BlocksTaps, false)) return;
  TweenTo(*this, *loadingLobbyPanel, &Widget::Alpha, 0, Theme::Smooth).OnComplete([this] {
    loadingLobbyPanel->GetObject().SetActive(false);
  });
}

// The events and offers of the day come with the configuration, which only the loading sequence reads.
Task<> LobbyController::ReloadOnNewDay() {
  co_await NextFrame();  // until then, the clock shows the time before the absence
  if (isConnecting || System<ServerClock>().UtcNow().Date() == openedOn) co_return;
  GameServices::GetService<RouterService>().OpenRouter(RoutingSource::Initialization);
}

void LobbyController::ConnectButton(const SubScreen& screen) {
  const Object* object = GetObject().FindChild(screen.Button);
  Button* button = object ? object->Get<Button>() : nullptr;
  if (!button) throw std::logic_error(Format("The lobby has no button \"{0}\"", screen.Button));
  button->Clicked.Listen(*this, [this, scene = screen.Scene, isTab = object->Get<ButtonSelect>() != nullptr] {
    if (!isTab) KvApp::Audio().PlaySound("sfx_button_select");  // a tab plays it when it is selected
    OpenSubScreen(scene);
  });
}

Task<Ref<Object>> LobbyController::OpenSubScreen(std::string sceneName, Scenes::BeforeBuild beforeBuild) {
  const Subscription opening = KvBackKeyManager::Instance().LockBackKey(*this);  // it would ask whether to quit
  const auto screen = std::ranges::find(subScreens, sceneName, &SubScreen::Scene);
  if (screen != subScreens.end() && screen->OpenedBefore) {
    co_await sceneFlowController->FinishClosing(sceneName);  // that closes the other one too
    co_await sceneFlowController->LoadSceneAsync(screen->OpenedBefore());
  }
  co_return co_await sceneFlowController->LoadSceneAsync(std::move(sceneName), std::move(beforeBuild));
}

Task<Ref<Object>> LobbyController::OpenProgressionScene() {
  KvApp::Audio().PlaySound("sfx_button_select");
  return OpenSubScreen(SceneNameConstants::ProgressionUI);
}

Task<Ref<Object>> LobbyController::OpenMilestonesUI() { return OpenSubScreen(SceneNameConstants::MilestonesScreen); }

void LobbyController::OnSubScreenOpened(const SubScreen& screen) {
  if (screen.ClosesMainView) {
    if (std::exchange(isLobbyOpen, false)) onCloseLobby();
    SelectTab(screen.Button ? screen.Button : "");
  }
  if (screen.ScreenName) UpdateCurrentScreen(screen.ScreenName);  // first: events are reported with the screen
  if (screen.Opened) screen.Opened();
  if (screen.AccessEvent) KvAnalytics::Instance().SendEvent(screen.AccessEvent);
}

void LobbyController::OnSubScreenClosed(const SubScreen& screen) {
  if (screen.GroupToClose) sceneFlowController->UnloadScenesByGroup(screen.GroupToClose);
  if (screen.Closed) screen.Closed();
}

void LobbyController::ShowLobbyMainScreen() {
  isLobbyOpen = true;
  SelectTab(auctionButton->GetObject().Name);
  onOpenLobby();
  sceneFlowController->UnloadScenes();
  UpdateCurrentScreen(ScreenAnalyticConstants::LobbyScreen);
  LogAccessWithPawnShop(*this, "screen_hub");
  StartTutorialIfDue();
  GameServices::GetService<SignalDispatcher>().Dispatch<OnPawnShopBackToLobbySignal>();
}

Task<> LobbyController::StartTutorialIfDue() {
  const Subscription turn = co_await presenting;
  onboardingController->RunLobbyOnboarding();
}

void LobbyController::SelectTab(std::string_view name) {
  std::vector<ButtonSelect*> tabs;
  GetObject().CollectInChildren(tabs);
  for (ButtonSelect* tab : tabs) tab->ToggleBool(tab->GetObject().Name == name);
}

// A sub-screen that has a back-key action of its own gets the key first.
void LobbyController::HandleBackkey() {
  if (onboardingController->IsOnboarding()) return;
  if (isLobbyOpen)
    ShowPopup(SceneNameConstants::LeaveGamePopup);
  else
    ShowLobbyMainScreen();
}

Task<> LobbyController::InitAuction(std::string cityId, bool offline, bool isEvent, std::string power0,
                                    std::string power1) {
  if (std::exchange(isConnecting, true)) co_return;
  GameServices::GetService<SignalDispatcher>().Dispatch<OnAuctionOpen>();
  DisableLobbyLoading();
  loadingGamePanel->GetObject().SetActive(true);
  // Without an owner, the action lies over the open sub-screens too.
  const Subscription ignoringBackKey = KvBackKeyManager::Instance().RegisterRecurringBackKeyEvent([] {});

  if (offline)
    co_await System<Scenes>().Load(SceneNameConstants::GameMainOffline);
  else
    co_await StartMatch({cityId, isEvent}, power0, power1, *this);

  // A match that opens destroys the lobby, and this task with it.
  isConnecting = false;
  loadingGamePanel->GetObject().SetActive(false);
}

Task<> LobbyController::InitEventAuction(std::string eventId, std::string power0, std::string power1) {
  return InitAuction(std::move(eventId), false, true, std::move(power0), std::move(power1));
}

}  // namespace Gavelon
