#pragma once

#include "engine/core/Scenes.h"
#include "game/Gavelon.h"

namespace Gavelon {

class AuctionController;

// Adds all that lives as long as the match to the scene of its controller.
void BuildMatchScene(AuctionController& controller);

void RegisterMatchScenes(Scenes& scenes);

}  // namespace Gavelon
