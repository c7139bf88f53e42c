#include "game/config.h"

#include <gtest/gtest.h>

#include "engine/core/Clock.h"
#include "engine/data/Text.h"
#include "game/auction/hud/EmojiConfig.h"
#include "game/auction/lots/BoxConfig.h"
#include "game/characters/avatars/AvatarItemConfig.h"
#include "game/characters/powers/PowerConfig.h"
#include "game/characters/roster/CharacterConfig.h"
#include "game/characters/roster/SkillConfig.h"
#include "game/core/api/GameApiClient.h"
#include "game/core/config/BotConfig.h"
#include "game/core/config/ConfigDownloader.h"
#include "game/core/config/GameConfig.h"
#include "game/core/config/RarityConfig.h"
#include "game/core/items/ItemConfig.h"
#include "game/pawnshop/catalog/CategoryConfig.h"
#include "game/pawnshop/energy/EnergyConfig.h"
#include "game/pawnshop/haul/HaulConfig.h"
#include "game/pawnshop/shop/PawnShopConfig.h"
#include "game/progression/events/EventsConfig.h"
#include "game/progression/gacha/GachaConfig.h"
#include "game/progression/gifts/GiftConfig.h"
#include "game/progression/league/LeagueConfig.h"
#include "game/progression/milestones/MilestoneConfig.h"
#include "game/store/StoreItemConfig.h"
#include "testing/GameStage.h"

namespace Gavelon {

struct ConfigTest : testing::Test {
  Testing::GameStage stage;
  ConfigDownloader& downloader = stage.GetService<ConfigDownloader>();

  // The next download brings this document.
  void Load(std::string document) {
    stage.Services.Add({.Path = "/configs", .Status = 200, .Body = std::move(document)});
    stage.LoadConfiguration();
  }

  template <class Repository>
  static Repository& The() {
    return GameServices::GetService<Repository>();
  }
};

TEST_F(ConfigTest, ReadsAllThatTheServicesKnow) {
  stage.LoadConfiguration();

  const JsonDocument document = stage.Await(stage.GetService<GameApiClient>().GetConfigJson());
  const auto expectAll = [&]<class Repository>(JsonNode section, const Repository& repository) {
    EXPECT_FALSE(repository.IsEmpty()) << section.Name();
    EXPECT_EQ(repository.GetAllConfigs().size(), section.Size()) << section.Name();
  };
  expectAll(document["boxes"], The<BoxConfigRepository>());
  expectAll(document["items"], The<ItemRepository>());
  expectAll(document["milestonesV2"], The<MilestoneRepository>());
  expectAll(document["cities"], The<CityRepository>());
  expectAll(document["events"], The<EventsRepository>());
  expectAll(document["categories"], The<CategoryConfigRepository>());
  expectAll(document["characters"], The<CharacterRepository>());
  expectAll(document["skills"], The<SkillRepository>());
  expectAll(document["storeItems"], The<StoreRepository>());
  expectAll(document["gacha"]["gachaChest"], The<GachaRepository>());
  expectAll(document["gacha"]["gachaQuality"], The<GachaQualityRepository>());
  expectAll(document["emojis"], The<EmojiRepository>());
  expectAll(document["rarities"], The<RarityRepository>());
  expectAll(document["pawnCustomers"], The<PawnShopCustomersRepository>());
  expectAll(document["gifts"], The<GiftRepository>());
  expectAll(document["powers"], The<PowerRepository>());
  expectAll(document["energySystem"], The<EnergyRepository>());
  expectAll(document["avatarItems"], The<AvatarRepository>());

  EXPECT_GT(The<GameConfigRepository>().GetConfig().InspectDuration, 0);
  EXPECT_GT(The<PawnShopRepository>().GetConfig().energyMaxAmount, 0);
  EXPECT_GT(The<HaulRepository>().GetConfig().SlotsAmount, 0);
  EXPECT_FALSE(The<LeagueRepository>().GetConfig().Divisions.empty());
  EXPECT_FALSE(The<BotConfigRepository>().GetConfig().names.empty());
}

TEST_F(ConfigTest, ALaterDocumentChangesOnlyWhatMayChangeWhileTheGameRuns) {
  stage.LoadConfiguration();
  const JsonDocument first = stage.Await(stage.GetService<GameApiClient>().GetConfigJson());
  std::string second = Replace(ToJson(first.Root()), R"("id":")", R"("id":"new_)");
  Load(Replace(second, R"("inspectDuration":)", R"("inspectDuration":1)"));

  const auto expectNew = [&](bool isExpected, std::string_view section, const auto& repository) {
    const std::string id = first[section][0]["id"].Text();
    EXPECT_TRUE(repository.FindConfig(id)) << section << " has lost " << id;
    EXPECT_EQ(repository.FindConfig("new_" + id) != nullptr, isExpected) << section;
  };
  expectNew(true, "cities", The<CityRepository>());
  expectNew(true, "events", The<EventsRepository>());
  expectNew(true, "skills", The<SkillRepository>());
  expectNew(true, "storeItems", The<StoreRepository>());
  expectNew(true, "energySystem", The<EnergyRepository>());
  EXPECT_GT(The<GameConfigRepository>().GetConfig().InspectDuration, first["game"]["inspectDuration"].Int());

  expectNew(false, "items", The<ItemRepository>());
  expectNew(false, "boxes", The<BoxConfigRepository>());
  expectNew(false, "rarities", The<RarityRepository>());
  expectNew(false, "pawnCustomers", The<PawnShopCustomersRepository>());
  expectNew(false, "avatarItems", The<AvatarRepository>());
}

// Only the malformed part is lost: a record, a reward, a setting.
TEST_F(ConfigTest, GoesOnWithoutWhatIsMalformed) {
  for (const ConfigSection& section : ConfigSections()) {
    if (!std::string_view("game cities events milestonesV2").contains(section.path) && !section.rules.isOptional)
      stage.ExpectLog(Format("Failed to parse {0} config!", section.record));
  }
  stage.ExpectLog(R"(Left out the CityConfig "broken" of the configuration: "amount" should be)");
  stage.ExpectLog(R"(Left out the CityConfig "" of the configuration: "id" should be)");
  stage.ExpectLog(R"(Left out the EventsConfig "undated" of the configuration: "endDate" should be a date)");
  stage.ExpectLog(R"(Left out the milestone reward "gift" of the configuration)");
  stage.ExpectLog("The configuration goes on with 1: \"newItemStatePriceModifier\"");
  Load(R"({
    "cities": [{"id": "broken", "entry": [{"entryId": "softCurrency", "amount": "lots"}]},
               {"name": "nowhere"},
               {"id": "miami", "minimumMoney": "300", "trophyRewards": [5, "3"]}],
    "events": [{"id": "undated", "startDate": "2026-06-01T00:00:00Z"}],
    "milestonesV2": [{"rank": 0, "rewards": [{"rewardId": "gift", "amount": null}, {"rewardId": "item1", "amount": 2}]},
                     {"rank": 1}],
    "game": {"newItemStatePriceModifier": "1,5", "oldItemStatePriceModifier": "0.5", "pawnTimerReductionMinutes": 2,
             "gachaHcPerMinute": 1, "pawnDirectSaleMinAmount": -5, "pawnDirectSaleModifier": "", "gachaSlots": "4"}})");

