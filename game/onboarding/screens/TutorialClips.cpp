#include "game/onboarding/screens/TutorialClips.h"

#include <stdexcept>

#include "engine/core/Waits.h"
#include "engine/ui/Input.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "game/core/currencies/CurrencySignals.h"

namespace Gavelon {

void OnboardingPlayableBehaviour::Begin() {
  auto& board = GameServices::GetService<SignalBoard>();
  board.Publish(OnOnboardingStepStartedSignal{settings.showHighlight, settings.showArrow, settings.enableClick,
                                              settings.highlightedElements});
  started = board.Look<OnOnboardingStepStartedSignal>();
  if (settings.shouldPause)
    Pause();
  else
    LogAnalytics();
}

void OnboardingPlayableBehaviour::Complete() {
  Resume();
  OnExit();
}

void OnboardingPlayableBehaviour::OnExit() {
  GameServices::GetService<SignalDispatcher>().Dispatch<OnOnboardingStepEnded>();
  LogAnalytics();
}

// Takes down the step of a script that was cut off, but not that of another script, which may have started meanwhile.
void OnboardingPlayableBehaviour::Left() {
  GameServices::GetService<SignalBoard>().Unpublish(std::exchange(started, nullptr));
}

void OnboardingPlayableBehaviour::LogAnalytics() const {
  if (settings.shouldLogAnalytics) OnboardingAnalytics::LogAction(settings.analyticsTrigger, false);
}

void WaitForClickPlayableBehaviour::Entered() {
  if (std::exchange(wasTriggered, true)) return;
  Begin();
  Wait();
}

Task<> WaitForClickPlayableBehaviour::Wait() {
  co_await Until([] { return System<Input>().IsAnythingHeld(); });
  if (!sound.empty()) KvApp::Audio().PlaySound(sound);
  Complete();
}

void WaitForClickPawnShopBehaviour::Entered() {
  if (!settings.shouldPause)
    throw std::logic_error("[WaitForClickPawnShopBehaviour] This behaviour must have ShouldPause set as True");
  WaitForClickPlayableBehaviour::Entered();
}

void CurrencyOfflineBehaviour::Entered() {
  GameServices::GetService<SignalDispatcher>().Dispatch(
      OnCurrencyOfflineSetValuesSignal{{{.id = CurrencyId, .quantity = CurrencyValue}}});
}

void DispatchOnClickButtonSignal::Created() {
  GetObject().Get<Button>()->Clicked.Listen(
      *this, [] { GameServices::GetService<SignalDispatcher>().Dispatch<OnClickButton>(); });
}

}  // namespace Gavelon
