#include "engine/core/Scenes.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/progression/events/screens/EventPopups.h"
#include "game/progression/events/screens/EventsScreenUI.h"

namespace Gavelon {

void RegisterEventScenes(Scenes& scenes) {
  scenes.Register(SceneNameConstants::EventsSelectionUI, BuildEventsScreen, Layer::Panel);
  scenes.Register(SceneNameConstants::EventsReward, BuildEventFinishedPopup, Layer::Popup);
  scenes.Register(PopUpEventUI::SceneName, BuildEventPopup, Layer::Popup);
}

}  // namespace Gavelon
