#pragma once

#include "engine/core/Object.h"
#include "game/Gavelon.h"

namespace Gavelon {

void BuildLobby(Object& root);

}  // namespace Gavelon
