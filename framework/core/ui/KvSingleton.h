#pragma once

#include <stdexcept>
#include <string>

#include "engine/core/Component.h"
#include "engine/core/Runtime.h"
#include "engine/core/Scenes.h"
#include "engine/data/TypeName.h"
#include "framework/core/ui/KvInstanceManager.h"

namespace KvKit {

// The base of components that exist once in a running game and survive scene loads. The first one that is created, by a
// scene or by the first call of Instance(), becomes the instance. Any later one destroys its own object.
//
//   class KvInitialization final : public KvSingleton<KvInitialization> { ... };
//   KvInitialization::Instance().Restart();
//
// A class that overrides Created must call KvSingleton::Created first.
template <class T>
class KvSingleton : public Component {
 public:
  static T& Instance() { return Known() ? *Known() : Init(); }

  static T& Init() {
    if (Known()) throw std::logic_error("A singleton must be initialized only once");
    return System<Scenes>().CreateObject(std::string(ShortTypeName<T>())).template Add<T>();
  }

  void Created() override {
    if (Known()) return GetObject().Destroy();
    Known() = static_cast<T&>(*this);
    System<KvInstanceManager>().DontDestroyOnLoad(GetObject());
  }

 private:
  struct Slot {
    static constexpr bool IsSystem = true;

    Ref<T> instance;
  };
  static Ref<T>& Known() { return System<Slot>().instance; }
};

}  // namespace KvKit
