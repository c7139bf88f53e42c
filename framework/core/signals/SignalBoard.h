#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "framework/core/signals/SignalDispatcher.h"

namespace KvKit {

// Keeps the latest published signal of each type, for code that runs later. One scene publishes its parameters here,
// and the next scene consumes them.
//
//   board.Publish(LevelParams{levelId});
//   if (auto params = board.Consume<LevelParams>()) Open(params->LevelId);
//
// Look and Consume return shared pointers, so a signal stays valid after it has left the board.
class SignalBoard {
 public:
  // Unpublishes the previous signal of this type first.
  template <class T>
  void Publish(T signal) {
    Unpublish<T>();
    auto published = std::make_shared<const T>(std::move(signal));
    SlotOf<T>() = published;
    publishDispatcher.Dispatch(*published);
  }

  // Returns the signal, or null. If there is one, the look listeners are called with it.
  template <class T>
  std::shared_ptr<const T> Look() const {
    auto signal = Find<T>();
    if (signal) lookDispatcher.Dispatch(*signal);
    return signal;
  }
  template <class T>
  bool HasPublishedSignal() const {
    return Find<T>() != nullptr;
  }

  // Returns the signal, or null, and removes it from the board.
  template <class T>
  std::shared_ptr<const T> Consume() {
    auto signal = Look<T>();
    Unpublish<T>();
    return signal;
  }

  template <class T>
  void Unpublish() {
    if (auto signal = std::exchange(SlotOf<T>(), nullptr))
      unpublishDispatcher.Dispatch(*std::static_pointer_cast<const T>(signal));
  }
  // Does nothing if another signal has replaced this one.
  template <class T>
  void Unpublish(const std::shared_ptr<const T>& signal) {
    if (signal && Find<T>() == signal) Unpublish<T>();
  }

  // These work like SignalDispatcher::AddListener. A listener is not called for a signal that is already on the board.
  template <class T>
  void AddPublishListener(auto& owner, auto listener) {
    publishDispatcher.AddListener<T>(owner, std::move(listener));
  }
  template <class T>
  [[nodiscard]] Subscription AddPublishListener(auto listener) {
    return publishDispatcher.AddListener<T>(std::move(listener));
  }
  template <class T>
  void AddUnpublishListener(auto& owner, auto listener) {
    unpublishDispatcher.AddListener<T>(owner, std::move(listener));
  }
  template <class T>
  [[nodiscard]] Subscription AddUnpublishListener(auto listener) {
    return unpublishDispatcher.AddListener<T>(std::move(listener));
  }
  template <class T>
  void AddLookListener(auto& owner, auto listener) {
    lookDispatcher.AddListener<T>(owner, std::move(listener));
  }
  template <class T>
  [[nodiscard]] Subscription AddLookListener(auto listener) {
    return lookDispatcher.AddListener<T>(std::move(listener));
  }

  // Removes all signals and all listeners, without notifying them.
  void Clear() {
    board.clear();
    publishDispatcher.Clear();
    unpublishDispatcher.Clear();
    lookDispatcher.Clear();
  }

 private:
  template <class T>
  std::shared_ptr<const T> Find() const {
    const std::size_t number = TypeNumber<SignalBoard>::Of<T>();
    return number < board.size() ? std::static_pointer_cast<const T>(board[number]) : nullptr;
  }

  template <class T>
  std::shared_ptr<const void>& SlotOf() {
    const std::size_t number = TypeNumber<SignalBoard>::Of<T>();
    if (number >= board.size()) board.resize(number + 1);
    return board[number];
  }

  std::vector<std::shared_ptr<const void>> board;  // by the signal's number
  SignalDispatcher publishDispatcher;
  SignalDispatcher unpublishDispatcher;
  mutable SignalDispatcher lookDispatcher;
};

}  // namespace KvKit
