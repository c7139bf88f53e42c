/*
 * Turns a tagged text into a flat list of letters, each with its own style. ReadRichText tries for
 * a tag at every position: a known one changes the running Styles and gives no letter, while
 * anything else becomes a letter in the current style. PlainText uses the same reading, so both
 * agree on what a tag is.
 */
#include "engine/ui/RichText.h"

#include <algorithm>
#include <charconv>

#include "engine/data/Text.h"

namespace Engine {
namespace {

std::optional<Color> ReadColor(std::string_view hex) {
  unsigned value = 0;
  const auto [end, error] = std::from_chars(hex.data(), hex.data() + hex.size(), value, 16);
  if (error != std::errc() || end != hex.data() + hex.size() || (hex.size() != 6 && hex.size() != 8)) return {};
  // Without alpha digits the colour is opaque: FF8000 becomes FF8000FF.
  if (hex.size() == 6) value = value << 8 | 255;
  return Color{float(value >> 24) / 255, float(value >> 16 & 255) / 255, float(value >> 8 & 255) / 255,
               float(value & 255) / 255};
}

// Bold and underline are counters so that tags can nest. The first colour is the text's own and is
// never popped, so colors.back() is valid at all times.
struct Styles {
  std::vector<Color> colors;
  int bold = 0;
  int underline = 0;

  // Returns whether the tag is known.
  bool Apply(std::string_view tag) {
    if (tag == "b") return ++bold, true;
    if (tag == "u") return ++underline, true;
    if (tag == "/b") return bold = std::max(bold - 1, 0), true;
    if (tag == "/u") return underline = std::max(underline - 1, 0), true;
    if (tag == "/color") {
      if (colors.size() > 1) colors.pop_back();
      return true;
    }
    if (!tag.starts_with("color=#")) return false;
    const std::optional<Color> color = ReadColor(tag.substr(7));
    if (color) colors.push_back(*color);
    // A malformed colour makes the tag unknown, and its characters stay visible as text.
    return color.has_value();
  }
};

// Applies the tag with which the text begins. Returns its length, or 0 when there is none.
size_t ApplyTag(std::u32string_view text, Styles& styles) {
  // The longest valid tag, a colour with alpha, has 17 characters. The limit saves searching the
  // whole remaining text after a lone angle bracket.
  constexpr size_t longestTag = 20;
  const size_t end = text.starts_with('<') ? text.substr(0, longestTag).find('>') : text.npos;
  // For "<b>" the bracket is found at 2, the tag is "b" and the length 3. Lowercasing lets "<B>"
  // work as well.
  return end != text.npos && styles.Apply(ToLower(FromCharacters(text.substr(1, end - 1)))) ? end + 1 : 0;
}

}  // namespace

std::vector<StyledLetter> ReadRichText(std::string_view text, const TextStyle& style) {
  std::vector<StyledLetter> letters;
  // The style's opacity is applied later, to the whole texture.
  Styles styles{{{style.color.r, style.color.g, style.color.b, 1}}, style.weight == FontWeight::Bold};
  const std::u32string characters = ToCharacters(text);
  for (std::u32string_view rest = characters; !rest.empty();) {
    const size_t tag = style.hasTags ? ApplyTag(rest, styles) : 0;
    if (tag == 0 && rest[0] != '\r')
      letters.push_back(
          {rest[0] == '\t' ? U' ' : rest[0], {styles.colors.back(), styles.bold > 0, styles.underline > 0}});
    // Moves on by at least one character, or the loop would never end.
    rest.remove_prefix(std::max<size_t>(tag, 1));
  }
  return letters;
}

std::string PlainText(const TextStyle& style) {
  std::u32string plain;
  for (const StyledLetter& letter : ReadRichText(style.text, style)) plain += letter.code;
  return FromCharacters(plain);
}

}  // namespace Engine
