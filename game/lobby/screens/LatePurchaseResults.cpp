#include "game/lobby/screens/LatePurchaseResults.h"

#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "game/lobby/screens/LobbyController.h"
#include "game/lobby/tutorial/screens/LobbyOnboardingController.h"
#include "game/store/StoreSignals.h"

namespace Gavelon {

void LatePurchaseResults::Started() {
  GameServices::GetService<SignalDispatcher>().AddListener<StorePurchaseResultSignal>(
      *this, [](const StorePurchaseResultSignal& purchase) {
        const auto lobby = LobbyController::GetInstance();
        if (purchase.IsLate && !lobby->onboardingController->IsOnboarding())
          lobby->TriggerLobbyPopups(LatePurchaseSteps());
      });
}

}  // namespace Gavelon
