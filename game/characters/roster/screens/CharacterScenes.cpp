#include "engine/core/Scenes.h"
#include "game/characters/roster/screens/CharacterOnboardingPopup.h"
#include "game/characters/roster/screens/CharacterSelectUI.h"
#include "game/characters/roster/screens/CharacterUI.h"
#include "game/core/constants/SceneNameConstants.h"

namespace Gavelon {

void RegisterCharacterScenes(Scenes& scenes) {
  scenes.Register(SceneNameConstants::CharScreenUI, BuildCharacterScreen, Layer::Panel);
  scenes.Register(SceneNameConstants::CharSelect, BuildCharacterPopup, Layer::Popup);
  scenes.Register(SceneNameConstants::CharacterOnboardingPopup, BuildCharacterOnboardingPopup, Layer::Popup);
}

}  // namespace Gavelon
