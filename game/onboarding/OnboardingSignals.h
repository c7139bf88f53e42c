#pragma once

#include <string>
#include <vector>

#include "game/Gavelon.h"

namespace Gavelon {

// What a step of the tutorial can point at. AddTutorialTarget gives a widget its id.
enum class OnboardingElementType {
  NONE,
  PAWN_SHOP_HURRY_BUTTON,
  PAWN_SHOP_SELL_BUTTON,
  PAWN_SHOP_SEE_ITEMS,
  PAWN_SHOP_FIRST_SLOT,
  PAWN_SHOP_FIRST_INVENTORY_ITEM,
  PAWN_SHOP_INVENTORY_SELL_BUTTON,
  PAWN_SHOP_BACK_BUTTON,
  PAWN_SHOP_HURRY_CONFIRMATION,
  PAWN_SHOP_CUSTOMER,
  PAWN_SHOP_TABLET,
  PAWN_SHOP_OVERTAX_BUTTON,
  PAWN_SHOP_ROULETTE_BUTTON,
  PAWN_SHOP_SPIN_ROULETTE_BUTTON,
  PAWN_SHOP_ACCEPT_ROULETTE_OFFER_BUTTON,
  HUD_ENERGY,
  LOBBY_AVATAR_BUTTON,
  LOBBY_ASSISTENT_BUTTON,
  LOBBY_SHOP_BUTTON,
  LOBBY_PLAY_BUTTON,
  LOBBY_AUCTION_BUTTON,
  LOBBY_PAWN_SHOP_BUTTON,
  HAUL_SELL_BUTTON,
  LOBBY_CHESTS,
  LOBBY_LEVEL,
  AUCTION_BID_BUTTON,
  AUCTION_THING_TO_COLLECT,
};

// On the SignalBoard while a step runs: what it points at. The guide takes it down when the step ends.
struct OnOnboardingStepStartedSignal {
  bool ShowHighlight = false;
  bool ShowArrow = false;
  bool EnableClick = true;  // the elements can be tapped
  std::vector<OnboardingElementType> HighlightedElements = {};
};
struct OnOnboardingStepEnded {};

// On the SignalBoard while a speaker says a line of the tutorial.
enum class TutorialSpeaker { Morton, MortonStanding, Assistant };
struct TutorialLine {
  TutorialSpeaker Speaker = TutorialSpeaker::Assistant;
  std::string TextKey;
  float Height = 0;  // of what he must not cover at the lower edge of the screen
};
// On the SignalBoard while a script lets the player tap whatever there is.
struct TutorialFreePlay {};

// The player has tapped a button that a step waits for.
struct OnClickButton {};
// A script has reached its end.
struct OnTimelineFinishedSignal {};

// The pawn shop's script has reached its last step, and then the player has returned to the lobby.
struct OnPawnShopOnboardingLastStepSignal {};
struct OnPawnShopOnboardingFinish {};

}  // namespace Gavelon
