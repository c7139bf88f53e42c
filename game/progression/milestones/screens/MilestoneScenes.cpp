#include "engine/core/Scenes.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/progression/milestones/screens/MilestoneAchievedUI.h"
#include "game/progression/milestones/screens/MilestoneUI.h"

namespace Gavelon {

void RegisterMilestoneScenes(Scenes& scenes) {
  scenes.Register(SceneNameConstants::MilestoneAchievedPopUp, BuildMilestoneAchievedPopup, Layer::Popup);
  scenes.Register(SceneNameConstants::MilestonesScreen, BuildMilestonesScreen, Layer::Panel);
}

}  // namespace Gavelon
