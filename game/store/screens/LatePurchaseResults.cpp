#include "game/store/screens/LatePurchaseResults.h"

#include "engine/core/Waits.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "game/lobby/screens/LobbyController.h"
#include "game/store/StoreController.h"
#include "game/store/screens/StoreBasicPopupUI.h"

namespace Gavelon {

void LatePurchaseResults::Started() {
  GameServices::GetService<SignalDispatcher>().AddListener<StorePurchaseResultSignal>(
      *this, [this](const StorePurchaseResultSignal& purchase) {
        if (purchase.IsLate && !showing.IsRunning()) showing = ShowAll();
      });
  showing = ShowAll();
}

Task<> LatePurchaseResults::ShowAll() {
  co_await Until([lobby = LobbyController::GetInstance()] { return lobby->lobbyButtons->Interactable; });
  while (const auto purchase = GameServices::GetService<StoreController>().TakeLateResult())
    co_await ShowPurchaseResult(*purchase);
}

}  // namespace Gavelon
