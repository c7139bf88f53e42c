#include "engine/screen/Directions.h"

#include <gtest/gtest.h>

#include "engine/data/Text.h"

namespace Engine {
namespace {

// How a line is seen, from left to right, one letter at a time.
std::string Seen(std::string_view text) {
  const std::u32string letters = ToCharacters(text);
  const std::vector<int> levels = EmbeddingLevels(letters);
  std::u32string seen;
  for (const size_t i : VisualOrder(levels)) seen += levels[i] % 2 ? Mirrored(letters[i]) : letters[i];
  return FromCharacters(seen);
}

TEST(Directions, LettersNumbersAndSignsStandWhereTheirReadersExpectThem) {
  const struct {
    const char *written, *seen;
  } cases[] = {
      {"Sold! 12,345", "Sold! 12,345"},
      {"אבג", "גבא"},
      {"אב! 12,345 גד", "דג 12,345 !בא"},
      {"(אב) abc, גד", "(בא) abc, דג"},
      {"Level אב 12 גד (new)", "Level דג 12 בא (new)"},
      {"אב 5%", "5% בא"},
      {"abc (אב) גד", "abc (בא) דג"},  // a pair of brackets has one direction
      {"12:30 אב", "12:30 בא"},
      {"", ""},
  };
  for (const auto& [written, seen] : cases) EXPECT_EQ(Seen(written), seen) << written;
}

}  // namespace
}  // namespace Engine
