#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "game/core/items/ItemConfig.h"
#include "game/core/items/ItemQualityState.h"
#include "game/pawnshop/catalog/CategoryConfig.h"
#include "game/progression/cities/CityRules.h"
#include "game/progression/events/EventsConfig.h"

// The player's album: everything that can be found, by category and rarity, and what the player has collected of it.

namespace Gavelon {

struct CatalogItem {
  static constexpr char EventBadge[] = "event";

  const ItemConfig* Config = nullptr;
  std::optional<ItemQualityState> ItemState;  // the best condition in which it was received; none: not collected
  bool Available = false;                     // the player can find it now
  std::string CityToUnlock;                   // the id of the first city that offers it, or else of an event
  std::string CityBadge;                      // the key of that city's badge; EventBadge for an event

  bool Unlocked() const { return ItemState.has_value(); }
};

struct RaritySection {
  std::string Rarity;
  std::vector<CatalogItem> Items;  // in the order of the configuration
};

struct Category {
  const CategoryConfig* Config = nullptr;
  int UnlockedItems = 0;
  int NumberOfItems = 0;
  std::vector<RaritySection> ItemsPerRarity;  // legendary first
};

using CollectedItems = std::map<std::string, ItemQualityState, std::less<>>;

// Leaves out what no city and no active event offers, and categories without items.
std::vector<Category> BuildCatalog(const CategoryConfigRepository& categories, const ItemRepository& items,
                                   const CollectedItems& collected, const std::vector<CityProgression>& cities,
                                   const std::vector<const EventsConfig*>& activeEvents);

}  // namespace Gavelon
