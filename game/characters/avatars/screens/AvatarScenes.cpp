#include "engine/core/Scenes.h"
#include "game/characters/avatars/screens/AvatarCustomizationUI.h"
#include "game/characters/avatars/screens/AvatarPopups.h"
#include "game/core/constants/SceneNameConstants.h"

namespace Gavelon {

void RegisterAvatarScenes(Scenes& scenes) {
  scenes.Register(SceneNameConstants::AvatarCustomizationScene, BuildAvatarCustomization, Layer::Panel);
  scenes.Register(SceneNameConstants::AvatarOnboardingScene, BuildAvatarOnboarding, Layer::Popup);
  scenes.Register(SceneNameConstants::PopupAvatarQuitConfirmation, BuildAvatarQuitConfirmation, Layer::Popup);
}

}  // namespace Gavelon
