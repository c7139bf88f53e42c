#include "framework/core/signals/GameServices.h"

namespace KvKit {

GameServices::Registry::~Registry() {
  while (!owned.empty()) {
    const std::shared_ptr<void> last = std::move(owned.back());
    owned.pop_back();
    for (Place& place : places)
      if (place.owned == last.get()) place = {};
  }
}

}  // namespace KvKit
