/*
 * Checks the catalog twice: as a plain join of hand-made configs, and as the loading sequence
 * fills it from the local services. The first test prints the whole result as text, so that order,
 * counts and badges are compared at once. The others share the CatalogLoading fixture: they change
 * what the services answer or what the player owns, load again, and look at the model.
 */
#include <gtest/gtest.h>

#include "engine/core/Scenes.h"
#include "engine/data/Format.h"
#include "game/core/config/RarityConfig.h"
#include "game/core/router/RouterService.h"
#include "game/pawnshop/catalog/CatalogModel.h"
#include "localservices/Balances.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

using Testing::StartAt;

// "id state place badge", with a "?" for what can't be found yet.
std::string TextOf(const CatalogItem& item) {
  return Format("{0} {1}{2} {3} {4}", item.Config->Id,
                item.ItemState ? EnumName(*item.ItemState) : std::string_view("-"), item.Available ? "" : "?",
                item.CityToUnlock, item.CityBadge);
}

TEST(Catalog, JoinsWhatCanBeFoundWithWhatIsCollected) {
  const Testing::Stage stage;  // for the warning about a category without items
  const CityConfig first{.Id = "C1", .AvailableItems = {"cup", "pot"}, .CityBadge = "b1"};
  const CityConfig second{.Id = "C2", .AvailableItems = {"pot", "jar"}, .CityBadge = "b2"};
  EventsConfig fair, market;
  fair.Id = "fair", fair.AvailableItems = {"jar", "hat"};
  market.Id = "market", market.AvailableItems = {"hat"};
  // The items cover the cases. The cup is offered by a closed city alone, so it gets the "?". The
  // jar is in the second city and at the fair, and the city wins. The hat is at both events, and
  // the first one names it. Nothing offers the key or the oar, so both are left out, and sports
  // goes with the oar although that was collected.
  ItemRepository items;
  for (const auto& [id, category, rarity] :
       std::initializer_list<std::array<const char*, 3>>{{"cup", "kitchen", "Common"},
                                                         {"pot", "kitchen", "Legendary"},
                                                         {"jar", "kitchen", "Common"},
                                                         {"hat", "clothes", "Odd"},
                                                         {"key", "clothes", "Common"},
                                                         {"oar", "sports", "Common"}})
    items.AddConfig({.Id = id, .Category = category, .Rarity = rarity});
  CategoryConfigRepository categories;
  // The result keeps this order, which is why kitchen comes before clothes below.
  for (const char* id : {"sports", "kitchen", "clothes"}) categories.AddConfig({.Id = id});

  // The second city is open and the first is not: an item of both names the first, and can be found.
  const auto catalog = BuildCatalog(categories, items, {{"cup", ItemQualityState::NEW}, {"oar", ItemQualityState::OLD}},
                                    {{&first, false}, {&second, true}}, {&fair, &market});
  std::string text;
  for (const Category& category : catalog) {
    text += Format("{0} {1}/{2}\n", category.Config->Id, category.UnlockedItems, category.NumberOfItems);
    for (const RaritySection& section : category.ItemsPerRarity)
      for (const CatalogItem& item : section.Items) text += Format("  {0}: {1}\n", section.Rarity, TextOf(item));
  }
  // The pot moves ahead of the cup by its rarity, while cup and jar, both Common, stay in the
  // order of the configuration.
  EXPECT_EQ(text,
            "kitchen 1/3\n"
            "  Legendary: pot - C1 b1\n"
            "  Common: cup NEW? C1 b1\n"
            "  Common: jar - C2 b2\n"
            "clothes 0/1\n"
            "  Odd: hat - fair event\n");
}

