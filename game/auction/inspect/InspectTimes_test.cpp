#include "game/auction/inspect/InspectTimes.h"

#include <gtest/gtest.h>

#include "testing/Stage.h"

namespace Gavelon {
namespace {

TEST(InspectTimes, PreferTheItemThenItsCategoryThenItsRarity) {
  Testing::Stage stage;
  RarityRepository rarities;
  rarities.AddConfig({.id = "Common", .auctionInspectTimeSeconds = 1});
  const ItemConfig sock{.Id = "sock", .Category = "junk", .Rarity = "Common"};
  const ItemConfig pan{.Id = "pan", .Category = "kitchen", .Rarity = "Common"};
  const ItemConfig relic{.Id = "relic", .Category = "kitchen", .Rarity = "Mythic"};
  const struct {
    const char* remote;
    float sock, pan, relic;
    bool isUnreadable = false;
  } cases[] = {
      {"", 0, 1, 0},
      {R"([{"Id":"Common","AuctionInspectTimeSeconds":2},{"Id":"Common","AuctionInspectTimeSeconds":"3"}])", 0, 3, 0},
      {R"([{"Id":"pan","AuctionInspectTimeSeconds":5},{"Id":"kitchen","AuctionInspectTimeSeconds":4}])", 0, 5, 4},
      {R"([{"Id":"sock","AuctionInspectTimeSeconds":0.5}])", 0.5, 1, 0},
      {R"([{"Id":"pan","AuctionInspectTimeSeconds":5},7])", 0, 1, 0, true},
      {"[{", 0, 1, 0, true},
  };
  for (const auto& test : cases) {
    SCOPED_TRACE(test.remote);
    if (test.isUnreadable) stage.ExpectLog("InspectRemoteConfig is ignored");
    const InspectTimes times(rarities, test.remote);
    EXPECT_EQ(times.GetItemInspectTime(sock), test.sock);
    EXPECT_EQ(times.GetItemInspectTime(pan), test.pan);
    EXPECT_EQ(times.GetItemInspectTime(relic), test.relic);
  }
}

}  // namespace
}  // namespace Gavelon
