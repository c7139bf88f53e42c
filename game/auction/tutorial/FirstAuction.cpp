#include "game/auction/tutorial/FirstAuction.h"

namespace Gavelon {

std::vector<OfflineLotConfig> FirstAuctionLots() {
  const OfflineLotConfig lucky{.BidInitialValue = 100,
                               .BidIncrement = 50,
                               .RandomSeed = 7,
                               .Items = {{"item811"}, {"item104"}, {"item102"}},
                               .Boxes = {{.ItemId = FirstEpicItem}}};
  const OfflineLotConfig poor{.BidInitialValue = 400,
                              .BidIncrement = 50,
                              .RandomSeed = 3,
                              .Items = {{"item1203"}, {"item1211"}, {"item501"}, {"item901"}, {"item801"}},
                              .Boxes = {{.FallbackBoxId = "crate"}}};
  return {lucky, poor};
}

}  // namespace Gavelon
