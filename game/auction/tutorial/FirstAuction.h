#pragma once

#include <vector>

#include "game/auction/tutorial/AuctionRoomOffline.h"

namespace Gavelon {

// The lots of the first auction. The player wins the first one for 300; it is worth 500, by TutorialPrices. Morton gets
// the second one, for far too much.
std::vector<OfflineLotConfig> FirstAuctionLots();

// It is hidden in the first lot's box, and makes up most of the lot's value.
inline constexpr char FirstEpicItem[] = "item817";

}  // namespace Gavelon
