#include "engine/core/Scenes.h"
#include "game/consent/screens/GdprView.h"
#include "game/core/constants/SceneNameConstants.h"

namespace Gavelon {

void RegisterConsentScenes(Scenes& scenes) {
  scenes.Register(SceneNameConstants::GdprPopup, BuildGdprPopup, Layer::Popup);
}

}  // namespace Gavelon
