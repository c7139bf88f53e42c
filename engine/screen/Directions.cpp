#include "engine/screen/Directions.h"

#include <fribidi.h>
#include <new>
#include <numeric>

namespace Engine {

std::vector<int> EmbeddingLevels(std::u32string_view paragraph) {
  const std::vector<FriBidiChar> text(paragraph.begin(), paragraph.end());
  const auto length = FriBidiStrIndex(text.size());
  std::vector<FriBidiCharType> types(text.size());
  std::vector<FriBidiBracketType> brackets(text.size());
  std::vector<FriBidiLevel> levels(text.size());
  FriBidiParType direction = FRIBIDI_PAR_LTR;  // of the game's languages: a name at the beginning doesn't count
  fribidi_get_bidi_types(text.data(), length, types.data());
  fribidi_get_bracket_types(text.data(), length, types.data(), brackets.data());
  if (!fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), length, &direction, levels.data()))
    throw std::bad_alloc();
  return {levels.begin(), levels.end()};
}

std::vector<std::size_t> VisualOrder(std::span<const int> levels) {
  // The types and the direction matter only for spaces at the end of a line, and lines come without those.
  const std::vector<FriBidiCharType> types(levels.size(), FRIBIDI_TYPE_ON);
  std::vector<FriBidiLevel> lineLevels(levels.begin(), levels.end());
  std::vector<FriBidiStrIndex> order(levels.size());
  std::iota(order.begin(), order.end(), 0);
  if (!fribidi_reorder_line(0, types.data(), FriBidiStrIndex(order.size()), 0, FRIBIDI_PAR_LTR, lineLevels.data(),
                            nullptr, order.data()))
    throw std::bad_alloc();
  return {order.begin(), order.end()};
}

char32_t Mirrored(char32_t character) {
  FriBidiChar mirrored = 0;
  return fribidi_get_mirror_char(character, &mirrored) ? mirrored : character;
}

}  // namespace Engine
