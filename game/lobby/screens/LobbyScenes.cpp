#include "engine/core/Scenes.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/lobby/screens/EditPlayerNamePanel.h"
#include "game/lobby/screens/LeaveGame.h"
#include "game/lobby/screens/LobbyView.h"

namespace Gavelon {

void RegisterLobbyScenes(Scenes& scenes) {
  scenes.Register(SceneNameConstants::Lobby, BuildLobby);
  scenes.Register(SceneNameConstants::LeaveGamePopup, BuildLeaveGame, Layer::Popup);
  scenes.Register(SceneNameConstants::EditPlayerNameUI, BuildEditPlayerNamePanel, Layer::Popup);
}

}  // namespace Gavelon
