#pragma once

#include "game/Gavelon.h"

namespace Gavelon {

// Where an ad is shown, as the ads network knows it: to the letter, the odd tilde of the haul included.
struct AdLocationConstants {
  static constexpr char HurryAdLocation[] = "PawnShop~ItemHurry";
  static constexpr char HurryQueueAdLocation[] = "Pawnshop~HurryClient";
  static constexpr char StoreSCAdLocation[] = "Shop~SC";
  static constexpr char EndAuctionMapScreenAdLocation[] = "EndAuction|MapScreen";
  static constexpr char RentTemporarySlotsAdLocation[] = "PawnShop~Slot";
  static constexpr char HaulAdLocation[] = "Haul˜SellItems";
};

}  // namespace Gavelon
