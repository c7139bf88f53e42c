#pragma once

#include "framework/core/signals/SignalDispatcher.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Creates every service of the game and registers it in GameServices, under the type that callers look up. It runs
// once, before the router opens; services live until the game ends. A feature adds its own to the list in services.cpp.
// The client database is registered before that, as soon as it can be opened.
void RegisterServices(SignalDispatcher& dispatcher);

}  // namespace Gavelon
