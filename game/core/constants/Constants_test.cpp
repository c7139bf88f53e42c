#include <gtest/gtest.h>
#include <string_view>

#include "game/core/constants/AdLocationConstants.h"
#include "game/core/constants/ContentConstants.h"
#include "game/core/constants/PlayerPrefsConstants.h"

namespace Gavelon {

// Names that look like slips. Others know them so: the ads network, the server, and what players have stored.
TEST(Constants, KeepTheirOddSpellings) {
  EXPECT_EQ(std::string_view(AdLocationConstants::HaulAdLocation), "Haul\u02DCSellItems");
  EXPECT_EQ(std::string_view(UnlockId::BidBoom), "stop");
  EXPECT_EQ(std::string_view(HardcodedContent::PowerBidBoom), "bidboom");
  EXPECT_EQ(std::string_view(AnalyticsRakingConstants::LastPrizedId), "last_prized_date");
}

}  // namespace Gavelon
