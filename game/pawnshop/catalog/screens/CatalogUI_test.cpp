#include "game/pawnshop/catalog/screens/CatalogUI.h"

#include <gtest/gtest.h>

#include "engine/core/Scenes.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/lobby/LobbySignals.h"
#include "game/pawnshop/catalog/CatalogModel.h"
#include "game/progression/events/EventsConfig.h"
#include "localservices/Balances.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

// A player who has collected a legendary, an epic and a common thing of the kitchen, and reads the catalog.
class CatalogScreen : public testing::Test {
 protected:
  CatalogScreen() {
    stage.LoadConfiguration();
    stage.ChangePlayer([](auto& player) {
      for (const char* id : {"item121", "item117", "item101"}) LocalServices::Collect(player, id, "WORN");
    });
  }
  void Open() {
    stage.Await(stage.GetService<CatalogModel>().FetchCatalog());
    stage.Open(SceneNameConstants::Lobby);
    stage.PassUntilShown("Play");
    stage.Pass(2);
    stage.Tap("Catalog");
    stage.PassUntilShown("Kitchen");
    stage.Pass(0.4);
  }
  static bool IsOpen(const char* scene) { return System<Scenes>().IsLoaded(scene); }

  Testing::GameStage stage;
};

TEST_F(CatalogScreen, ShowsACategoryTheBestRarityFirstAndReturnsStepByStep) {
  Open();
  EXPECT_EQ(stage.TextOf("kitchen/Amount"), "3/21");
  EXPECT_EQ(stage.TextOf("toys/Amount"), "0/21");
  stage.Tap("kitchen");
  stage.Pass(0.5);
  EXPECT_FALSE(stage.Has("Toys"));
  const auto top = [&](const char* section) { return stage.Find(section)->Bounds().Top(); };
  EXPECT_GT(top("Legendary"), top("Epic"));
  EXPECT_GT(top("Epic"), top("Rare"));
  EXPECT_GT(top("Rare"), top("Common"));

  stage.Tap("item101");
  stage.PassUntilShown("OK");
  EXPECT_EQ(stage.TextOf("Price"), "11");
  stage.Pass(0.5);
  stage.PressBack();
  stage.PassUntil([] { return !IsOpen(SceneNameConstants::CatalogItemUI); });
  EXPECT_TRUE(stage.Has("Kitchen"));
  stage.PressBack();
  stage.PassUntilShown("Toys");
  stage.Pass(0.5);
  stage.Tap("kitchen");
  stage.Pass(0.5);
  stage.Tap("Back");
  stage.PassUntilShown("Toys");
  stage.PressBack();
  stage.PassUntil([] { return !IsOpen(SceneNameConstants::CatalogUI); });
  EXPECT_TRUE(stage.Has("Play"));
}

TEST_F(CatalogScreen, SaysWhereAMissingThingIsFound) {
  auto& cities = stage.GetService<CityRepository>();
  for (const CityConfig& city : cities.GetAllConfigs()) cities.AddConfig({.Id = city.Id});
  cities.AddConfig({.Id = "City01", .AvailableItems = {"item103"}, .CityBadge = "Badge/dustwick"});
  cities.AddConfig({.Id = "City02", .AvailableItems = {"item120"}, .CityBadge = "Badge/miami"});
  auto& events = stage.GetService<EventsRepository>();
  for (EventsConfig event : events.GetAllConfigs()) {
    event.AvailableItems = {event.Id == "event01" ? "item102" : "item101"};
    event.EndDate = System<Clock>().UtcNow() + TimeSpan::FromHours(24);
    events.AddConfig(event);
  }
  Open();
  stage.Tap("kitchen");
  stage.Pass(0.5);

  EXPECT_EQ(stage.TextOf("item120"), "Found in Mildew Beach");
  stage.Tap("item120");
  stage.Pass(0.5);
  EXPECT_FALSE(IsOpen(SceneNameConstants::CatalogItemUI));

  stage.Tap("item102");
  stage.PassUntilShown("Only at the event: Midnight Clear-Out");
  stage.Pass(0.5);
  stage.Tap("Ok");
  stage.PassUntil([] { return !IsOpen(SceneNameConstants::CatalogItemUI); });
  stage.Tap("item103");
  stage.PassUntilShown("Found in Dustwick");
  stage.GetService<SignalDispatcher>().Dispatch<OnLobbyCatalogUILoseFocus>();
  stage.PassUntil([] { return !IsOpen(SceneNameConstants::CatalogItemUI); });
}

}  // namespace
}  // namespace Gavelon
