#include <gtest/gtest.h>
#include <string_view>

#include "game/core/constants/AdLocationConstants.h"
#include "game/core/constants/ContentConstants.h"
#include "game/core/constants/PlayerPrefsConstants.h"

namespace Gavelon {

// These names look like typos, but the ad network, the server or players' stored data depend on them.
TEST(Constants, KeepTheirOddSpellings) {
  EXPECT_EQ(std::string_view(AdLocationConstants::HaulAdLocation), "Haul\u02DCSellItems");
  EXPECT_EQ(std::string_view(UnlockId::BidBoom), "stop");
  EXPECT_EQ(std::string_view(HardcodedContent::PowerBidBoom), "bidboom");
  EXPECT_EQ(std::string_view(AnalyticsRakingConstants::LastPrizedId), "last_prized_date");
}

}  // namespace Gavelon
