#pragma once

#include "framework/KvKit.h"

namespace KvKit {

class KvInstanceManager;

// Creates the debug panel (KvDebugUI.h). KvApp calls it at the end of start-up, in builds that have debugTools.
class KvDebugTools {
 public:
  // The panel survives scene loads and relaunches. Does nothing when it exists already, even if it is hidden.
  static void InstantiateKvCanvas(KvInstanceManager& instances);
};

}  // namespace KvKit
