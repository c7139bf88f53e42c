#include "framework/core/debug/KvDebugTools.h"

#include "engine/core/Runtime.h"
#include "framework/core/debug/KvDebugCanvas.h"
#include "framework/core/debug/KvDebugUI.h"
#include "framework/core/ui/KvInstanceManager.h"

namespace KvKit {

void KvDebugTools::InstantiateKvCanvas(KvInstanceManager& instances) {
  if (!System<Scenes>().FindFirst<KvDebugUI>()) instances.DontDestroyOnLoad(instances.Instantiate(KvDebugCanvas));
}

}  // namespace KvKit
