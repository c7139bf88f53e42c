#include "game/store/StoreSections.h"

#include <algorithm>

#include "game/core/constants/ContentConstants.h"

namespace Gavelon {

static constexpr const char* SectionTypes[] = {StoreTypes::BUNDLE, StoreTypes::CHAR_BUNDLE, StoreTypes::DAILY,
                                               StoreTypes::OTHER,  StoreTypes::HCPACK,      StoreTypes::SCPACK};

static DateTime NextLocalMidnight(DateTime now) { return (now.ToLocal().Date() + TimeSpan::FromDays(1)).ToUtc(); }

// The last offer that has a title names the section, and the last one that ends sets its end.
std::string StoreSection::TitleKey() const {
  std::string key;
  for (const StoreItemConfig& offer : Offers)
    if (!offer.TitleKey.empty()) key = offer.TitleKey;
  return key;
}

DateTime StoreSection::End(DateTime now) const {
  if (Type == StoreTypes::DAILY) return NextLocalMidnight(now);
  DateTime end = DateTime::Maximum();
  for (const StoreItemConfig& offer : Offers)
    if (HasEnd(offer)) end = offer.EndDate;
  return end;
}

bool StoreSection::IsNew() const { return std::ranges::any_of(Offers, &StoreItemConfig::IsNewProduct); }

std::vector<StoreSection> SectionsOf(const std::vector<StoreItemConfig>& listed) {
  std::vector<StoreSection> sections;
  for (const std::string_view type : SectionTypes) {
    for (const StoreItemConfig& offer : listed) {
      if (offer.Type != type || offer.Rewards.empty()) continue;
      if (offer.IsBundle() || sections.empty() || sections.back().Type != type)
        sections.push_back({.Type = offer.Type});
      sections.back().Offers.push_back(offer);
    }
  }
  return sections;
}

DateTime NextRebuildOf(const std::vector<StoreItemConfig>& listed, DateTime now) {
  DateTime next = NextLocalMidnight(now);
  for (const StoreItemConfig& offer : listed)
    if (offer.EndDate > now) next = std::min(next, offer.EndDate);
  return next;
}

}  // namespace Gavelon
