#include "game/gacha/screens/GachaScenes.h"

#include "game/core/constants/SceneNameConstants.h"
#include "game/gacha/screens/GachaOpenBoxView.h"

namespace Gavelon {

void RegisterGachaScenes(Scenes& scenes) {
  scenes.Register(SceneNameConstants::GachaOpen, BuildGachaOpen, Layer::Popup);
}

}  // namespace Gavelon
