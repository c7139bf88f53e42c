#pragma once

#include <utility>

#include "engine/core/Task.h"
#include "framework/core/signals/SignalBoard.h"
#include "framework/core/signals/SignalDispatcher.h"

namespace KvKit {

enum class WaitSignalBoardKind { PUBLISH, UNPUBLISH, LOOK };

// Waits for the first signal of a type that is dispatched, or published on a board, after this object was constructed.
// The co_await returns that signal.
//
//   co_await WaitForSignal<OnLevelEnded>(dispatcher);
//   co_await WaitForSignal<LevelParams>(board, WaitSignalBoardKind::UNPUBLISH);   // until it leaves the board
//
//   WaitForSignal<OnPopupClosed> closed(dispatcher);   // listens from here on
//   OpenPopup();
//   co_await closed;
//
// If the dispatcher or the board is cleared first, the co_await throws TaskCancelled.
template <class T>
class WaitForSignal {
 public:
  explicit WaitForSignal(SignalDispatcher& dispatcher) {
    Listen([&](auto listener) { return dispatcher.AddListener<T>(std::move(listener)); });
  }
  explicit WaitForSignal(SignalBoard& board, WaitSignalBoardKind kind = WaitSignalBoardKind::PUBLISH) {
    Listen([&](auto listener) {
      if (kind == WaitSignalBoardKind::UNPUBLISH) return board.AddUnpublishListener<T>(std::move(listener));
      if (kind == WaitSignalBoardKind::LOOK) return board.AddLookListener<T>(std::move(listener));
      return board.AddPublishListener<T>(std::move(listener));
    });
  }

  auto operator co_await() const { return arrival.operator co_await(); }

 private:
  void Listen(auto add) {
    // Only the listener holds the completion, so removing the listener cancels the wait.
    Completion<T> received;
    arrival = received.Task();
    listening = add([received](const T& signal) { received.Complete(signal); });
  }

  Task<T> arrival;
  Subscription listening;
};

}  // namespace KvKit
