#pragma once

// The reusable app framework: everything that an app of ours needs besides its own game. In its namespace, the
// engine's names need no prefix. Every header of framework/ includes this one.

namespace Engine {}

namespace KvKit {
using namespace Engine;
}
