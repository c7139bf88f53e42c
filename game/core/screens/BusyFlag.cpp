#include "game/core/screens/BusyFlag.h"

#include "engine/core/Waits.h"
#include "framework/core/ui/KvBackKeyManager.h"

namespace Gavelon {

Subscription BusyFlag::Hold() {
  if (++holds == 1) {
    LockBackKey();
    Changed(true);
  }
  return Subscription([this] { Release(); }, *this);
}

Task<> BusyFlag::LockBackKey() {
  const Subscription lock = KvBackKeyManager::Instance().LockBackKey(*this);
  co_await Seconds(LongestLock);
}

void BusyFlag::Release() {
  if (--holds > 0) return;
  CancelAll();  // unlocks the back key
  Changed(false);
}

}  // namespace Gavelon
