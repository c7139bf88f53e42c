#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "framework/core/signals/SignalDispatcher.h"

namespace KvKit {

// The latest published signal of each type, for whoever comes later: one screen leaves its request on the board, the
// next one finds it there.
//
//   board.Publish(AuctionArenaParams{cityId, isEvent});
//   if (auto params = board.Consume<AuctionArenaParams>()) Open(params->CityId);
//
// A signal that was looked at or consumed stays readable as long as somebody holds it.
class SignalBoard {
 public:
  // Takes an older signal of the type off the board first. Who listens for publications hears only of later ones.
  template <class T>
  void Publish(T signal) {
    Unpublish<T>();
    auto published = std::make_shared<const T>(std::move(signal));
    SlotOf<T>() = published;
    publishDispatcher.Dispatch(*published);
  }

  template <class T>
  std::shared_ptr<const T> Look() const {
    const std::size_t number = TypeNumber<SignalBoard>::Of<T>();
    return number < board.size() ? std::static_pointer_cast<const T>(board[number]) : nullptr;
  }
  template <class T>
  bool HasPublishedSignal() const {
    return Look<T>() != nullptr;
  }

  // Looks at the signal and takes it off the board.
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
  // Only when it is still this very signal that is on the board.
  template <class T>
  void Unpublish(const std::shared_ptr<const T>& signal) {
    if (signal && Look<T>() == signal) Unpublish<T>();
  }

  // Listeners as those of SignalDispatcher: with an owner, or giving back a subscription.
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

  // Empties the board and forgets all listeners, without telling them.
  void Clear() {
    board.clear();
    publishDispatcher.Clear();
    unpublishDispatcher.Clear();
  }

 private:
  template <class T>
  std::shared_ptr<const void>& SlotOf() {
    const std::size_t number = TypeNumber<SignalBoard>::Of<T>();
    if (number >= board.size()) board.resize(number + 1);
    return board[number];
  }

  std::vector<std::shared_ptr<const void>> board;  // by the signal's number
  SignalDispatcher publishDispatcher;
  SignalDispatcher unpublishDispatcher;
};

}  // namespace KvKit
