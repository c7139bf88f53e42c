#include "engine/core/Scenes.h"
#include "framework/core/signals/GameServices.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/router/RouterService.h"
#include "game/startup/screens/DownloadContentView.h"
#include "game/startup/screens/GameFlowController.h"
#include "game/startup/screens/GameInitialization.h"
#include "game/startup/screens/KvInitialization.h"
#include "game/startup/screens/PopUpUI.h"
#include "game/startup/screens/SplashScreenBehaviour.h"

namespace Gavelon {

// After a save has been restored, the app launches again from here. The services of the previous run end first, or
// their requests and rooms would go on to change the restored data and to open screens.
static void BuildFirstScene(Object& root) {
  GameServices::Clear();
  BuildPublisherSplash(root);
}

void RegisterStartupScenes(Scenes& scenes) {
  scenes.Register("PublisherSplash", BuildFirstScene);
  scenes.Register(KvInitialization::SceneName, BuildKvInitialization);
  scenes.Register(GameInitialization::SceneName, BuildGameInitialization);
  scenes.Register(RouterService::SceneName, BuildGameFlowRouter);
  scenes.Register(SceneNameConstants::PopupDownloadContent, BuildDownloadContentPopup, Layer::Popup);
  scenes.Register(SceneNameConstants::PopUpUI, BuildPopUpUI, Layer::System);
}

}  // namespace Gavelon
