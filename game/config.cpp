#include "game/config.h"

#include <memory>

#include "engine/data/TypeName.h"
#include "framework/core/signals/GameServices.h"
#include "game/auction/hud/EmojiConfig.h"
#include "game/auction/lots/BoxConfig.h"
#include "game/characters/avatars/AvatarItemConfig.h"
#include "game/characters/powers/PowerConfig.h"
#include "game/characters/roster/CharacterConfig.h"
#include "game/characters/roster/SkillConfig.h"
#include "game/core/config/BotConfig.h"
#include "game/core/config/GameConfig.h"
#include "game/core/config/RarityConfig.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/core/items/ItemConfig.h"
#include "game/pawnshop/catalog/CatalogModel.h"
#include "game/pawnshop/energy/EnergyConfig.h"
#include "game/pawnshop/haul/HaulConfig.h"
#include "game/pawnshop/shop/PawnShopConfig.h"
#include "game/progression/events/EventsConfig.h"
#include "game/progression/gacha/GachaConfig.h"
#include "game/progression/gifts/GiftConfig.h"
#include "game/progression/league/LeagueConfig.h"
#include "game/progression/milestones/MilestoneProgressionModel.h"
#include "game/startup/LoadingSequence.h"
#include "game/store/StoreItemConfig.h"

namespace Gavelon {

template <class Repository>
static constexpr ConfigSection Row(int step, std::string_view stepName, std::string_view path,
                                   decltype(ConfigSection::rules) rules = {}) {
  return {.step = step,
          .stepName = stepName,
          .path = path,
          .rules = rules,
          .record = ShortTypeName<typename Repository::Config>(),
          .registerRepository = [] { GameServices::RegisterService<Repository>(std::make_unique<Repository>()); },
          .isFilled = [] { return !GameServices::GetService<Repository>().IsEmpty(); },
          .read = [](JsonNode section) { GameServices::GetService<Repository>().ReadSection(section); }};
}

static constexpr ConfigSection Sections[] = {
    Row<BotConfigRepository>(1, "DownloadCurrentConfig", "bot"),
    Row<BoxConfigRepository>(1, "DownloadCurrentConfig", "boxes", {.keepsFirst = true}),
    Row<ItemRepository>(2, "UpdateItems", "items", {.keepsFirst = true}),
    Row<MilestoneRepository>(3, "UpdateMilestoneConfigs", "milestonesV2"),
    Row<GameConfigRepository>(5, "UpdateGameConfig", "game"),
    Row<CityRepository>(6, "UpdateCityConfigs", "cities"),
    Row<EventsRepository>(7, "UpdateEventsConfigs", "events"),
    Row<CategoryConfigRepository>(8, "UpdateCategoryConfigs", "categories"),
    Row<CharacterRepository>(10, "UpdateCharacterConfigs", "characters"),
    Row<SkillRepository>(11, "UpdateSkillConfigs", "skills"),
    Row<StoreRepository>(12, "UpdateStoreItemConfigs", "storeItems"),
    Row<GachaRepository>(13, "UpdateGachaConfigs", "gacha/gachaChest", {.isOptional = true}),
    Row<GachaQualityRepository>(13, "UpdateGachaConfigs", "gacha/gachaQuality",
                                {.keepsFirst = true, .isOptional = true}),
    Row<EmojiRepository>(14, "UpdateEmojiConfigs", "emojis"),
    Row<RarityRepository>(15, "UpdateRarityConfigs", "rarities", {.keepsFirst = true}),
    Row<PawnShopCustomersRepository>(16, "UpdatePawnShopCustomersConfigs", "pawnCustomers", {.keepsFirst = true}),
    Row<PawnShopRepository>(17, "UpdatePawnShopConfigs", "pawnShop"),
    Row<HaulRepository>(18, "UpdateHaulConfigs", "haul"),
    Row<GiftRepository>(19, "UpdateGiftsConfigs", "gifts", {.isOptional = true}),
    Row<PowerRepository>(20, "UpdatePowerConfigs", "powers"),
    Row<EnergyRepository>(21, "UpdateEnergyConfigs", "energySystem"),
    Row<AvatarRepository>(22, "UpdateAvatarItemConfigs", "avatarItems", {.keepsFirst = true}),
    Row<LeagueRepository>(23, "UpdateLeagueConfig", "league"),
};

// Building the milestones fetches the balances. From here on, the feature locks know the player's rank.
static Task<> UpdateBalances(Ref<LoadingSequence>) {
  GameServices::GetService<CurrencyModel>().InvalidateCache();
  co_await GameServices::GetService<MilestoneProgressionModel>().GetMilestones();
}

static Task<> UpdateCatalog(Ref<LoadingSequence> loading) {
  loading->RunInBackground(GameServices::GetService<CatalogModel>().FetchCatalog());
  return {};
}

static constexpr ConfigStepTask StepTasks[] = {
    {4, "currencyCache.Get", UpdateBalances},
    {9, "UpdateCatalog", UpdateCatalog},
};

std::span<const ConfigSection> ConfigSections() { return Sections; }
std::span<const ConfigStepTask> ConfigStepTasks() { return StepTasks; }

void RegisterConfigRepositories() {
  for (const ConfigSection& section : Sections) section.registerRepository();
}

}  // namespace Gavelon
