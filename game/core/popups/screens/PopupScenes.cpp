#include "engine/core/Scenes.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/popups/screens/NoCurrencyPopup.h"
#include "game/core/popups/screens/PopupWait.h"

namespace Gavelon {

void RegisterPopupScenes(Scenes& scenes) {
  scenes.Register(PopupWaitController::POPUP_SCENE_NAME, BuildPopupWait, Layer::System, Scenes::Lifetime::Persistent);
  scenes.Register(SceneNameConstants::HaulNoCurrencyPopup, BuildNoCurrencyPopup, Layer::Popup);
  scenes.Register(SceneNameConstants::PopupNoAnswer, BuildNoAnswerPopup, Layer::Popup);
}

}  // namespace Gavelon
