#include "game/progression/cities/screens/CityScenes.h"

#include "game/core/constants/SceneNameConstants.h"
#include "game/progression/cities/screens/CitySelectionUI.h"

namespace Gavelon {

void RegisterCityScenes(Scenes& scenes) {
  scenes.Register(SceneNameConstants::ProgressionUI, BuildCitySelection, Layer::Panel);
}

}  // namespace Gavelon
