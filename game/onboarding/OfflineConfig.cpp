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
      // the first auction's first lot: 500 in all
      {"item811", WORN, 45},
      {"item104", WORN, 75},
      {"item102", WORN, 20},
      {"item817", WORN, 360},
      // and its second
      {"item1203", WORN, 2},
      {"item1211", WORN, 90},
      {"item501", WORN, 11},
      {"item901", WORN, 11},
      {"item801", WORN, 12},

      {"item317", WORN, 150},  // the pawn shop's first sale
  });
  return prices;
}

}  // namespace Gavelon
