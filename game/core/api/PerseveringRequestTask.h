#pragma once

#include <type_traits>
#include <utility>

#include "engine/core/Owner.h"
#include "engine/core/Task.h"
#include "framework/core/async/BackOff.h"
#include "game/core/api/RequestFailure.h"

namespace Gavelon {

// Tries a call again when it fails, after 500, 1000, 2000 ... ms, and tells the screens that the game is reconnecting.
//
//   const JsonDocument me = co_await PerseveringRequestTask::Run(*this, [this] { return api.GetProfile(); }, 5);
//
// The last failure is thrown. So is one that no further attempt can mend, and at once everything that is no
// RequestFailureException. The attempts end with the owner: the model or component that the function captures.
class PerseveringRequestTask {
 public:
  template <class Attempt>
  static auto Run(Ref<Owner> owner, Attempt attempt, int attempts) -> std::invoke_result_t<Attempt&> {
    BackOff pause(0.5);
    for (int i = 0; i < attempts; ++i) {
      if (i > 0) co_await pause.Next();
      try {
        if constexpr (std::is_same_v<std::invoke_result_t<Attempt&>, Task<>>) {
          co_await attempt();
          Finish(true);
          co_return;
        } else {
          auto answer = co_await attempt();
          Finish(true);
          co_return answer;
        }
      } catch (const RequestFailureException& failure) {
        if (!MayTryAgain(failure, i, attempts)) throw;
      }
    }
    if constexpr (!std::is_same_v<std::invoke_result_t<Attempt&>, Task<>>) co_return {};
  }

 private:
  static void Finish(bool hasSucceeded);
  static bool MayTryAgain(const RequestFailureException& failure, int attempt, int attempts);
};

}  // namespace Gavelon
