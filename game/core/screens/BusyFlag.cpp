#include "game/core/screens/BusyFlag.h"

#include "framework/core/ui/KvBackKeyManager.h"

namespace Gavelon {

Subscription BusyFlag::Hold() {
  if (++holds == 1) {
    Own(KvBackKeyManager::Instance().LockBackKey(*this));
    Changed(true);
  }
  return Subscription([this] { Release(); }, *this);
}

void BusyFlag::Release() {
  if (--holds > 0) return;
  CancelAll();  // unlocks the back key
  Changed(false);
}

}  // namespace Gavelon
