#include "game/onboarding/OfflineConfig.h"

#include <algorithm>
#include <boost/describe/enum_to_string.hpp>

#include "engine/data/Format.h"
#include "framework/core/logging/KvDebug.h"

namespace Gavelon {

using enum ItemQualityState;

int OfflineConfig::GetItemPrice(std::string_view id, ItemQualityState state) const {
  if (id.empty()) return 0;
  const auto row = std::ranges::find_if(ItemConfigs, [&](auto& item) { return item.Id == id && item.State == state; });
  if (row != ItemConfigs.end()) return row->Price;
  KvDebug::LogError(Format("[OnboardingConfig] OfflineItemConfig not found. id={0} state={1}", id,
                           boost::describe::enum_to_string(state, "")));
  return 0;
}

const OfflineConfig& TutorialPrices() {
  static const OfflineConfig prices({
      {"item317", WORN, 150},  // the pawn shop's first sale
  });
  return prices;
}

}  // namespace Gavelon