class CatalogLoading : public testing::Test {
 protected:
  const CatalogModel& Model() { return stage.GetService<CatalogModel>(); }
  int Requests() {
    return static_cast<int>(std::ranges::count_if(
        stage.Http.Requests, [](const auto& request) { return request.Url.contains("/catalog/"); }));
  }
  // Tells an item that is in the catalog but not collected, "none", from one that the catalog
  // leaves out, "not listed".
  std::string StateOf(std::string_view id) {
    for (const Category& category : Model().GetCategories())
      for (const RaritySection& section : category.ItemsPerRarity)
        for (const CatalogItem& item : section.Items)
          if (item.Config->Id == id) return item.ItemState ? std::string(EnumName(*item.ItemState)) : "none";
    return "not listed";
  }
  // The model doesn't follow changes by itself, so a test has to go through the loading sequence
  // again to see them.
  void LoadAgain() {
    stage.GetService<RouterService>().OpenRouter(RoutingSource::Initialization);
    stage.Pass(0.2);
    stage.PlayToLobby();
  }

  Testing::GameStage stage{StartAt::FirstFrame};
};

// The third case is a successful answer whose body is an object and not a list. It has to use up
// attempts just as the two failures do.
TEST_F(CatalogLoading, TheLobbyOpensAfterFiveFailures) {
  const struct {
    const char* Trouble;
    const char* Log;
  } cases[] = {{"status=500", "[CatalogModel] StatusCode=500"},
               {"status=404", "[CatalogModel] StatusCode=404"},
               {"status=200 body={\"items\":[]}", "Could not parse profile json"}};
  // The first loading goes well, so the catalog was filled before the trouble starts, and an empty
  // one afterwards shows that the old content is gone.
  stage.PlayToLobby();
  for (const auto& [trouble, log] : cases) {
    SCOPED_TRACE(trouble);
    // Each case counts its own requests, without those of the loading before.
    stage.Http.Requests.clear();
    stage.Services.Add(LocalServices::ParseTrouble(Format("/cratewyn/v1/catalog/* times=5 {0}", trouble)));
    for (int attempt = 0; attempt < 5; ++attempt) stage.ExpectLog(log);
    LoadAgain();
    // Leaves time in which a sixth request would turn up in the count.
    stage.Pass(10, 0.1);
    EXPECT_EQ(Requests(), 5);
    EXPECT_TRUE(Model().GetCategories().empty());
  }
}

TEST_F(CatalogLoading, AWinIsThereAfterTheMatchAndStaysWhenItIsSold) {
  stage.PlayToLobby();
  // The item can be found from the start, so what changes below is its state and not whether it is
  // listed.
  EXPECT_EQ(StateOf("item101"), "none");
  stage.ChangePlayer([](auto& player) {
    // The worse condition is received last and must not replace the better one. Emptying the
    // storage then takes away both copies, as a sale would.
    for (const char* state : {"WORN", "OLD"}) LocalServices::AddToStorage(player, "item101", state, 1);
    player.storage.clear();
  });
  LoadAgain();
  EXPECT_EQ(StateOf("item101"), "WORN");
}

TEST_F(CatalogLoading, ReadsWhatItCan) {
  stage.PlayToLobby();
  // Each entry tries one thing: item101 comes twice, and the later state counts; "new" differs
  // from NEW in its case and is read as WORN; the unknown id matches no configured item; and the
  // bare 5 has no fields, which gives the second message, with nothing after the colon. None of
  // them may keep the others from being read.
  stage.Services.Add({.Path = "/cratewyn/v1/catalog/*", .Status = 200, .Body = R"([
    {"itemId": "item101", "state": "NEW"}, {"itemId": "item101", "state": "OLD"}, {"itemId": "item102", "state": "new"},
    {"itemId": "from the future", "state": "WORN"}, 5])"});
  stage.ExpectLog("Failed to Parse Catalog Item State: new");
  stage.ExpectLog("Failed to Parse Catalog Item State: ");
  LoadAgain();
  EXPECT_EQ(StateOf("item101"), "OLD");
  EXPECT_EQ(StateOf("item102"), "WORN");
}

}  // namespace
}  // namespace Gavelon
