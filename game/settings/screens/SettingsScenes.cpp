#include "engine/core/Scenes.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/settings/screens/FakeDoorButton.h"
#include "game/settings/screens/RatingView.h"
#include "game/settings/screens/SettingsUI.h"

namespace Gavelon {

void RegisterSettingsScenes(Scenes& scenes) {
  scenes.Register(SceneNameConstants::SettingsUI, BuildSettings, Layer::Popup);
  scenes.Register(SceneNameConstants::RatingPopup, BuildRatingPopup, Layer::Popup);
  scenes.Register(SceneNameConstants::PopupFakeDoor, BuildFakeDoorPopup, Layer::Popup);
}

}  // namespace Gavelon
