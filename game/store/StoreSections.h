#pragma once

#include <string>
#include <vector>

#include "game/store/StoreItemConfig.h"

// How the store's page arranges the listed offers, and when it has to be built anew.

namespace Gavelon {

// Offers that stand together under one title, lowest priority first.
struct StoreSection {
  std::string Type;
  std::vector<StoreItemConfig> Offers;

  std::string TitleKey() const;      // empty when no offer has a title
  DateTime End(DateTime now) const;  // the largest date when nothing ends
  bool IsNew() const;
};

// In the order of the page. Each bundle is a section of its own. Offers without rewards, and those of other types, such
// as the lobby's video, are left out.
std::vector<StoreSection> SectionsOf(const std::vector<StoreItemConfig>& listed);

// When the first offer ends, or the next local midnight, which changes the deals. All times are UTC.
DateTime NextRebuildOf(const std::vector<StoreItemConfig>& listed, DateTime now);

inline bool HasEnd(const StoreItemConfig& offer) { return offer.EndDate != DateTime::Maximum(); }

}  // namespace Gavelon
