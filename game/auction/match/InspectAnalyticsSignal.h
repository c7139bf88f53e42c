#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/items/RarityCounts.h"

namespace Gavelon {

// What the player has inspected in a match. It lies on the SignalBoard until MatchAnalytics reports it.
struct InspectAnalyticsSignal {
  void AddInspectedItemId(const std::string& itemId);
  // Gives the lot its entry, whatever the rarity.
  void AddInspectByRarity(int lotIndex, std::string_view rarity, int delta);
  std::string GetStorageInspectByRarity(int lotIndex) const;
  std::string GetItemIdsInspected() const;

  std::map<int, RarityCounts> inspectUnities;  // by lot index
  int repeatedInspects = 0;
  std::vector<std::string> inspectedItemIds;  // each once, in the order of their first inspection
};

}  // namespace Gavelon
