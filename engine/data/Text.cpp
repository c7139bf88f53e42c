/*
 * Reads UTF-8 one code point at a time and builds new text from code points. The functions for
 * characters rest on two helpers: TakeCharacter() shortens a view from the front, and Append()
 * encodes one character at the end of a string. Trimming, splitting and replacing work on bytes
 * instead. Returned views copy nothing, so the caller's text must outlive them.
 */
#include "engine/data/Text.h"

#include <clocale>
#include <cmath>
#include <fmt/format.h>
#include <wctype.h>

#include "engine/data/Parse.h"

namespace Engine {
namespace {

constexpr char32_t Replacement = 0xFFFD;

// Takes the first character off the text; a byte that begins none is taken alone and reads as the replacement.
char32_t TakeCharacter(std::string_view& text) {
  const auto byte = [&](std::size_t index) { return static_cast<unsigned char>(text[index]); };
  // The text must not be empty; the callers check that before each call.
  const unsigned char lead = byte(0);
  // Bytes that can't lead, 0x80 to 0xC1 and 0xF5 up, also end up with 4 here. The next check but
  // one turns them down.
  const std::size_t length = lead < 0x80 ? 1 : lead >= 0xC2 && lead < 0xE0 ? 2 : lead >= 0xE0 && lead < 0xF0 ? 3 : 4;
  // The mask keeps the lead's own bits. For E2 82 AC the length is 3 and the mask 0x0F, which
  // leaves 2; the loop adds six bits per byte: 0x82, then 0x20AC.
  char32_t character = lead < 0x80 ? lead : lead & (0x7F >> length);
  bool valid = lead < 0x80 || (lead >= 0xC2 && lead < 0xF5 && length <= text.size());
  for (std::size_t index = 1; valid && index < length; ++index) {
    valid = (byte(index) & 0xC0) == 0x80;
    character = character << 6 | (byte(index) & 0x3F);
  }
  // Indexed by length. A character written with more bytes than it needs is refused: E0 80 80
  // gives 0, below 0x800.
  constexpr char32_t smallest[] = {0, 0, 0x80, 0x800, 0x10000};
  valid = valid && character >= smallest[length] && character <= 0x10FFFF && (character < 0xD800 || character > 0xDFFF);
  // After a failure only one byte goes, so a good character behind it is not lost: E2 82 41 reads
  // as two replacements and "A".
  text.remove_prefix(valid ? length : 1);
  return valid ? character : Replacement;
}

// Checks nothing: the caller must pass no surrogate and nothing above 0x10FFFF. U+00E9 becomes C3
// A9.
void Append(std::string& text, char32_t character) {
  const auto tail = [&](int shift) { text += static_cast<char>(0x80 | (character >> shift & 0x3F)); };
  if (character < 0x80) {
    text += static_cast<char>(character);
  } else if (character < 0x800) {
    text += static_cast<char>(0xC0 | character >> 6);
    tail(0);
  } else if (character < 0x10000) {
    text += static_cast<char>(0xE0 | character >> 12);
    tail(6), tail(0);
  } else {
    text += static_cast<char>(0xF0 | character >> 18);
    tail(12), tail(6), tail(0);
  }
}

template <class Change>
std::string ChangeEach(std::string_view text, Change change) {
  // Made at the first call and kept. If it can't be made, characters keep their case.
  static const locale_t unicode = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
  std::string changed;
  changed.reserve(text.size());
  while (!text.empty()) {
    const auto character = static_cast<wint_t>(TakeCharacter(text));
    Append(changed, static_cast<char32_t>(unicode ? change(character, unicode) : character));
  }
  return changed;
}

// A float has its own version: widened to double, 0.1f would print as 0.10000000149011612.
template <class Float>
std::string ShortestText(Float number) {
  if (std::isnan(number)) return "NaN";
  if (std::isinf(number)) return number < 0 ? "-Infinity" : "Infinity";
  return fmt::format("{}", number);
}

}  // namespace

std::size_t CharacterCount(std::string_view text) {
  std::size_t count = 0;
  for (; !text.empty(); ++count) TakeCharacter(text);
  return count;
}

std::string_view FirstCharacters(std::string_view text, std::size_t count) {
  std::string_view rest = text;
  for (; count > 0 && !rest.empty(); --count) TakeCharacter(rest);
  // What was taken off the front is the result. For "aéb" and 2, one of 4 bytes remains, so 3 are
  // returned.
  return text.substr(0, text.size() - rest.size());
}

std::u32string ToCharacters(std::string_view text) {
  std::u32string characters;
  while (!text.empty()) characters += TakeCharacter(text);
  return characters;
}

std::string FromCharacters(std::u32string_view characters) {
  std::string text;
  for (const char32_t character : characters) {
    Append(text, character > 0x10FFFF || (character >= 0xD800 && character <= 0xDFFF) ? Replacement : character);
  }
  return text;
}

bool IsUtf8(std::string_view text) {
  while (!text.empty()) {
    const std::string_view before = text;
    // A real U+FFFD in the text reads the same as a broken byte, so the bytes themselves decide.
    if (TakeCharacter(text) == Replacement && !before.starts_with("\uFFFD")) return false;
  }
  return true;
}

std::string ToValidUtf8(std::string_view text) { return FromCharacters(ToCharacters(text)); }

std::string ToLower(std::string_view text) { return ChangeEach(text, towlower_l); }
std::string ToUpper(std::string_view text) { return ChangeEach(text, towupper_l); }
// Upper case also joins letters with two small forms, such as the Greek σ and ς.
bool EqualsIgnoreCase(std::string_view a, std::string_view b) { return ToUpper(a) == ToUpper(b); }

std::string_view Trim(std::string_view text) {
  constexpr std::string_view blanks = " \t\r\n\v\f";
  const std::size_t start = text.find_first_not_of(blanks);
  if (start == std::string_view::npos) return {};
  return text.substr(start, text.find_last_not_of(blanks) - start + 1);
}

std::vector<std::string_view> Split(std::string_view text, char separator) {
  std::vector<std::string_view> parts;
  for (std::size_t end = text.find(separator); end != std::string_view::npos; end = text.find(separator)) {
    parts.push_back(text.substr(0, end));
    text.remove_prefix(end + 1);
  }
  // The rest is a part even when it is empty: "a," gives "a" and "".
  parts.push_back(text);
  return parts;
}

std::vector<std::string_view> SplitWords(std::string_view text, std::string_view separators) {
  std::vector<std::string_view> words;
  for (std::size_t start = text.find_first_not_of(separators); start != text.npos;) {
    const std::size_t end = text.find_first_of(separators, start);
    words.push_back(text.substr(start, end - start));
    // After the last word, end is npos; this search then finds nothing and ends the loop.
    start = text.find_first_not_of(separators, end);
  }
  return words;
}

std::string Replace(std::string_view text, std::string_view what, std::string_view with) {
  std::string replaced;
  // An empty search text would match at 0 forever, hence the check. The search goes on behind each
  // match, so inserted text is not searched again.
  for (std::size_t at = text.find(what); !what.empty() && at != std::string_view::npos; at = text.find(what)) {
    replaced.append(text.substr(0, at)).append(with);
    text.remove_prefix(at + what.size());
  }
  return replaced.append(text);
}

std::optional<int> ParseInt(std::string_view text) { return Parse<int>(text); }
std::optional<std::int64_t> ParseInt64(std::string_view text) { return Parse<std::int64_t>(text); }

std::optional<double> ParseNumber(std::string_view text) { return Parse<double>(text); }

std::string NumberText(double number) { return ShortestText(number); }
std::string NumberText(float number) { return ShortestText(number); }

}  // namespace Engine
