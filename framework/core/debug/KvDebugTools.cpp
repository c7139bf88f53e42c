#include "framework/core/debug/KvDebugTools.h"

#include "engine/core/Runtime.h"
#include "framework/core/debug/KvDebugCanvas.h"
#include "framework/core/debug/KvDebugUI.h"
#include "framework/core/ui/KvInstanceManager.h"

namespace KvKit {

// The instance manager would destroy the panel at KvApp::Shutdown, while the log settings that it shows live on.
void KvDebugTools::InstantiateKvCanvas(KvInstanceManager& instances) {
  auto& scenes = System<Scenes>();
  if (!scenes.FindFirst<KvDebugUI>()) scenes.Keep(instances.Instantiate(KvDebugCanvas));
}

}  // namespace KvKit
