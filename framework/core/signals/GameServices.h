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

// Where the services of the running game are found, each under exactly the type that its users ask for.
//
//   GameServices::RegisterService<IPawnShopModel>(std::make_unique<PawnShopModel>(...));
//   GameServices::RegisterService<LobbyController>(*this);            // a component that stands for itself
//   GameServices::GetService<SignalDispatcher>().Dispatch<OnAuctionFinished>();
class GameServices {
 public:
  // Hands the service over. It lives as long as the game, even when another takes its place, because others may have
  // been built with it. Services end in the reverse order of their registration.
  template <class T, std::derived_from<T> Made>
  static Made& RegisterService(std::unique_ptr<Made> service) {
    Made& result = *service;
    Registry& registry = System<Registry>();
    registry.SlotOf<T>() = {static_cast<T*>(&result), nullptr, &result};
    registry.owned.emplace_back(std::move(service));
    return result;
  }

  // Registers what somebody else owns: a component of an open scene. Nothing is found here once it has gone.
  template <class T, std::derived_from<T> Made>
    requires std::derived_from<Made, Referable>
  static void RegisterService(Made& service) {
    System<Registry>().SlotOf<T>() = {static_cast<T*>(&service), service, nullptr};
  }

  // From now on there is no such service.
  template <class T>
  static void RegisterService(std::nullptr_t) {
    System<Registry>().SlotOf<T>() = {};
  }

  // The service that was registered last under the type. To ask for one that isn't there is an error.
  template <class T>
  static T& GetService() {
    if (T* service = FindService<T>()) return *service;
    throw std::logic_error("Nobody has registered the service " + std::string(ShortTypeName<T>()));
  }

  // Or nothing, for those who can do without.
  template <class T>
  static T* FindService() {
    const Slot& slot = System<Registry>().SlotOf<T>();
    return slot.owned || slot.life ? static_cast<T*>(slot.service) : nullptr;
  }

 private:
  struct Slot {
    void* service = nullptr;
    Ref<Referable> life;    // of a service that somebody else owns
    void* owned = nullptr;  // the service's own address, if the registry owns it
  };

  struct Registry {
    static constexpr bool IsSystem = true;

    ~Registry();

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
