#include "game/pawnshop/stock/screens/InventoryGrid.h"

#include <gtest/gtest.h>

#include "engine/assets/PictureFile.h"
#include "engine/data/Files.h"
#include "framework/core/signals/SignalBoard.h"
#include "game/core/items/ItemConfig.h"
#include "game/core/items/ItemPriceCalculator.h"
#include "game/pawnshop/stock/Stacks.h"
#include "game/pawnshop/stock/screens/InventoryItemUI.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

class InventoryGridTest : public testing::Test {
 protected:
  InventoryGridTest() {
    stage.LoadConfiguration();
    System<Scenes>().Register("Stock", [](Object& root) { AddInventoryGrid(AddBackground(root), "Items"); });
    stage.Open("Stock");
    grid = stage.Get<InventoryGrid>("Items");
    grid->MaxSelected = 2;
  }
  void Show(std::vector<ItemData> stacks) {
    grid->Show(std::move(stacks));
    stage.Pass(0.1);
  }
  void Tap(int index) {
    stage.Tap("Item " + std::to_string(index));
    stage.Pass(0.6);
  }
  bool LooksSelected(int index) { return stage.Find("Item " + std::to_string(index) + "/Selected"); }

  Testing::GameStage stage;
  Ref<InventoryGrid> grid;
};

TEST_F(InventoryGridTest, PicksAsManyStacksAsThereIsRoomAndKeepsTheOrderOfTheTaps) {
  Show(std::vector<ItemData>(40, {.Id = "item101", .Amount = 2}));
  int changes = 0;
  grid->SelectionChanged.Listen(*grid, [&] { ++changes; });
  const auto published = [&] { return *stage.GetService<SignalBoard>().Look<OnInventoryItemSelectedSignal>(); };
  Tap(4);
  EXPECT_FALSE(published().MaxAvailableSelected);
  Tap(1);
  EXPECT_TRUE(published().MaxAvailableSelected);
  Tap(2);  // there is no room for a third one
  EXPECT_EQ(grid->Selected(), (std::vector{4, 1}));
  EXPECT_FALSE(LooksSelected(2));

  stage.Tap("Item 4");
  stage.Tap("Item 4");  // a nervous finger
  stage.Pass(0.6);
  EXPECT_EQ(grid->Selected(), std::vector{1});
  EXPECT_EQ(grid->OtherStacks().size(), 39u);
  EXPECT_EQ(changes, 3);

  grid->itemGrid->SetOffset(4000);  // the cells are reused further down
  stage.Pass(0.1);
  EXPECT_EQ(stage.Find("Item 1"), nullptr);
  EXPECT_FALSE(LooksSelected(35));
  grid->itemGrid->ScrollToStart();
  stage.Pass(0.1);
  EXPECT_TRUE(LooksSelected(1));

  grid->CanUnselect = false;
  Tap(1);
  grid->CanSelect = false;
  Tap(0);
  EXPECT_EQ(grid->Selected(), std::vector{1});
}

TEST_F(InventoryGridTest, ASelectedCardKeepsItsWholeEmblem) {
  Show({{.Id = "item101", .Amount = 1}});
  const auto topOfEmblem = [&] {
    const auto png = stage.DataFolder() / "card.png";
    stage.SaveScreenshot(png, 1080);
    const Picture picture = DecodePicture(ReadFile(png).value()).value();
    const Rect emblem = stage.Find("Item 0/Emblem")->ScreenBounds();
    const int x = int(emblem.Center().x), y = picture.Height - int(emblem.y + emblem.height * 0.85f);
    const auto pixel = picture.Rgba.begin() + (y * picture.Width + x) * 4;
    return std::vector(pixel, pixel + 3);
  };
  const auto before = topOfEmblem();
  Tap(0);
  EXPECT_EQ(topOfEmblem(), before);
}

TEST_F(InventoryGridTest, ACardShowsTheValueOfItsStackInItsCondition) {
  const std::vector<ItemData> stacks{{.Id = "item101", .Amount = 3, .State = ItemQualityState::NEW},
                                     {.Id = "an item of a newer version", .Amount = 1},
                                     {.Id = "item102", .Amount = 1}};
  stage.ExpectLog("Invalid Item Id! an item of a newer version");
  Show(stacks);
  EXPECT_EQ(grid->Stacks().size(), 2u);
  const int price = stage.GetService<ItemPriceCalculator>().CalculateItemPrice("item101", ItemQualityState::NEW);
  EXPECT_EQ(stage.TextOf("Item 0/Price"), "$" + std::to_string(3 * price));
  EXPECT_EQ(stage.TextOf("Item 0/Amount"), "x3");
  EXPECT_EQ(stage.TextOf("Item 1/Rarity"), "Common");
}

TEST_F(InventoryGridTest, ACardShowsTheTimeToSellInOneUnit) {
  ItemConfig item = *stage.GetService<ItemRepository>().GetConfig("item101");
  for (const auto& [seconds, pieces, text] :
       {std::tuple(1800, 3, "1h"), {90000, 1, "25h"}, {90, 1, "1m"}, {59, 1, "59s"}}) {
    item.pawnTimerSeconds = seconds;
    stage.GetService<ItemRepository>().AddConfig(item);
    Show({{.Id = item.Id, .Amount = pieces}});
    EXPECT_EQ(stage.TextOf("Item 0/Time"), text);
  }
}

}  // namespace
}  // namespace Gavelon
