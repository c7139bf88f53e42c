#include "game/lobby/screens/LobbyScenes.h"

#include "game/core/constants/SceneNameConstants.h"
#include "game/lobby/screens/LobbyScreen.h"

namespace Gavelon {

void RegisterLobbyScenes(Scenes& scenes) { scenes.Register(SceneNameConstants::Lobby, BuildLobby); }

}  // namespace Gavelon
