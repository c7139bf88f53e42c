#include "game/startup/screens/StartupScenes.h"

#include "game/core/constants/SceneNameConstants.h"
#include "game/core/router/RouterService.h"
#include "game/startup/screens/DownloadContentView.h"
#include "game/startup/screens/GameFlowController.h"
#include "game/startup/screens/GameInitialization.h"
#include "game/startup/screens/KvInitialization.h"
#include "game/startup/screens/PopUpUI.h"
#include "game/startup/screens/SplashScreenBehaviour.h"

namespace Gavelon {

void RegisterStartupScenes(Scenes& scenes) {
  scenes.Register("PublisherSplash", BuildPublisherSplash);
  scenes.Register(KvInitialization::SceneName, BuildKvInitialization);
  scenes.Register(GameInitialization::SceneName, BuildGameInitialization);
  scenes.Register(RouterService::SceneName, BuildGameFlowRouter);
  scenes.Register(SceneNameConstants::PopupDownloadContent, BuildDownloadContentPopup, Layer::Popup);
  scenes.Register(SceneNameConstants::PopUpUI, BuildPopUpUI, Layer::System);
}

}  // namespace Gavelon
