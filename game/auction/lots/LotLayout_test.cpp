/*
 * Pins the lot layout at three levels: the raw draws and scrambles, the packing into rows, and a
 * whole layout whose draws are known. Clients have to agree on these numbers, so a change in an
 * expected value is a change of the layout that they share.
 */
#include "game/auction/lots/LotLayout.h"

#include <algorithm>
#include <gtest/gtest.h>
#include <limits>

#include "game/auction/lots/Packing.h"
#include "testing/Stage.h"

namespace Gavelon {
namespace {

TEST(LotLayout, TheGeneratorAndTheScrambleAreThoseOfAllClients) {
  using Limits = std::numeric_limits<int>;
  const struct {
    std::vector<int> seeds, draws;
    std::vector<std::size_t> scramble;
  } cases[] = {
      {{0}, {1559595546, 1755192844, 1649316166}, {4, 0, 1, 2, 5, 3}},
      {{42, -42}, {1434747710, 302596119, 269548474}, {2, 5, 1, 4, 0, 3}},
      {{1234567890}, {1175335310, 906672726, 659861013}, {4, 5, 3, 0, 1, 2}},
      {{Limits::max(), Limits::min()}, {1559595546, 1755192844, 1649316172}, {4, 0, 1, 2, 5, 3}},
  };
  for (const auto& [seeds, draws, scramble] : cases)
    for (const int seed : seeds) {
      // The scramble gets a generator of its own, since the draws would have moved the first one
      // on.
      LayoutRandom random(seed), fresh(seed);
      for (const int draw : draws) EXPECT_EQ(random.Draw(), draw) << seed;
      EXPECT_EQ(ScrambleItems(6, fresh), scramble) << seed;
    }
}

// The first rows of seed 0 have parity 1, so they start on the left.
TEST(LotLayout, RowsFillFromBothEndsAndAreRepackedDeepestFirst) {
  // A row is 1.1 times as deep as its first box: 40 makes 44, so a box of 44 still goes in. A
  // width equal to the gap doesn't: 60 and 40 take two rows. A new row checks the box's own depth:
  // after 55, a box of 45 is taken, though its row reaches to 104.5.
  const struct {
    const char* what;
    std::vector<Packing::Box> boxes;
    std::vector<Vector2> places;
    int refusals = 0;
  } cases[] = {
      {"both ends in turn", {{30, 40}, {20, 40}, {10, 44}}, {{0, 0}, {80, 0}, {30, 0}}},
      {"as wide as the gap", {{60, 40}, {40, 40}}, {{0, 0}, {0, 44}}},
      {"the last row overruns", {{90, 50}, {90, 45}}, {{0, 0}, {0, 55}}},
      {"repacked, equal depths in order", {{20, 40}, {30, 40}, {40, 80}}, {{80, 0}, {40, 0}, {0, 0}}},
      {"no room: the last place stays", {{90, 30}, {90, 20}, {90, 60}}, {{0, 66}, {0, 33}, {0, 0}}, 1},
  };
  for (auto [what, boxes, places, refusals] : cases) {
    SCOPED_TRACE(what);
    // A stage for each case keeps the refusals of one out of the count of the next.
    Testing::Stage stage;
    LayoutRandom random(0);
    Packing::Distribution(100, 100, random).Distribute(boxes);
    for (std::size_t i = 0; i < boxes.size(); ++i) {
      EXPECT_FLOAT_EQ(boxes[i].X, places[i].x) << i;
      EXPECT_FLOAT_EQ(boxes[i].Y, places[i].y) << i;
    }
    EXPECT_EQ(std::ranges::count(stage.Log(), "Could Not Insert Box"), refusals);
  }
}

// Seed 42 draws 0.668 for the scramble, 0.141 and 0.126 for the angles, and 0.523 for the row.
TEST(LotLayout, DrawsTheScrambleThenTheAnglesThenTheRows) {
  const Floor floor{.width = 100, .depth = 60, .angleRange = 0.5f, .spacingInMetersX = 20, .spacingInMetersZ = 2};
  const PropSize props[] = {{10, 10}, {30, 10}};
  const std::vector<Placement> places = LayOutLot(props, 42, floor);
  ASSERT_EQ(places.size(), 2);
  // Two indices of which none may keep its place can only swap.
  EXPECT_EQ(places[0].Prop, 1);
  EXPECT_NEAR(places[0].Angle, -0.5641, 1e-3);
  EXPECT_NEAR(places[1].Angle, -0.5882, 1e-3);
  // The spacing decides the widths, 40 and 20; the angles decide the depths, 24.49 and 13.87.
  EXPECT_NEAR(places[0].Position.x, -30, 0.01);
  EXPECT_NEAR(places[0].Position.z, 30 - 24.49 / 2, 0.01);
  // The second box goes to the right end: X = 100 - 20 = 80, its middle is 90, and less half the
  // floor that is 40.
  EXPECT_NEAR(places[1].Position.x, 40, 0.01);
  EXPECT_NEAR(places[1].Position.z, 30 - 13.87 / 2, 0.01);
}

}  // namespace
}  // namespace Gavelon
