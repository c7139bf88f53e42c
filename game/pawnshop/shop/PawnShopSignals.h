#pragma once

#include <string>

#include "game/pawnshop/shop/PawnShopRecords.h"

// The signals of the pawn shop's screens. The tutorial follows them too.

namespace Gavelon {

// What is on sale has changed.
struct OnUpdatePawnShopSignal {};
// The shelves have put stacks on sale.
struct OnPawnShopPawnItemsSignal {};
// The player goes from the counter to the shelves, and back.
struct PawnShopSeeAllItemsSignal {};
struct PawnShopBackSignal {};
// The tutorial selects the first customer.
struct CustomerSelectSignal {};

// On the SignalBoard: the stack to haggle over, and then that the wheel is open.
struct RouletteOpenRequestSignal {
  Gavelon::SellTimerStatus SellTimerStatus;
};
struct RouletteOpenSignal {};
struct RouletteStartSpinSignal {};
struct RouletteFinishSpinSignal {};
// The player has left the wheel before it has stopped, perhaps also before the server has answered.
struct RouletteLeaveSpinSignal {
  Task<std::optional<SellTimerStatus>> Renewal;
};
// The player takes the offer on the wheel.
struct RouletteAcceptOfferSignal {
  Gavelon::SellTimerStatus SellTimerStatus;
};

// The record of "PopupConfirmationVideoAD", and the signal of its closing.
struct OnHurryConfirmationOpenedSignal {
  std::string TextLocale;
  double DiscountedTime = 0;  // seconds
  bool IsOnboarding = false;
};
struct OnPawnShopHurryPopupDemissSignal {};

}  // namespace Gavelon
