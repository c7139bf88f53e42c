#pragma once

#include <string>
#include <string_view>

#include "engine/data/Format.h"
#include "framework/KvKit.h"

namespace KvKit::CurrencyCultures {

inline constexpr std::string_view UnitedKingdom = "en-GB";
inline constexpr std::string_view UnitedStates = "en-US";
inline constexpr std::string_view defaultCulture = UnitedStates;

// A whole amount of money in the default culture: "$1,234.00", "-$5.00".
inline std::string GetPriceString(int price) {
  return price < 0 ? Format("-${0:N2}", -static_cast<double>(price)) : Format("${0:N2}", price);
}

}  // namespace KvKit::CurrencyCultures
