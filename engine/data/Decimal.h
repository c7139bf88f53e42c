#pragma once

#include <boost/multiprecision/cpp_dec_float.hpp>
#include <optional>
#include <string>
#include <string_view>

#include "engine/data/Text.h"

namespace Engine {

// A number whose decimal fractions are exact: unlike with a double, 0.1 + 0.2 is 0.3. It has at least 29 digits.
using Decimal = boost::multiprecision::number<boost::multiprecision::cpp_dec_float<29>, boost::multiprecision::et_off>;

// Like ParseNumber, but without an exponent. A value beyond the range of a 128-bit decimal (2^96) doesn't parse.
inline std::optional<Decimal> ParseDecimal(std::string_view text) {
  if (!ParseNumber(text) || text.find_first_of("eE") != std::string_view::npos) return std::nullopt;
  const Decimal number{std::string(Trim(text))};
  if (abs(number) > Decimal("79228162514264337593543950335")) return std::nullopt;
  return number;
}

}  // namespace Engine
