#pragma once

#include <type_traits>
#include <utility>

#include "engine/core/Owner.h"
#include "engine/core/Task.h"
#include "framework/core/async/BackOff.h"
#include "game/core/api/RequestFailure.h"

namespace Gavelon {

// Retries a failed call after 500, 1000, 2000 ... ms, and notifies the screens that the game is reconnecting.
//
//   const JsonDocument me = co_await PerseveringRequestTask::Run(*this, [this] { return api.GetProfile(); }, 5);
//
// Throws the last attempt's failure. A client error, and any exception other than RequestFailureException, is thrown at
// once. The attempts are cancelled with the owner: pass the model or component that the function captures. A call with
// only one attempt notifies nobody.
class PerseveringRequestTask {
 public:
  template <class Attempt>
  static auto Run(Ref<Owner> owner, Attempt attempt, int attempts) {
    return attempts == 1 ? attempt() : Retry(owner, std::move(attempt), attempts);
  }

 private:
  template <class Attempt>
  static auto Retry(Ref<Owner> owner, Attempt attempt, int attempts) -> std::invoke_result_t<Attempt&> {
    int tried = 0;
    for (BackOff pause(0.5);; co_await pause.Next()) {
      try {
        const auto call = attempt();
        co_await call;
        Finish(true);
        co_return co_await call;
      } catch (const RequestFailureException& failure) {
        if (!ShouldRetry(failure, ++tried, attempts)) throw;
      }
    }
  }

  static void Finish(bool hasSucceeded);
  static bool ShouldRetry(const RequestFailureException& failure, int tried, int attempts);
};

}  // namespace Gavelon
