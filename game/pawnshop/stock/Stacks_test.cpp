#include "game/pawnshop/stock/Stacks.h"

#include <gtest/gtest.h>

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

TEST(Stacks, AreSortedByTheValueOfAllTheirPieces) {
  Testing::GameStage stage;
  stage.LoadConfiguration();
  std::vector<ItemData> stacks{{"unknown", 9}, {"item101", 1}, {"item102", 2}, {"item101", 5}};  // worth 11 and 20 each
  SortByValue(stacks);
  std::string sorted;
  for (const ItemData& stack : stacks) sorted += stack.Id + " x" + std::to_string(stack.Amount) + ", ";
  EXPECT_EQ(sorted, "item101 x5, item102 x2, item101 x1, unknown x9, ");
}

}  // namespace
}  // namespace Gavelon
