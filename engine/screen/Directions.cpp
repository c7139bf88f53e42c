#include "engine/screen/Directions.h"

#include <algorithm>
#include <numeric>

namespace Engine {
namespace {

enum class Kind { FromLeft, FromRight, Number, Neutral };

Kind KindOf(char32_t code) {
  if (code >= '0' && code <= '9') return Kind::Number;
  if ((code >= 0x590 && code < 0x900) || (code >= 0xFB1D && code < 0xFE00) || (code >= 0xFE70 && code < 0xFEFF))
    return code >= 0x660 && code < 0x66A ? Kind::Number : Kind::FromRight;
  const bool isSign = code < 'A' || (code > 'Z' && code < 'a') || (code > 'z' && code < 0xC0) || code == 0xD7 ||
                      (code >= 0x2000 && code < 0x2C00);
  return isSign ? Kind::Neutral : Kind::FromLeft;
}

bool IsNumber(const std::vector<Kind>& kinds, size_t i) { return i < kinds.size() && kinds[i] == Kind::Number; }

// "12,345" and "-5%" are numbers as a whole.
void JoinNumbers(std::u32string_view text, std::vector<Kind>& kinds) {
  constexpr std::u32string_view between = U".,:/", beside = U"+-%$€£¥₽₩";
  for (size_t i = 0; i < kinds.size(); ++i) {
    const bool follows = i > 0 && IsNumber(kinds, i - 1), leads = IsNumber(kinds, i + 1);
    if ((follows && leads && between.contains(text[i])) || ((follows || leads) && beside.contains(text[i])))
      kinds[i] = Kind::Number;
  }
}

}  // namespace

std::vector<int> LevelsOf(std::u32string_view paragraph) {
  std::vector<Kind> kinds(paragraph.size());
  std::ranges::transform(paragraph, kinds.begin(), KindOf);
  JoinNumbers(paragraph, kinds);

  const auto isStrong = [](Kind kind) { return kind == Kind::FromLeft || kind == Kind::FromRight; };
  const auto first = std::ranges::find_if(kinds, isStrong);
  const Kind base = first == kinds.end() ? Kind::FromLeft : *first;
  const int fromLeft = base == Kind::FromLeft ? 0 : 2;

  std::vector<int> levels(kinds.size());
  Kind around = base;  // the last letter's direction, which numbers and signs go with
  for (size_t i = 0; i < kinds.size(); ++i) {
    if (kinds[i] == Kind::Neutral) {
      const auto next = std::find_if(kinds.begin() + long(i), kinds.end(), [](Kind k) { return k != Kind::Neutral; });
      const Kind after = next == kinds.end() ? base : *next == Kind::Number ? around : *next;
      levels[i] = (around == after ? around : base) == Kind::FromRight ? 1 : fromLeft;
      continue;
    }
    if (kinds[i] != Kind::Number) around = kinds[i];
    levels[i] = kinds[i] == Kind::FromRight ? 1 : kinds[i] == Kind::Number && around == Kind::FromRight ? 2 : fromLeft;
  }
  return levels;
}

std::vector<size_t> OrderFromLeft(std::span<const int> levels) {
  std::vector<size_t> order(levels.size());
  std::iota(order.begin(), order.end(), size_t(0));
  for (int level = 2; level > 0; --level)
    for (auto part = order.begin(); part != order.end();) {
      const auto isWithin = [&](size_t i) { return levels[i] >= level; };
      const auto begin = std::find_if(part, order.end(), isWithin);
      part = std::find_if_not(begin, order.end(), isWithin);
      std::reverse(begin, part);
    }
  return order;
}

char32_t Mirrored(char32_t sign) {
  constexpr std::u32string_view pairs = U"()[]{}<>«»‹›";
  const size_t at = pairs.find(sign);
  return at == pairs.npos ? sign : pairs[at ^ 1];
}

}  // namespace Engine
