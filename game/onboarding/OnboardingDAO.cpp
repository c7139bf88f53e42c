#include "game/onboarding/OnboardingDAO.h"

namespace Gavelon {

void OnboardingDAO::ResumeAt(int rank, int pawnShopLevel) {
  constexpr int firstRankAfterAuction = 2;
  const bool isNew = rank < firstRankAfterAuction;
  const bool isFinished = !isNew && rank > pawnShopLevel;
  KvPlayerPrefs::Set(PlayerPrefsConstants::HAS_SHOWN_TUTORIAL, isFinished);
  SetCurrentStep(isNew        ? OnboardingSteps::FirstAuction
                 : isFinished ? OnboardingSteps::Finished
                              : OnboardingSteps::PawnShop);
  if (!isNew) return;
  // If this device has shown these parts, then to a player with another account.
  for (const char* shown :
       {PlayerPrefsConstants::HAS_SHOWN_PAWNSHOP_ONBOARDING, PlayerPrefsConstants::HAS_SHOWN_CALCULATOR_ONBOARDING,
        PlayerPrefsConstants::HAS_SHOWN_BIDBOOM_ONBOARDING})
    KvPlayerPrefs::Set(shown, false);
}

}  // namespace Gavelon
