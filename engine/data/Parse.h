#pragma once

#include <charconv>
#include <cmath>
#include <optional>
#include <string_view>

#include "engine/data/Text.h"

namespace Engine {

// ParseInt and ParseNumber of Text.h, for any type of number. A value that the type can't hold doesn't parse.
//
//   std::uint8_t alpha = Parse<std::uint8_t>(text).value_or(255);
template <class Number>
std::optional<Number> Parse(std::string_view text) {
  text = Trim(text);
  if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
  Number number{};
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc() || end != text.data() + text.size() || !std::isfinite(number)) return std::nullopt;
  return number;
}

}  // namespace Engine
