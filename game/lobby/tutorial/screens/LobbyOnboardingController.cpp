#include "game/lobby/tutorial/screens/LobbyOnboardingController.h"

#include "framework/core/signals/WaitForSignal.h"
#include "game/core/constants/ContentConstants.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/core/currencies/CurrencySignals.h"
#include "game/lobby/screens/LobbyController.h"
#include "game/onboarding/OfflineDaos.h"
#include "game/onboarding/OnboardingSignals.h"
#include "game/progression/milestones/MilestoneProgressionModel.h"

namespace Gavelon {

static SignalDispatcher& Signals() { return GameServices::GetService<SignalDispatcher>(); }

bool LobbyOnboardingController::RunLobbyOnboarding() {
  isOnboarding = StartDuePart();
  return isOnboarding;
}

bool LobbyOnboardingController::StartDuePart() {
  if (dao.HasFinishedOnboarding()) {
    SwitchToOnlineDaos();
    return false;
  }
  switch (dao.GetCurrentStep()) {
    case OnboardingSteps::FirstAuction:
      StartAuctionOnboarding();
      return true;
    case OnboardingSteps::LobbyIntroduction:
      StartIntroOnboarding();
      return true;
    default:
      return RunNonSequentialOnboarding();
  }
}

bool LobbyOnboardingController::RunNonSequentialOnboarding() {
  if (KvPlayerPrefs::GetOrDefault(PlayerPrefsConstants::HAS_SHOWN_PAWNSHOP_ONBOARDING, false)) {
    dao.FinishOnboarding();
    SwitchToOnlineDaos();
    return false;
  }
  if (!GameServices::GetService<MilestoneProgressionModel>().IsUnlocked(UnlockId::Pawnshop)) return false;
  StartPawnShopOnboarding();
  return true;
}

// The coins are the script's. The gems are the player's, because the haul's top bar shows them.
Task<> LobbyOnboardingController::StartAuctionOnboarding() {
  const auto balances = co_await GameServices::GetService<CurrencyModel>().Get();
  Signals().Dispatch(OnCurrencyOfflineSetValuesSignal{{
      {CurrencyAmounts::SoftCurrencyString, FirstAuctionCurrency},
      {CurrencyAmounts::HardCurrencyString, balances ? balances->HardCurrency : 0},
  }});
  SwitchToOfflineDaos();
  lobby->InitAuction("", true, false, "", "");
}

Task<> LobbyOnboardingController::StartIntroOnboarding() {
  SwitchToOnlineDaos();
  const WaitForSignal<OnTimelineFinishedSignal> finished(Signals());
  introTimeLine->Play();
  co_await finished;
  dao.SetCurrentStep(OnboardingSteps::Finished);
  introTimeLine->Stop();
}

// The pawn shop's script begins with the player's own balances.
Task<> LobbyOnboardingController::StartPawnShopOnboarding() {
  isPawnShopOnboarding = true;
  SwitchToOnlineDaos();  // this part may begin again
  const auto balances = co_await GameServices::GetService<CurrencyModel>().Require();
  Signals().Dispatch(OnCurrencyOfflineSetValuesSignal{{
      {CurrencyAmounts::SoftCurrencyString, balances->SoftCurrency},
      {CurrencyAmounts::HardCurrencyString, balances->HardCurrency},
      {CurrencyAmounts::RankString, balances->Rank},
      {CurrencyAmounts::TrophiesString, balances->Trophies},
      {CurrencyAmounts::EnergyString, balances->Energy},
  }});
  SwitchToOfflineDaos();
  const WaitForSignal<OnTimelineFinishedSignal> finished(Signals());
  const WaitForSignal<OnPawnShopOnboardingFinish> left(Signals());
  prePawnshopTimeline->Play();
  co_await finished;
  co_await left;
  isPawnShopOnboarding = false;
}

}  // namespace Gavelon
