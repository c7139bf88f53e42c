#pragma once

#include <boost/core/demangle.hpp>
#include <cstddef>
#include <exception>
#include <functional>
#include <memory>
#include <string_view>
#include <typeinfo>
#include <utility>
#include <vector>

#include "engine/core/Ref.h"

namespace Engine {

void LogException(std::string_view source, std::exception_ptr error, bool isReported = false) noexcept;

// Undoes a registration when it is destroyed: it removes a listener or a back-key entry, or releases a lock.
class Subscription {
 public:
  Subscription() = default;
  // If a `target` is given and is destroyed first, `onCancel` is not called.
  explicit Subscription(std::move_only_function<void()> onCancel, Ref<Referable> target = nullptr)
      : undo(std::move(onCancel)), subject(std::move(target)) {}
  Subscription(Subscription&& other) noexcept
      : undo(std::exchange(other.undo, nullptr)), subject(std::move(other.subject)) {}
  Subscription& operator=(Subscription&& other) noexcept {
    if (this != &other) {
      Cancel();
      undo = std::exchange(other.undo, nullptr);
      subject = std::move(other.subject);
    }
    return *this;
  }
  ~Subscription() { Cancel(); }

  // Undoes the registration now. An exception from `onCancel` is logged.
  void Cancel() noexcept;
  // Whether there is still something to undo.
  explicit operator bool() const { return undo && !subject.HasExpired(); }

 private:
  std::move_only_function<void()> undo;
  Ref<Referable> subject;
};

// The base of the listeners of all events. Counts them, so that a benchmark finds those that pile up.
struct AnyListener : Referable {
  AnyListener() { ++Count; }
  ~AnyListener() { --Count; }
  static inline thread_local std::size_t Count = 0;
};

// A list of listeners. Raising the event calls them synchronously, in the order in which they subscribed.
//
//   button.Clicked.Listen(*this, [this] { Close(); });            // until this component is destroyed
//   setting.Changed.Listen(whileEnabled, [this] { Refresh(); });  // until it is disabled
//
// - A listener takes either all of the event's arguments or none.
// - While the event is being raised, a listener that is added is still called, and one that is removed is not.
// - A listener may raise the event again, clear it or destroy it. After the last two, no further listener is called.
// - An exception from a listener is logged, and the next listener still runs.
// - Raising an event allocates nothing.
template <class... Args>
class Event {
 public:
  Event() = default;
  Event(const Event&) = delete;
  Event& operator=(const Event&) = delete;
  ~Event() {
    Clear();
    for (Dispatch* running = dispatch; running; running = running->outer) {
      running->isEventDestroyed = true;
      if (!running->outer) running->orphans = std::move(entries);
    }
  }

  template <class Listener>
    requires std::invocable<Listener&, Args...> || std::invocable<Listener&>
  [[nodiscard]] Subscription Listen(Listener listener) {
    Entry& entry = *entries.emplace_back(std::make_unique<EntryOf<Listener>>(std::move(listener)));
    return Subscription([this, &entry] { Remove(entry); }, entry);
  }

  // Hands the subscription to `owner`: an Owner, or a TaskGroup such as a component's `whileEnabled`.
  void Listen(auto& owner, auto listener) { owner.Own(Listen(std::move(listener))); }

  void operator()(Args... args) {
    Dispatch running{.outer = dispatch};
    dispatch = &running;
    for (size_t i = 0; !running.isStopped && i < entries.size(); ++i) {
      Entry& entry = *entries[i];
      if (entry.removed) continue;
      try {
        entry.Call(args...);
      } catch (...) {
        LogException(boost::core::demangle(typeid(entry).name()), std::current_exception(), true);
      }
    }
    if (running.isEventDestroyed) return;
    dispatch = running.outer;
    if (hasRemoved) Compact();
  }

  // Removes all listeners.
  void Clear() {
    for (auto& entry : entries) entry->Remove();
    for (Dispatch* running = dispatch; running; running = running->outer) running->isStopped = true;
    hasRemoved = true;
    Compact();
  }

 private:
  struct Entry : AnyListener {
    virtual ~Entry() = default;
    virtual void Call(Args... args) = 0;
    void Remove() { removed = true, Expire(); }
    bool removed = false;
  };

  // One running call of the event. It lives on that call's stack, where it is still valid if the event is destroyed.
  struct Dispatch {
    Dispatch* outer;
    bool isStopped = false;
    bool isEventDestroyed = false;
    std::vector<std::unique_ptr<Entry>> orphans = {};  // a destroyed event's listeners, some of which are running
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
    entry.Remove();
    hasRemoved = true;
    Compact();
  }

  // Frees the removed listeners, unless one of them may be running.
  void Compact() {
    if (dispatch) return;
    hasRemoved = false;
    // The destructors of a listener's captures may use this event, so the list is updated before they run.
    std::vector<std::unique_ptr<Entry>> gone;
    std::erase_if(entries, [&](auto& entry) {
      if (!entry->removed) return false;
      gone.push_back(std::move(entry));
      return true;
    });
  }

  std::vector<std::unique_ptr<Entry>> entries;
  Dispatch* dispatch = nullptr;  // the innermost running call
  bool hasRemoved = false;
};

}  // namespace Engine
