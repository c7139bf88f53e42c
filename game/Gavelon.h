#pragma once

#include "framework/KvKit.h"

// The game's namespace, in which the names of the engine and the framework need no prefix. Every header of game/
// includes this one.

namespace Gavelon {
using namespace Engine;
using namespace KvKit;
}  // namespace Gavelon
