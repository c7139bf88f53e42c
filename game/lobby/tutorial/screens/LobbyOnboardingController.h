#pragma once

#include "engine/motion/Timeline.h"
#include "framework/core/signals/GameServices.h"
#include "game/onboarding/OnboardingDAO.h"

namespace Gavelon {

class LobbyController;

// The tutorial's director. Each time the lobby shows its main view, it decides from the stored progress which part of
// the tutorial is due, and starts it:
//
//   first auction -> introduction to the lobby -> (real matches, until the pawn shop opens) -> pawn shop
//
// A part that was cut off starts again the next time.
class LobbyOnboardingController final : public Component {
 public:
  static constexpr int FirstAuctionCurrency = 1000;  // the coins of the first auction

  Ref<LobbyController> lobby;
  Ref<Timeline> introTimeLine;
  Ref<Timeline> prePawnshopTimeline;

  // Returns whether a part of the tutorial runs now.
  bool RunLobbyOnboarding();
  // Starts the pawn shop's part, whatever the progress. For the QA tools.
  Task<> StartPawnShopOnboarding();

  bool IsOnboarding() const { return isOnboarding; }  // stays true after a part, until the next RunLobbyOnboarding
  bool IsPawnShopOnboarding() const { return isPawnShopOnboarding; }  // the lobby then opens the tutorial's pawn shop

 private:
  bool StartDuePart();
  bool RunNonSequentialOnboarding();
  Task<> StartAuctionOnboarding();
  Task<> StartIntroOnboarding();

  OnboardingDAO& dao = GameServices::GetService<OnboardingDAO>();
  bool isOnboarding = false;
  bool isPawnShopOnboarding = false;
};

}  // namespace Gavelon
