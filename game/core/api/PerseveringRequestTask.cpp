/*
 * Decides after each failed attempt whether the retry loop in the header goes on, and signals the
 * outcome.
 */
#include "game/core/api/PerseveringRequestTask.h"

#include "framework/core/logging/KvDebug.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "game/core/api/RequestSignals.h"

namespace Gavelon {

// Listeners can get this without a preceding TryingToReconnectSignal, as when the first attempt
// succeeds.
void PerseveringRequestTask::Finish(bool hasSucceeded) {
  GameServices::GetService<SignalDispatcher>().Dispatch(ReconnectionFinishedSignal{hasSucceeded});
}

bool PerseveringRequestTask::ShouldRetry(const RequestFailureException& failure, int tried, int attempts) {
  // With 5 attempts, failures 1 to 4 may retry and the fifth ends the series.
  if (tried >= attempts || IsStatusCodeClientRequestError(failure.StatusCode)) {
    Finish(false);
    return false;
  }
  if (tried == 1) GameServices::GetService<SignalDispatcher>().Dispatch<TryingToReconnectSignal>();
  KvDebug::LogError(Format("Error on request: retrying. {0}", failure.what()), "PerseveringRequestTask");
  return true;
}

}  // namespace Gavelon
