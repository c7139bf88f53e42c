#include "game/startup/LoadingSequence.h"

#include <stdexcept>
#include <utility>

#include "framework/core/app/KvApp.h"
#include "framework/core/async/BackOff.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/services/identity/IAuthProvider.h"
#include "game/core/api/RequestFailure.h"
#include "game/core/profile/PlayerProfile.h"
#include "game/loading.h"

namespace Gavelon {

// Not a std::exception, so that no retry takes it for a failure.
struct NobodyIsLoggedIn {};

Task<> LoadingSequence::Run(RoutingSource source) {
  routingSource = source;
  try {
    co_await RetryUntilSuccess([this] { return RunSteps(); }, {.ErrorCode = "Cod.0002 - ", .FirstPause = 1});
  } catch (const ServerStateException&) {
  } catch (const NobodyIsLoggedIn&) {
    LoginNeeded();
  }
}

Task<> LoadingSequence::RunAsGuest(RoutingSource source) {
  isGuestWanted = true;
  return Run(source);
}

void LoadingSequence::RequireGuest() const {
  if (!isGuestWanted) throw NobodyIsLoggedIn();
}

Task<> LoadingSequence::RunSteps() {
  const auto steps = LoadingSteps();
  stepCount = steps.size();
  user.clear();
  background.clear();
  patience.Renew();
  for (step = 0; step < stepCount; ++step) {
    if (!user.empty() && user != KvApp::Auth().GetGameUserId()) throw std::runtime_error("The game user has changed");
    Show(std::string(steps[step].Message));
    co_await steps[step].Run(*this);
  }
}

void LoadingSequence::BindToCurrentUser() { user = KvApp::Auth().GetGameUserId(); }

void LoadingSequence::Show(std::string messageKey, float partOfStep) {
  if (!messageKey.empty()) message = std::move(messageKey);
  part = partOfStep;
  Changed();
}

// It has no owner, because the work may take longer than the sequence.
static Task<> LogFailure(Task<> work) try {
  co_await work;
} catch (const ServerStateException&) {  // the router shows it
} catch (const std::exception& failure) {
  KvDebug::LogError(failure.what(), "LoadingSequence", SourceTypes::Game);
}

void LoadingSequence::RunInBackground(Task<> work) { background.push_back(LogFailure(std::move(work))); }

Task<> LoadingSequence::WaitForBackground() {
  for (const Task<>& work : std::exchange(background, {})) co_await patience.Await(work);
}

Task<> LoadingSequence::RetryUntilSuccess(std::function<Task<>()> attempt, RetryPolicy policy) {
  for (BackOff pause(policy.FirstPause);; co_await pause.Next()) {
    try {
      co_return co_await attempt();
    } catch (const ServerStateException&) {
      throw;
    } catch (const std::exception& failure) {
      KvDebug::LogError(Format("{0}{1}", policy.LogText, failure.what()), "LoadingSequence", SourceTypes::Game);
      // When the identity service has forgotten the player, no connection was lost: the login screen follows.
      if (isGuestWanted || !PlayerProfile::IsFirstTimeInGame()) ConnectionFailed(std::string(policy.ErrorCode));
    }
  }
}

}  // namespace Gavelon
