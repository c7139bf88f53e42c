#include "game/scenes.h"

#include "engine/core/Runtime.h"
#include "engine/core/Scenes.h"
#include "game/consent/screens/GdprView.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/router/RouterService.h"
#include "game/core/screens/PopUpUI.h"
#include "game/core/screens/PopupWait.h"
#include "game/lobby/screens/LobbyScreen.h"
#include "game/startup/screens/DownloadContentView.h"
#include "game/startup/screens/GameFlowController.h"
#include "game/startup/screens/GameInitialization.h"
#include "game/startup/screens/KvInitialization.h"
#include "game/startup/screens/SplashScreenBehaviour.h"

namespace Gavelon {

namespace {

struct SceneRow {
  const char* Name;
  void (*Build)(Object& root);
};

constexpr SceneRow Rows[] = {
    // Launch and routing
    {"PublisherSplash", BuildPublisherSplash},
    {KvInitialization::SceneName, BuildKvInitialization},
    {GameInitialization::SceneName, BuildGameInitialization},
    {RouterService::SceneName, BuildGameFlowRouter},
    {SceneNameConstants::GdprPopup, BuildGdprPopup},
    {SceneNameConstants::PopupDownloadContent, BuildDownloadContentPopup},
    {SceneNameConstants::PopUpUI, BuildPopUpUI},
    {PopupWaitController::POPUP_SCENE_NAME, BuildPopupWait},

    // Lobby
    {SceneNameConstants::Lobby, BuildLobby},
};

}  // namespace

void RegisterScenes() {
  for (const SceneRow& row : Rows) System<Scenes>().Register(row.Name, row.Build);
}

}  // namespace Gavelon
