#pragma once

#include "framework/core/ui/BackKeyStack.h"
#include "framework/core/ui/KvSingleton.h"

namespace KvKit {

// The back key of the framework's own screens, from the first frame on. The game's screens bring their own stacks.
class KvBackKeyManager final : public KvSingleton<KvBackKeyManager, BackKeyStack> {};

}  // namespace KvKit
