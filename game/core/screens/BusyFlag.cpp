#include "game/core/screens/BusyFlag.h"

#include "framework/core/ui/KvBackKeyManager.h"

namespace Gavelon {

Subscription BusyFlag::Hold() {
  if (++holds == 1) {
    KvBackKeyManager::Instance().RegisterRecurringBackKeyEvent(*this, [] {});
    Changed(true);
  }
  return Subscription([this] { Release(); }, *this);
}

void BusyFlag::Release() {
  if (--holds > 0) return;
  CancelAll();  // removes the back-key action
  Changed(false);
}

}  // namespace Gavelon
