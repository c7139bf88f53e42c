#pragma once

#include "game/Gavelon.h"

namespace Gavelon {

// Ad placement names. They must match the ad network's exactly, including the haul's odd tilde.
struct AdLocationConstants {
  static constexpr char HurryAdLocation[] = "PawnShop~ItemHurry";
  static constexpr char HurryQueueAdLocation[] = "Pawnshop~HurryClient";
  static constexpr char StoreSCAdLocation[] = "Shop~SC";
  static constexpr char EndAuctionMapScreenAdLocation[] = "EndAuction|MapScreen";
  static constexpr char RentTemporarySlotsAdLocation[] = "PawnShop~Slot";
  static constexpr char HaulAdLocation[] = "Haul˜SellItems";
};

}  // namespace Gavelon
