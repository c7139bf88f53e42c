#include "framework/core/signals/GameServices.h"

namespace KvKit {

GameServices::Registry::~Registry() {
  while (!owned.empty()) {
    const std::shared_ptr<void> last = std::move(owned.back());
    owned.pop_back();
    for (Slot& slot : slots)
      if (slot.owned == last.get()) slot = {};
  }
}

}  // namespace KvKit
