/*
 * Joins the configured items with the places that offer them and with what the player has
 * collected. FindSources first maps each item on offer to its place; BuildCatalog then goes
 * through the items once per category, and Add sorts each into the section of its rarity and keeps
 * the counts. An item needs both a source and a configured category to appear.
 */
#include "game/pawnshop/catalog/Catalog.h"

#include <algorithm>
#include <string_view>

#include "framework/core/logging/KvDebug.h"
#include "game/core/config/RarityConfig.h"

namespace Gavelon {

namespace {

// Where an item is found.
struct Source {
  // May point to an event too, since EventsConfig derives from CityConfig.
  const CityConfig* Place;
  bool IsEvent;
  bool IsOpen;
};
using Sources = std::map<std::string_view, Source>;

// The first city in the order of unlocking names an item's source, even while another one that offers it is open.
// Events count only for items of no city.
Sources FindSources(const std::vector<CityProgression>& cities, const std::vector<const EventsConfig*>& activeEvents) {
  // The keys are views of the configs' own strings, so the map must not outlive them.
  Sources sources;
  // An item that is known already keeps its entry, and try_emplace returns that one. So the place
  // stays the first city's, while IsOpen becomes true as soon as one of the item's cities is
  // unlocked.
  for (const auto& [city, isUnlocked] : cities)
    for (const std::string& item : city->AvailableItems)
      sources.try_emplace(item, Source{city, false, false}).first->second.IsOpen |= isUnlocked;
  for (const EventsConfig* event : activeEvents)
    for (const std::string& item : event->AvailableItems) sources.try_emplace(item, Source{event, true, true});
  return sources;
}

void Add(Category& category, CatalogItem item) {
  ++category.NumberOfItems;
  category.UnlockedItems += item.Unlocked();
  auto section = std::ranges::find(category.ItemsPerRarity, item.Config->Rarity, &RaritySection::Rarity);
  // The insertion may move the sections in memory, so the iterator is taken anew.
  if (section == category.ItemsPerRarity.end())
    section = category.ItemsPerRarity.insert(section, {.Rarity = item.Config->Rarity});
  // Comes last, because the steps above still read the item that is moved away here.
  section->Items.push_back(std::move(item));
}

}  // namespace

// The result points to the configs of categories and items, so these must live as long as it does.
std::vector<Category> BuildCatalog(const CategoryConfigRepository& categories, const ItemRepository& items,
                                   const CollectedItems& collected, const std::vector<CityProgression>& cities,
                                   const std::vector<const EventsConfig*>& activeEvents) {
  const Sources sources = FindSources(cities, activeEvents);
  std::vector<Category> catalog;
  for (const CategoryConfig& config : categories.GetAllConfigs()) {
    Category category{.Config = &config};
    for (const ItemConfig& item : items.GetAllConfigs()) {
      const auto source = sources.find(item.Id);
      // An item that was collected but is offered nowhere is dropped here as well, and isn't
      // counted.
      if (item.Category != config.Id || source == sources.end()) continue;
      const auto& [place, isEvent, isOpen] = source->second;
      const auto found = collected.find(item.Id);
      Add(category, {.Config = &item,
                     .ItemState = found == collected.end() ? std::nullopt : std::optional(found->second),
                     .Available = isOpen,
                     .CityToUnlock = place->Id,
                     .CityBadge = isEvent ? CatalogItem::EventBadge : place->CityBadge});
    }
    // Sections of equal priority stay in the order in which their first items came.
    std::ranges::stable_sort(category.ItemsPerRarity, std::greater(),
                             [](const RaritySection& section) { return RarityTypes::GetPriority(section.Rarity); });
    if (category.NumberOfItems > 0)
      catalog.push_back(std::move(category));
    else
      KvDebug::LogWarning(Format("Category {0} does not have any item!", config.Id));
  }
  return catalog;
}

}  // namespace Gavelon
