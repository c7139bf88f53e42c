#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Lock.h"
#include "engine/ui/Button.h"
#include "framework/core/async/Patience.h"
#include "game/core/api/ServerClock.h"
#include "game/core/lobby/ILobby.h"
#include "game/core/scenes/SceneFlowController.h"
#include "game/lobby/screens/EntrySteps.h"
#include "game/lobby/screens/SubScreens.h"

namespace Gavelon {

class LobbyOnboardingController;

// The hub of the lobby. It presents what has happened since the player was last here, switches between the main view
// and the sub-screens, and starts matches. It knows no feature; a feature adds
// - a row to EntrySteps.cpp, for something to present when the lobby opens,
// - a row to SubScreens.cpp, for a screen that opens over the lobby,
// - a line to LobbyView.cpp, for a button or a tab.
//
//   if (const auto lobby = LobbyController::GetInstance()) lobby->InitAuction(cityId, false, false, powerId, "");
class LobbyController final : public Component, public ILobby {
 public:
  std::vector<EntryStep> entrySteps = LobbyEntrySteps();
  std::vector<SubScreen> subScreens = LobbySubScreens();

  Ref<Widget> lobbyButtons;       // the parent of all that the entry sequence locks
  Ref<Widget> lobbyTabs;          // the sub-screens' tabs, and that of the main view
  Ref<Button> auctionButton;      // the tab of the main view
  Ref<Widget> loadingLobbyPanel;  // covers the lobby until there is something to see
  Ref<Widget> loadingGamePanel;   // covers it, and its sub-screens, while a match is being connected
  Ref<LobbyOnboardingController> onboardingController;
  Patience patience;  // for the requests of the entry steps

  Event<> onOpenLobby;   // the main view is shown again
  Event<> onCloseLobby;  // a sub-screen has taken its place

  // Empty while no lobby is open.
  static Ref<LobbyController> GetInstance();

  void Created() override;
  void Started() override;

  // Opens a scene of the table, unless it is open, and returns its root. The root is empty if the scene didn't open.
  Task<Ref<Object>> OpenSubScreen(std::string sceneName, Scenes::BeforeBuild beforeBuild = nullptr) override;
  Task<Ref<Object>> OpenProgressionScene() override;
  Task<Ref<Object>> OpenMilestonesUI();
  void ShowLobbyMainScreen() override;  // closes all sub-screens

  // Takes a seat and opens the match in place of the lobby. If that fails three times, the lobby stays as it is. A
  // call during the attempts does nothing. A power may be empty.
  Task<> InitAuction(std::string cityId, bool offline, bool isEvent, std::string power0, std::string power1) override;
  Task<> InitEventAuction(std::string eventId, std::string power0, std::string power1) override;

  // Presents something that isn't the answer to a tap: one step after the other, with the buttons locked. During the
  // tutorial it presents nothing: the steps of the next entry into the lobby do.
  Task<> TriggerLobbyPopups(std::vector<EntryStep> steps);

  void SetHudButtonInteractable(bool isActive);
  void DisableLobbyLoading();

 private:
  Task<> Enter();
  Task<> StartTutorialIfDue();
  Task<> Present(std::vector<EntryStep> steps);
  Task<> RunSteps(std::vector<EntryStep> steps);
  Task<> ReloadOnNewDay();
  void ConnectButton(const SubScreen& screen);
  void OnSubScreenOpened(const SubScreen& screen);
  void OnSubScreenClosed(const SubScreen& screen);
  void SelectTab(std::string_view name);
  void HandleBackkey();

  std::optional<SceneFlowController> sceneFlowController;
  Lock presenting;  // while steps run, or the tutorial starts
  const DateTime openedOn = System<ServerClock>().UtcNow().Date();
  bool isConnecting = false;
  bool isLobbyOpen = true;
};

}  // namespace Gavelon
