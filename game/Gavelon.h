#pragma once

#include "framework/KvKit.h"

// The game. It speaks the vocabulary of the engine and the framework without a prefix. Every header of game/ includes
// this one.

namespace Gavelon {
using namespace Engine;
using namespace KvKit;
}  // namespace Gavelon
