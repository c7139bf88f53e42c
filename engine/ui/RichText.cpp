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
  if (hex.size() == 6) value = value << 8 | 255;
  return Color{float(value >> 24) / 255, float(value >> 16 & 255) / 255, float(value >> 8 & 255) / 255,
               float(value & 255) / 255};
}

struct Styles {
  std::vector<Color> colors;
  int bold = 0;
  int underline = 0;

  // Whether it was a tag.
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
    return color.has_value();
  }
};

}  // namespace

std::vector<StyledLetter> ReadRichText(const TextStyle& style) {
  std::vector<StyledLetter> letters;
  // The text's own opacity is that of the whole picture.
  Styles styles{{{style.color.r, style.color.g, style.color.b, 1}}, style.weight == FontWeight::Bold};
  const std::u32string text = ToCharacters(style.text);
  for (size_t i = 0; i < text.size(); ++i) {
    if (style.hasTags && text[i] == '<') {
      const size_t end = text.find('>', i);
      if (end != text.npos && end - i < 20 &&
          styles.Apply(ToLower(FromCharacters(std::u32string_view(text).substr(i + 1, end - i - 1))))) {
        i = end;
        continue;
      }
    }
    if (text[i] == '\r') continue;
    letters.push_back(
        {text[i] == '\t' ? U' ' : text[i], {styles.colors.back(), styles.bold > 0, styles.underline > 0}});
  }
  return letters;
}

std::string PlainText(const TextStyle& style) {
  std::u32string plain;
  for (const StyledLetter& letter : ReadRichText(style)) plain += letter.code;
  return FromCharacters(plain);
}

}  // namespace Engine
