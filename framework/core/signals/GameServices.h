#pragma once

#include <concepts>
#include <cstddef>
#include <memory>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/Ref.h"
#include "engine/core/Runtime.h"
#include "engine/data/TypeName.h"
#include "framework/core/signals/TypeNumber.h"

namespace KvKit {

// The service locator for the game's own services. A service is found only under the exact type it was registered with.
//
//   GameServices::RegisterService<IScoreModel>(std::make_unique<ScoreModel>(...));
//   GameServices::RegisterService<MenuController>(*this);             // a component, owned by its scene
//   GameServices::GetService<SignalDispatcher>().Dispatch<OnLevelEnded>();
class GameServices {
 public:
  // Takes ownership. The service lives until Clear() or the end of the game, even if it is replaced, because other
  // services may refer to it. Services are destroyed in the reverse order of registration.
  template <class T, std::derived_from<T> Made>
  static Made& RegisterService(std::unique_ptr<Made> service) {
    Made& result = *service;
    Registry& registry = System<Registry>();
    registry.SlotOf<T>() = {static_cast<T*>(&result), nullptr, &result};
    registry.owned.emplace_back(std::move(service));
    return result;
  }

  // Registers a service that is owned elsewhere, such as a component. It is unregistered when it is destroyed.
  template <class T, std::derived_from<T> Made>
    requires std::derived_from<Made, Referable>
  static void RegisterService(Made& service) {
    System<Registry>().SlotOf<T>() = {static_cast<T*>(&service), service, nullptr};
  }

  // Unregisters the service.
  template <class T>
  static void RegisterService(std::nullptr_t) {
    System<Registry>().SlotOf<T>() = {};
  }

  // The service that was registered last under this type. Throws std::logic_error if there is none.
  template <class T>
  static T& GetService() {
    if (T* service = FindService<T>()) return *service;
    throw std::logic_error("Nobody has registered the service " + std::string(ShortTypeName<T>()));
  }

  // Like GetService, but returns null if there is none.
  template <class T>
  static T* FindService() {
    const Slot& slot = System<Registry>().SlotOf<T>();
    return slot.owned || slot.life ? static_cast<T*>(slot.service) : nullptr;
  }

  // Destroys the services that it owns. No screen that uses them may be open, and none of them may be the caller.
  static void Clear() { System<Registry>().Clear(); }

 private:
  struct Slot {
    void* service = nullptr;
    Ref<Referable> life;    // set if the service is owned elsewhere
    void* owned = nullptr;  // the service's own address, if the registry owns it
  };

  struct Registry {
    static constexpr bool IsSystem = true;

    ~Registry() { Clear(); }
    void Clear();

    template <class T>
    Slot& SlotOf() {
      const std::size_t number = TypeNumber<GameServices>::Of<T>();
      if (number >= slots.size()) slots.resize(number + 1);
      return slots[number];
    }

    std::vector<Slot> slots;  // by the type's number
    std::vector<std::shared_ptr<void>> owned;
  };
};

}  // namespace KvKit
