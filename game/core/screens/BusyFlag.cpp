#include "game/core/screens/BusyFlag.h"

#include <utility>

#include "engine/core/Waits.h"
#include "framework/core/ui/KvBackKeyManager.h"

namespace Gavelon {

Subscription BusyFlag::Hold() {
  if (++holds == 1) {
    LockForAWhile();
    Changed(true);
  }
  return Subscription([this] { Release(); }, *this);
}

Task<> BusyFlag::LockForAWhile() {
  Subscription backKey = KvBackKeyManager::Instance().LockBackKey(*this);
  SetLocked(true);
  co_await Seconds(LongestLock);
  backKey.Cancel();
  SetLocked(false);
}

void BusyFlag::SetLocked(bool locked) {
  if (std::exchange(isLocked, locked) != locked) LockChanged(locked);
}

void BusyFlag::Release() {
  if (--holds > 0) return;
  CancelAll();  // unlocks the back key
  SetLocked(false);
  Changed(false);
}

}  // namespace Gavelon
