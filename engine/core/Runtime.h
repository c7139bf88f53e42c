#pragma once

#include <concepts>
#include <memory>
#include <source_location>
#include <stdexcept>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

namespace Engine {

// One running game: its clock, its loop, its scenes, and one instance of every other system. Nothing else in the
// process is global, so each test makes a Runtime of its own and starts from nothing.
//
//   System<Clock>().GameTime();                      // the running game's clock, from anywhere
//   runtime.Provide<IShop, ScriptedShop>(answers);   // before first use: which implementation it is
//
// A system is made on its first use, when it can be made without arguments, and destroyed in reverse order.
//
// One frame, in this order:
//  1. input, focus and pause events (whoever drives the runtime hands them in before)
//  2. posted work: finished requests, resumed tasks, posted functions, elapsed waits; of each, first come first served
//  3. `Started` of components that are new      4. `Update` of every active component
//  5. waits for the next frame, and conditions  6. animators, tweens, timelines
//  7. `LateUpdate`                              8. waits for the end of the frame
//  9. what was asked for during the frame: destructions, then scenes that close and open
// 10. the screen draws, when there is one (whoever drives the runtime)
class Runtime {
 public:
  Runtime();
  ~Runtime();
  Runtime(const Runtime&) = delete;
  Runtime& operator=(const Runtime&) = delete;

  static Runtime& Current() { return *current; }

  // Steps the game by so many real seconds.
  void Frame(double seconds);

  template <class S, std::derived_from<S> Made = S, class... Arguments>
  Made& Provide(Arguments&&... arguments) {
    auto made = std::make_shared<Made>(std::forward<Arguments>(arguments)...);
    Made& result = *made;
    Put(IdOf<S>(), static_cast<S*>(made.get()), std::move(made));
    return result;
  }

  // The same with a system that is made already.
  template <class S, std::derived_from<S> Made>
  Made& Keep(std::unique_ptr<Made> made) {
    Made& result = *made;
    Put(IdOf<S>(), static_cast<S*>(&result), std::move(made));
    return result;
  }

  template <class S>
  S& Get() {
    if constexpr (std::is_default_constructible_v<S>)
      if (!Find(IdOf<S>())) Provide<S>();
    return Require<S>();
  }

  // The system that somebody has provided; none is made. The type may be one that is only declared.
  template <class S>
  S& Require(std::source_location where = std::source_location::current()) {
    void* system = Find(IdOf<S>());
    if (!system) throw std::logic_error(std::string("Nobody provides what is asked for in ") + where.function_name());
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

// The running game's one S.
template <class S>
S& System() {
  return Runtime::Current().Get<S>();
}

}  // namespace Engine
