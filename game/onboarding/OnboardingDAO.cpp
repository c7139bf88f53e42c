#include "game/onboarding/OnboardingDAO.h"

namespace Gavelon {

void OnboardingDAO::ResumeAt(int rank, int pawnShopLevel) {
  constexpr int firstRankAfterAuction = 2;
  const bool isFinished = rank >= firstRankAfterAuction && rank > pawnShopLevel;
  KvPlayerPrefs::Set(PlayerPrefsConstants::HAS_SHOWN_TUTORIAL, isFinished);
  SetCurrentStep(isFinished                     ? OnboardingSteps::Finished
                 : rank < firstRankAfterAuction ? OnboardingSteps::FirstAuction
                                                : OnboardingSteps::PawnShop);
}

}  // namespace Gavelon
