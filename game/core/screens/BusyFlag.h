#pragma once

#include "engine/core/Component.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Marks a screen as busy with an operation, and locks the back key meanwhile. The flag is held by a local variable, so
// it clears however the task ends: by returning, by an exception or by cancellation.
//
// After some seconds the player can leave, because the server may be silent for long: the back key works again, and so
// does each button that follows LockChanged. So an operation whose result must not be lost belongs to a service.
//
//   busy = GetObject().Add<BusyFlag>();
//   busy->Changed.Listen(*this, [this](bool isBusy) { buyButton->Interactable = !isBusy; });
//   busy->LockChanged.Listen(*this, [this](bool isLocked) { closeButton->Interactable = !isLocked; });
//
//   Task<> StoreScreen::Buy(std::string offerId) {
//     if (busy->IsSet()) co_return;
//     const Subscription buying = busy->Hold();
//     co_await store.Buy(offerId);
//   }
//
// A popup that opens over the busy screen still gets the back key.
class BusyFlag final : public Component {
 public:
  static constexpr double LongestLock = 10;  // seconds in which the player can't leave a screen that waits

  bool IsSet() const { return holds > 0; }
  bool IsLocked() const { return isLocked; }  // set, and the player can't leave yet

  // Sets the flag until the subscription is cancelled or destroyed. With several holds, the last one clears it.
  [[nodiscard]] Subscription Hold();

  Event<bool> Changed;
  Event<bool> LockChanged;

 private:
  Task<> LockForAWhile();
  void SetLocked(bool locked);
  void Release();

  int holds = 0;
  bool isLocked = false;
};

}  // namespace Gavelon
