/*
 * Destroys the owned services from last to first, emptying each one's slots before its destructor
 * runs.
 */
#include "framework/core/signals/GameServices.h"

namespace KvKit {

void GameServices::Registry::Clear() {
  while (!owned.empty()) {
    const std::shared_ptr<void> last = std::move(owned.back());
    owned.pop_back();
    for (Slot& slot : slots)
      if (slot.owned == last.get()) slot = {};
  }
}

}  // namespace KvKit
