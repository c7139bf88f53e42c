#include <algorithm>
#include <gtest/gtest.h>

#include "testing/ThriftyPlayer.h"

// The prices, odds and rewards of the content together. The benchmark "economy" shows the figures of more players.

namespace LocalServices {

TEST(Economy, WhoeverPaysNothingGetsOn) {
  for (const Testing::Journey& journey : Testing::PlayThriftily(20, 8)) {
    ASSERT_FALSE(journey.IsStranded);
    for (std::size_t rank = 1; rank < journey.Ranks.size(); ++rank)
      EXPECT_LE(journey.Ranks[rank].Matches - journey.Ranks[rank - 1].Matches, 12) << "rank " << rank << " is a wall";
    for (const auto& [city, matches] : journey.Delay) EXPECT_LE(matches, 8) << city << " is too dear when it opens";
    EXPECT_GT(journey.Ranks.back().Upgrades, 0) << "no character can grow";
  }
}

}  // namespace LocalServices
