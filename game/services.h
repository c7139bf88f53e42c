#pragma once

#include "framework/core/signals/SignalDispatcher.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Makes every service of the game and registers it in GameServices, under the type that its users ask for. It happens
// once, before the router opens; services live until the game ends. A feature adds its own to the list in services.cpp.
void RegisterServices(SignalDispatcher& dispatcher);

}  // namespace Gavelon
