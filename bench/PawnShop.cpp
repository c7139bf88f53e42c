#include "bench/Report.h"
#include "engine/data/Sqlite.h"
#include "framework/core/persistence/SQLDatabase.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/pawnshop/shop/PawnShopModel.h"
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

// Reloads the counter's status while six stacks are on sale. Nothing that this device keeps about them changes.
static void MeasureWritesOfReloads(Report& report, std::string_view name) {
  Testing::GameStage stage;
  stage.ChangePlayer([](auto& player) { player.storage = {{.itemId = "item101", .quantity = 6, .state = "WORN"}}; });
  stage.LoadConfiguration();
  auto& shop = stage.GetService<PawnShopModel>();
  for (int slot = 0; slot < 6; ++slot)
    stage.Await(shop.PawnItems({{.Id = "item101", .Quantity = 1, .SlotIndex = slot}}));

  Sqlite observer(stage.GetService<SQLDatabase>().DBPath());
  const auto version = [&] { return *observer.ReadFirst<int>("PRAGMA data_version"); };  // rises with each write
  const int before = version();
  for (int reload = 0; reload < 10; ++reload) stage.Await(shop.GetPawnShop());
  report.DoesNotGrow(name, "database versions", static_cast<std::size_t>(before), static_cast<std::size_t>(version()));
}

void MeasurePawnShop(Report& report) {
  constexpr std::string_view reloads = "pawn shop: ten status reloads, against none";
  if (report.IsWanted(reloads)) MeasureWritesOfReloads(report, reloads);
  constexpr std::string_view name = "pawn shop: a picker of 1,000 stacks, against one of 50";
  if (report.IsWanted(name)) report.DoesNotGrow(name, "cells", CellsOfPicker(50), CellsOfPicker(1000));
}
