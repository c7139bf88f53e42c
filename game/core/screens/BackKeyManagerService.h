#pragma once

#include "framework/core/signals/GameServices.h"
#include "framework/core/ui/BackKeyStack.h"
#include "framework/core/ui/KvBackKeyManager.h"
#include "game/Gavelon.h"

namespace Gavelon {

// The device's back key on the game's own screens. Each root screen brings one in its scene and registers it in
// GameServices, in place of that of the screen before; its popups put their actions onto it.
class BackKeyManagerService final : public BackKeyStack {};

// The stack that hears the key now: that of the root screen, or the framework's own while there is none.
inline BackKeyStack& LiveBackKeys() {
  auto* service = GameServices::FindService<BackKeyManagerService>();
  return service && service->IsActive() ? static_cast<BackKeyStack&>(*service) : KvBackKeyManager::Instance();
}

}  // namespace Gavelon