  EXPECT_EQ(The<CityRepository>().GetAllConfigs().size(), 1);
  EXPECT_EQ(The<CityRepository>().GetConfig("miami")->MinimumMoney, 300);
  EXPECT_EQ(The<CityRepository>().GetConfig("miami")->TrophyRewards, (std::vector{5, 3}));
  ASSERT_EQ(The<MilestoneRepository>().GetAllConfigs().size(), 2);
  EXPECT_EQ(The<MilestoneRepository>().GetConfig("0")->rewards.size(), 1);
  const GameConfig& game = The<GameConfigRepository>().GetConfig();
  EXPECT_EQ(game.NewPriceModifier, 1);
  EXPECT_EQ(game.OldPriceModifier, 0.5);
  EXPECT_EQ(game.PawnDirectSaleMinAmount, 1);
  EXPECT_EQ(game.PawnDirectSaleModifier, 1);
  EXPECT_FALSE(game.PawnDirectSaleProductId.empty());
  EXPECT_EQ(game.GachaSlots, 4);
}

TEST_F(ConfigTest, IsDownloadedUntilThereIsSomeAndWaitsLongerEachTime) {
  stage.Services.Add({.Path = "/configs", .Status = 500});
  stage.Services.Add({.Path = "/configs", .Status = 200, .Body = "{}"});
  stage.Services.Add({.Path = "/configs", .Status = 200, .Body = "<html>"});
  stage.ExpectLog("500");
  stage.ExpectLog("The downloaded configuration has no \"game\" section");
  stage.ExpectLog("The response is not JSON");
  const double start = stage.Runtime().Get<Clock>().RealTime();
  stage.Await(downloader.DownloadCurrentConfig());
  EXPECT_NEAR(stage.Runtime().Get<Clock>().RealTime() - start, 0.2 + 0.4 + 0.8, 0.25);
  EXPECT_EQ(stage.Http.Count("GET", "/configs"), 4);

  stage.Services.Add(LocalServices::ParseTrouble("/configs maintenance"));
  EXPECT_THROW(stage.Await(downloader.DownloadCurrentConfig()), ServerMaintenanceException);
}

TEST_F(ConfigTest, ReportsMaintenance) {
  const std::pair<const char*, bool> cases[] = {{R"("true")", true},   {R"("True")", true}, {"true", true},
                                                {R"("false")", false}, {R"("1")", false},   {R"("")", false}};
  for (const auto& [flag, isActive] : cases) {
    stage.Services.Add(
        {.Path = "/configs", .Status = 200, .Body = Format(R"({"game": {}, "maintenance": {0}})", flag)});
    stage.Await(downloader.DownloadCurrentConfig());
    EXPECT_EQ(downloader.IsMaintenanceActive(), isActive) << flag;
  }
}

TEST_F(ConfigTest, RecordsStayInPlaceWhenTheyChange) {
  EmojiRepository emojis;
  emojis.AddConfig({.id = "cry", .asset = "old"});
  emojis.AddConfig({.id = "laugh"});
  const EmojiConfig* cry = emojis.GetConfig("cry");
  emojis.AddConfig({.id = "cry", .asset = "new"});
  EXPECT_EQ(cry->asset, "new");
  EXPECT_EQ(&emojis.GetAllConfigs().front(), cry);

  stage.ExpectLog("[EmojiRepository]Invalid EmojiConfig Id=shrug");
  EXPECT_EQ(emojis.GetConfig("shrug"), nullptr);
  EXPECT_EQ(The<ItemRepository>().GetConfig("newer than this game"), nullptr);  // and nothing is logged
}

}  // namespace Gavelon
