#pragma once

#include "framework/core/persistence/KvPlayerPrefs.h"
#include "game/Gavelon.h"
#include "game/core/constants/PlayerPrefsConstants.h"

namespace Gavelon {

// A new player's progress in the tutorial. The numbers are stored, so don't change them.
enum class OnboardingSteps {
  FirstAuction = 0,
  LobbyIntroduction = 1,
  PawnShop = 2,
  SecondAuction = 3,
  Finished = 100  // the sequential steps are done; the pawn shop's tutorial may still be due
};

// The tutorial's progress, kept across runs.
class OnboardingDAO {
 public:
  bool HasFinishedOnboarding() const {
    return KvPlayerPrefs::GetOrDefault(PlayerPrefsConstants::HAS_SHOWN_TUTORIAL, false);
  }
  void FinishOnboarding() { KvPlayerPrefs::Set(PlayerPrefsConstants::HAS_SHOWN_TUTORIAL, true); }

  OnboardingSteps GetCurrentStep() const {
    return KvPlayerPrefs::GetOrDefault(PlayerPrefsConstants::CURRENT_TUTORIAL_STEP, OnboardingSteps::FirstAuction);
  }
  void SetCurrentStep(OnboardingSteps step) { KvPlayerPrefs::Set(PlayerPrefsConstants::CURRENT_TUTORIAL_STEP, step); }

  bool IsKnown() const {
    return KvPlayerPrefs::HasKey(PlayerPrefsConstants::HAS_SHOWN_TUTORIAL) ||
           KvPlayerPrefs::HasKey(PlayerPrefsConstants::CURRENT_TUTORIAL_STEP);
  }

  // For an account whose progress this device doesn't know: sets the progress that fits the account's rank.
  void ResumeAt(int rank, int pawnShopLevel);
};

}  // namespace Gavelon
