#include "bench/Report.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/pawnshop/shop/TestPawnShop.h"
#include "game/pawnshop/stock/screens/InventoryItemUI.h"
#include "testing/GameStage.h"

using namespace Gavelon;

// How many cells the picker has made after the player has scrolled through this many stacks.
static std::size_t CellsOfPicker(int stacks) {
  Testing::GameStage stage;
  stage.LoadConfiguration();
  TestPawnShop::Register().Stock.Items = {{.Id = "item121", .Amount = stacks}};  // a legendary item: stacks of one
  stage.Open(SceneNameConstants::PawnShopUI);
  stage.Pass(0.5);
  stage.Tap("OpenInventory");
  stage.Pass(1);
  for (int i = 0; i < 20; ++i) {
    stage.Drag("Items", {0, 900});
    stage.Pass(0.1);
  }
  return System<Scenes>().FindAll<InventoryItemUI>().size();
}

void MeasurePawnShop(Report& report) {
  constexpr std::string_view name = "pawn shop: a picker of 1,000 stacks, against one of 50";
  if (report.IsWanted(name)) report.DoesNotGrow(name, "cells", CellsOfPicker(50), CellsOfPicker(1000));
}
