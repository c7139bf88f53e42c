#include "engine/core/Scenes.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/progression/league/screens/LeagueFinishedPopup.h"
#include "game/progression/league/screens/LeagueInfoView.h"
#include "game/progression/league/screens/LeaguePopups.h"

namespace Gavelon {

void RegisterLeagueScenes(Scenes& scenes) {
  scenes.Register(SceneNameConstants::LeagueInfo, BuildLeagueInfo, Layer::Panel);
  scenes.Register(SceneNameConstants::PopupPlayerOffLeague, BuildPopupPlayerOffLeague, Layer::Popup);
  scenes.Register(SceneNameConstants::LeagueOnboardingPopup, BuildLeagueOnboardingPopup, Layer::Popup);
  scenes.Register(SceneNameConstants::LeagueFinishedPopup, BuildLeagueFinishedPopup, Layer::Popup);
}

}  // namespace Gavelon
