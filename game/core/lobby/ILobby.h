#pragma once

#include <string>

#include "engine/core/Scenes.h"
#include "engine/core/Task.h"
#include "framework/core/signals/GameServices.h"
#include "game/Gavelon.h"

namespace Gavelon {

// What a screen that opens over the lobby may ask of it. LobbyController has the rules of each call.
//
//   if (ILobby* lobby = GameServices::FindService<ILobby>()) lobby->ShowLobbyMainScreen();   // null while none is open
class ILobby {
 public:
  virtual ~ILobby() = default;

  virtual void ShowLobbyMainScreen() = 0;
  virtual Task<Ref<Object>> OpenSubScreen(std::string sceneName, Scenes::BeforeBuild beforeBuild = nullptr) = 0;
  virtual Task<Ref<Object>> OpenProgressionScene() = 0;
  virtual Task<> InitAuction(std::string cityId, bool offline, bool isEvent, std::string power0,
                             std::string power1) = 0;
  virtual Task<> InitEventAuction(std::string eventId, std::string power0, std::string power1) = 0;
};

}  // namespace Gavelon
