#pragma once

#include "engine/core/Scenes.h"
#include "framework/KvKit.h"

namespace KvKit {

// The debug button and the panel that it opens. KvDebugUI has their behaviour.
extern const Template KvDebugCanvas;

}  // namespace KvKit
