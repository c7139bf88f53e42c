/*
 * Loads the configuration on a test stage and checks that the repositories end up holding what the
 * document describes. The fixture owns the stage; a test can queue a document of its own as the
 * answer to the configuration request, or load without queuing one, and then reads the
 * repositories through the service locator. The test below compares record counts, so a record
 * that was left out, or merged with another of the same id, makes it fail.
 */
#include "game/core/config/ConfigDownloader.h"

#include <gtest/gtest.h>

#include "game/auction/BoxConfig.h"
#include "game/auction/EmojiConfig.h"
#include "game/characters/AvatarItemConfig.h"
#include "game/characters/CharacterConfig.h"
#include "game/characters/PowerConfig.h"
#include "game/characters/SkillConfig.h"
#include "game/core/config/BotConfig.h"
#include "game/core/config/GameConfig.h"
#include "game/core/config/RarityConfig.h"
#include "game/core/items/ItemConfig.h"
#include "game/gacha/GachaConfig.h"
#include "game/lobby/LeagueConfig.h"
#include "game/pawnshop/CategoryConfig.h"
#include "game/pawnshop/EnergyConfig.h"
#include "game/pawnshop/HaulConfig.h"
#include "game/pawnshop/PawnShopConfig.h"
#include "game/progression/EventsConfig.h"
#include "game/progression/GiftConfig.h"
#include "game/progression/MilestoneConfig.h"
#include "game/store/StoreItemConfig.h"
#include "testing/GameStage.h"

namespace Gavelon {

// Each test gets a new fixture and with it a new stage, which has to exist before the helpers
// below can look up a repository.
struct ConfigTest : testing::Test {
  Testing::GameStage stage;

  // The next download brings this document.
  void Load(std::string document) {
    // The answer has to be queued before the load starts, because the load is what requests it.
    stage.Services.Add({.Path = "/configs", .Status = 200, .Body = std::move(document)});
    stage.LoadConfiguration();
  }

  // Returns the registered repository itself, not a copy, so a reference that a test keeps shows
  // what a later load changes.
  template <class Repository>
  static Repository& The() {
    return *GameServices::GetService<Repository>();
  }

  // Joins the ids with single spaces, in the order in which they first appeared: records a and b
  // give "a b", and an empty repository gives an empty string. One comparison thus checks content,
  // order and duplicates.
  template <class Repository>
  static std::string Ids() {
    std::string ids;
    for (const auto& record : The<Repository>().GetAllConfigs()) ids += (ids.empty() ? "" : " ") + KeyOf(record);
    return ids;
  }
};

TEST_F(ConfigTest, ReadsAllThatTheServicesKnow) {
  stage.LoadConfiguration();

  // Fetches the document a second time, as plain JSON, to have something to count the records
  // against.
  const JsonDocument document = stage.Await(stage.Api.GetConfigJson());
  const auto expectAll = [&]<class Repository>(JsonNode section, const Repository& repository) {
    // Without this check a section and a repository that are both empty would pass the comparison
    // of sizes, 0 being equal to 0.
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

  // A repository for a single object has no records to count, and SingleConfigRepository reports
  // that it isn't empty even before a load. So a value is checked instead: InspectDuration is 0
  // until a document sets it.
  EXPECT_GT(The<GameConfigRepository>().GetConfig().InspectDuration, 0);
  EXPECT_GT(The<PawnShopRepository>().GetConfig().energyMaxAmount, 0);
  EXPECT_GT(The<HaulRepository>().GetConfig().SlotsAmount, 0);
  EXPECT_FALSE(The<LeagueRepository>().GetConfig().Divisions.empty());
  EXPECT_FALSE(The<BotConfigRepository>().GetConfig().names.empty());
}

}  // namespace Gavelon
