#pragma once

#include <concepts>
#include <memory>
#include <stdexcept>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/data/TypeName.h"

namespace Engine {

// A type that System<T>() may return. A class opts in with
//
//   static constexpr bool IsSystem = true;
//
// Any other type doesn't compile, so asking for a game service here by mistake can't create a second instance of it.
template <class S>
concept SystemType = S::IsSystem;

// One running game: its clock, its loop, its scenes, and one instance of every other system. There is no other global
// state, so each test creates its own Runtime and starts from scratch.
//
//   System<Clock>().GameTime();          // the running game's clock, from anywhere
//   runtime.Provide<IHttp, CurlHttp>();  // chooses an implementation, before its first use
//
// A default-constructible system is created on first use. Systems are destroyed in the reverse order of creation.
//
// One frame runs in this order:
//  1. input, focus and pause events (the window loop or the test delivers them before it calls Frame)
//  2. posted work: finished requests, resumed tasks, posted functions, elapsed waits; each kind first in, first out
//  3. `Started` of new components
//  4. `Update` of every active component
//  5. tasks that wait for the next frame or for a condition
//  6. animators, tweens, timelines
//  7. `LateUpdate`
//  8. tasks that wait for the end of the frame
//  9. changes requested during the frame: destructions, then scenes that close and open
// 10. drawing, if there is a screen (the window loop does it after Frame)
class Runtime {
 public:
  Runtime();
  ~Runtime();
  Runtime(const Runtime&) = delete;
  Runtime& operator=(const Runtime&) = delete;

  static Runtime& Current() { return *current; }

  // Runs one frame of this many real seconds.
  void Frame(double seconds);

  // Creates a `Made` and registers it as the S of this game.
  template <class S, std::derived_from<S> Made = S, class... Arguments>
  Made& Provide(Arguments&&... arguments) {
    auto made = std::make_shared<Made>(std::forward<Arguments>(arguments)...);
    Made& result = *made;
    Put(IdOf<S>(), static_cast<S*>(made.get()), std::move(made));
    return result;
  }

  // Like Provide, for an instance that exists already.
  template <class S, std::derived_from<S> Made>
  Made& Keep(std::unique_ptr<Made> made) {
    Made& result = *made;
    Put(IdOf<S>(), static_cast<S*>(&result), std::move(made));
    return result;
  }

  template <SystemType S>
  S& Get() {
    if constexpr (std::is_default_constructible_v<S>)
      if (!Find(IdOf<S>())) Provide<S>();
    return Require<S>();
  }

  // Returns the S that was provided, or throws; never creates one. S may be an incomplete type.
  template <class S>
  S& Require() {
    void* system = Find(IdOf<S>());
    if (!system) throw std::logic_error("Nobody has provided " + std::string(TypeName<S>()));
    return *static_cast<S*>(system);
  }

  template <class S>
  bool Has() const {
    return Find(IdOf<S>());
  }

 private:
  static size_t NextId();
  template <class S>
  static size_t IdOf() {
    static const size_t id = NextId();
    return id;
  }
  void Put(size_t id, void* system, std::shared_ptr<void> owned);
  void* Find(size_t id) const { return id < systems.size() ? systems[id] : nullptr; }

  struct Owned {
    size_t id;
    std::shared_ptr<void> system;
  };

  static Runtime* current;
  std::vector<void*> systems;  // by id
  std::vector<Owned> owned;    // in order of creation
};

// The running game's instance of S.
template <SystemType S>
S& System() {
  return Runtime::Current().Get<S>();
}

}  // namespace Engine
