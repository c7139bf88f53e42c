#include "engine/core/Scenes.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/progression/gacha/screens/GachaInfoPopup.h"
#include "game/progression/gacha/screens/GachaOpenBoxView.h"
#include "game/progression/gacha/screens/GachaPendingView.h"

namespace Gavelon {

void RegisterGachaScenes(Scenes& scenes) {
  scenes.Register(SceneNameConstants::GachaOpen, BuildGachaOpen, Layer::Popup);
  scenes.Register(SceneNameConstants::PopupGachaInfo, BuildGachaInfoPopup, Layer::Popup);
  scenes.Register(SceneNameConstants::PopupGachaPending, BuildGachaPendingPopup, Layer::Popup);
}

}  // namespace Gavelon
