#include "game/pawnshop/tutorial/screens/PawnShopClips.h"

#include "engine/core/Waits.h"
#include "engine/ui/Input.h"
#include "game/core/lobby/LobbySignals.h"

namespace Gavelon {

static SignalDispatcher& Signals() { return GameServices::GetService<SignalDispatcher>(); }

void CustomerSelectBehaviour::Entered() {
  Begin();
  Wait();
}

Task<> CustomerSelectBehaviour::Wait() {
  co_await Until([] { return System<Input>().IsAnythingHeld(); });
  Signals().Dispatch<CustomerSelectSignal>();
  Complete();
}

void PawnShopOnboardingFinishedBehaviour::Entered() {
  hasBegun = true;
  Begin();
  Signals().Dispatch<OnPawnShopOnboardingLastStepSignal>();
  returning = Signals().AddListener<OnPawnShopBackToLobbySignal>([this] {
    const Subscription last = std::exchange(returning, {});
    Signals().Dispatch<OnPawnShopOnboardingFinish>();
  });
}

void PawnShopOnboardingFinishedBehaviour::Destroyed() {
  if (hasBegun) OnExit();
}

}  // namespace Gavelon
