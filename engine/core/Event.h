#pragma once

#include <exception>
#include <functional>
#include <memory>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/Ref.h"

namespace Engine {

void LogException(std::string_view source, std::exception_ptr error) noexcept;

// Something taken out that is given back when this ends: a listener, a back-key entry, a loaded picture.
class Subscription {
 public:
  Subscription() = default;
  explicit Subscription(std::move_only_function<void()> giveBack) : undo(std::move(giveBack)) {}
  Subscription(Subscription&& other) noexcept : undo(std::exchange(other.undo, nullptr)) {}
  Subscription& operator=(Subscription&& other) noexcept {
    if (this != &other) {
      End();
      undo = std::exchange(other.undo, nullptr);
    }
    return *this;
  }
  ~Subscription() { End(); }

  void End() {
    if (auto giveBack = std::exchange(undo, nullptr)) giveBack();
  }
  explicit operator bool() const { return undo != nullptr; }

 private:
  std::move_only_function<void()> undo;
};

class Owner;
void Own(Owner& owner, Subscription subscription);

// A list of listeners, called at once and in the order of their registration.
//
// - A listener that is added during a call is called by it; one that is removed is not.
// - A listener that throws is logged, and the next one still runs.
// - Calling allocates nothing. An event may be raised from inside its own listeners, and outlives each of its calls.
//
//   button.Clicked.Listen(*this, [this] { Close(); });   // ends with this component
template <class... Args>
class Event : public Referable {
 public:
  [[nodiscard]] Subscription Listen(std::invocable<Args...> auto listener) {
    Entry& entry = *entries.emplace_back(std::make_unique<EntryOf<decltype(listener)>>(std::move(listener)));
    return Subscription([event = Ref<Event>(*this), &entry] {
      if (event) event->Remove(entry);
    });
  }

  void Listen(Owner& owner, std::invocable<Args...> auto listener) { Own(owner, Listen(std::move(listener))); }

  void operator()(Args... args) {
    ++depth;
    for (size_t i = 0; i < entries.size(); ++i) {
      Entry& entry = *entries[i];
      if (entry.removed) continue;
      try {
        entry.Call(args...);
      } catch (...) {
        LogException("Event", std::current_exception());
      }
    }
    if (--depth == 0 && hasRemoved) Compact();
  }

  void Clear() {
    for (auto& entry : entries) entry->removed = true;
    hasRemoved = true;
    if (depth == 0) Compact();
  }

  bool HasListeners() const {
    for (auto& entry : entries)
      if (!entry->removed) return true;
    return false;
  }

 private:
  struct Entry {
    virtual ~Entry() = default;
    virtual void Call(Args... args) = 0;
    bool removed = false;
  };

  template <class Listener>
  struct EntryOf final : Entry {
    explicit EntryOf(Listener&& call) : listener(std::move(call)) {}
    void Call(Args... args) override { listener(args...); }
    Listener listener;
  };

  void Remove(Entry& entry) {
    // A cleared entry may be gone already: compare before touching it.
    for (auto& known : entries) {
      if (known.get() != &entry) continue;
      entry.removed = hasRemoved = true;
      if (depth == 0) Compact();
      return;
    }
  }

  void Compact() {
    hasRemoved = false;
    // What listeners hold may reach back to this event as it goes: take them out first.
    std::vector<std::unique_ptr<Entry>> gone;
    std::erase_if(entries, [&](auto& entry) {
      if (!entry->removed) return false;
      gone.push_back(std::move(entry));
      return true;
    });
  }

  std::vector<std::unique_ptr<Entry>> entries;
  int depth = 0;
  bool hasRemoved = false;
};

}  // namespace Engine
