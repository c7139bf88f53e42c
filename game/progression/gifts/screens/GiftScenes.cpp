#include "engine/core/Scenes.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/progression/gifts/screens/GiveGiftsPopup.h"

namespace Gavelon {

void RegisterGiftScenes(Scenes& scenes) {
  scenes.Register(SceneNameConstants::PopupGiveGifts, BuildGiveGiftsPopup, Layer::Popup);
}

}  // namespace Gavelon
