#include "engine/core/Scenes.h"
#include "game/auction/results/screens/CollectUI.h"
#include "game/auction/results/screens/ResultsController.h"
#include "game/core/constants/SceneNameConstants.h"

namespace Gavelon {

void RegisterResultsScenes(Scenes& scenes) {
  scenes.Register(SceneNameConstants::CollectUI, BuildCollectUI, Layer::Panel);
  scenes.Register(SceneNameConstants::ResultsSceneUI, BuildResults, Layer::Panel);
}

}  // namespace Gavelon
