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
  // When what was taken is known and goes by itself, nothing is given back any more.
  explicit Subscription(std::move_only_function<void()> giveBack, Ref<Referable> taken = nullptr)
      : undo(std::move(giveBack)), what(std::move(taken)) {}
  Subscription(Subscription&& other) noexcept : undo(std::exchange(other.undo, nullptr)), what(std::move(other.what)) {}
  Subscription& operator=(Subscription&& other) noexcept {
    if (this != &other) {
      Cancel();
      undo = std::exchange(other.undo, nullptr);
      what = std::move(other.what);
    }
    return *this;
  }
  ~Subscription() { Cancel(); }

  // Gives it back now, instead of at the end.
  void Cancel() {
    const bool isTaken(*this);
    if (auto giveBack = std::exchange(undo, nullptr); isTaken) giveBack();
  }
  // Whether there is something to give back.
  explicit operator bool() const { return undo && !what.HasExpired(); }

 private:
  std::move_only_function<void()> undo;
  Ref<Referable> what;
};

// A list of listeners, called at once and in the order of their registration.
//
// - A listener may leave out the arguments that it doesn't need.
// - A listener that is added during a call is called by it; one that is removed is not. Clear() ends the calls
//   under way.
// - A listener that throws is logged, and the next one still runs.
// - Calling allocates nothing. An event may be raised from inside its own listeners, but must outlive its calls.
//
//   button.Clicked.Listen(*this, [this] { Close(); });            // ends with this component
//   balance.Changed.Listen(whileEnabled, [this] { Refresh(); });  // ends when it is disabled
template <class... Args>
class Event {
 public:
  Event() = default;
  Event(const Event&) = delete;
  Event& operator=(const Event&) = delete;
  ~Event() { Clear(); }

  template <class Listener>
    requires std::invocable<Listener&, Args...> || std::invocable<Listener&>
  [[nodiscard]] Subscription Listen(Listener listener) {
    Entry& entry = *entries.emplace_back(std::make_unique<EntryOf<Listener>>(std::move(listener)));
    return Subscription([this, &entry] { Remove(entry); }, entry);
  }

  // The owner is whatever gives back what it owns: an Owner, or a component's `whileEnabled`.
  void Listen(auto& owner, auto listener) { owner.Own(Listen(std::move(listener))); }

  void operator()(Args... args) {
    ++depth;
    for (size_t i = 0, round = clears; i < entries.size() && round == clears; ++i) {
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
    ++clears;
    if (depth == 0) Compact();
  }

 private:
  struct Entry : Referable {
    virtual ~Entry() = default;
    virtual void Call(Args... args) = 0;
    bool removed = false;
  };

  template <class Listener>
  struct EntryOf final : Entry {
    explicit EntryOf(Listener&& call) : listener(std::move(call)) {}
    void Call(Args... args) override {
      if constexpr (std::invocable<Listener&, Args...>)
        listener(args...);
      else
        listener();
    }
    Listener listener;
  };

  void Remove(Entry& entry) {
    entry.removed = hasRemoved = true;
    if (depth == 0) Compact();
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
  size_t clears = 0;
  int depth = 0;
  bool hasRemoved = false;
};

}  // namespace Engine
