#include "engine/core/Scenes.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/progression/cities/screens/CitySelectionUI.h"
#include "game/progression/cities/screens/InitNewLevelAnimationController.h"

namespace Gavelon {

void RegisterCityScenes(Scenes& scenes) {
  scenes.Register(SceneNameConstants::ProgressionUI, BuildCitySelection, Layer::Panel);
  scenes.Register(InitNewLevelAnimationController::SceneName, BuildUnlockNewCity, Layer::Popup);
}

}  // namespace Gavelon
