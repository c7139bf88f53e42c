#pragma once

// The reusable app framework: everything that an app of ours needs besides its own game. It speaks the engine's
// vocabulary without a prefix. Every header of framework/ includes this one.

namespace Engine {}

namespace KvKit {
using namespace Engine;
}
