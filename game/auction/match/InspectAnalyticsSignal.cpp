/*
 * Collects the inspected items and the counts by rarity, and turns them into text for the
 * analytics event.
 */
#include "game/auction/match/InspectAnalyticsSignal.h"

#include <algorithm>
#include <fmt/ranges.h>

namespace Gavelon {

void InspectAnalyticsSignal::AddInspectedItemId(const std::string& itemId) {
  if (std::ranges::find(inspectedItemIds, itemId) == inspectedItemIds.end()) inspectedItemIds.push_back(itemId);
}

void InspectAnalyticsSignal::AddInspectByRarity(int lotIndex, std::string_view rarity, int delta) {
  // The index operator creates a missing entry, so even a rarity that isn't counted leaves its lot
  // with "0,0,0".
  inspectUnities[lotIndex].Add(rarity, delta);
}

std::string InspectAnalyticsSignal::GetStorageInspectByRarity(int lotIndex) const {
  const auto lot = inspectUnities.find(lotIndex);
  return (lot == inspectUnities.end() ? RarityCounts() : lot->second).Text();
}

std::string InspectAnalyticsSignal::GetItemIdsInspected() const {
  return fmt::to_string(fmt::join(inspectedItemIds, ","));
}

}  // namespace Gavelon
