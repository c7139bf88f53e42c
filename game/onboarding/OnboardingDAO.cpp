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
  // If somebody has seen the pawn shop on this device, it was with another account.
  if (isNew) KvPlayerPrefs::Set(PlayerPrefsConstants::HAS_SHOWN_PAWNSHOP_ONBOARDING, false);
}

}  // namespace Gavelon
