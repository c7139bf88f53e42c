#include "game/pawnshop/stock/Stacks.h"

#include <gtest/gtest.h>

#include "engine/data/Enum.h"
#include "engine/data/Format.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

TEST(Stacks, AreFullUntilTheLastOneAndNeverEmpty) {
  Testing::GameStage stage;
  stage.LoadConfiguration();
  const auto amounts = [](const std::string& id, int pieces) {
    std::vector<int> found;
    for (const ItemData& stack : CutIntoStacks({.Id = id, .State = ItemQualityState::NEW}, pieces)) {
      EXPECT_EQ(stack.State, ItemQualityState::NEW);
      found.push_back(stack.Amount);
    }
    return found;
  };
  const int size = StackSizeOf("item101");
  EXPECT_GT(size, 1);
  EXPECT_EQ(amounts("item101", 2 * size + 1), (std::vector{size, size, 1}));
  EXPECT_EQ(amounts("item101", size), std::vector{size});
  EXPECT_EQ(amounts("item101", 0), std::vector<int>());
  EXPECT_EQ(amounts("item101", -3), std::vector<int>());
  EXPECT_EQ(amounts("an item of a newer version", 3), std::vector<int>());
}

TEST(Stacks, AreSortedByTheValueOfAllTheirPiecesInTheirCondition) {
  Testing::GameStage stage;
  stage.LoadConfiguration();
  std::vector<ItemData> stacks{{"unknown", 9},  // the others are worth 11 and 20 a piece, and 30 if they are new
                               {"item101", 1},
                               {"item102", 2},
                               {"item101", 5},
                               {.Id = "item102", .Amount = 2, .State = ItemQualityState::NEW}};
  SortByValue(stacks);
  std::string sorted;
  for (const ItemData& stack : stacks)
    sorted += Format("{0} x{1} {2}, ", stack.Id, stack.Amount, EnumName(stack.State));
  EXPECT_EQ(sorted, "item102 x2 NEW, item101 x5 WORN, item102 x2 WORN, item101 x1 WORN, unknown x9 WORN, ");
}

}  // namespace
}  // namespace Gavelon
