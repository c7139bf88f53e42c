#include "game/lobby/screens/LatePurchaseResults.h"

#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "game/lobby/screens/LobbyController.h"
#include "game/store/StoreSignals.h"

namespace Gavelon {

void LatePurchaseResults::Started() {
  GameServices::GetService<SignalDispatcher>().AddListener<StorePurchaseResultSignal>(
      *this, [](const StorePurchaseResultSignal& purchase) {
        if (purchase.IsLate) LobbyController::GetInstance()->TriggerLobbyPopups(LatePurchaseSteps());
      });
}

}  // namespace Gavelon
