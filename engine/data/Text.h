#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// String utilities. Texts are UTF-8 everywhere in the game. A "character" here is a code point. Broken UTF-8 never
// fails: each broken byte counts as one character, U+FFFD.
//
// Format strings ("{0} / {1}") are in Format.h, base64 and URL escapes in Encoding.h.

namespace Engine {

std::size_t CharacterCount(std::string_view text);
std::string_view FirstCharacters(std::string_view text, std::size_t count);  // never cuts a character in two
std::u32string ToCharacters(std::string_view text);
std::string FromCharacters(std::u32string_view characters);
constexpr bool IsControlCharacter(char32_t c) { return c < 0x20 || (c >= 0x7F && c < 0xA0); }
bool IsUtf8(std::string_view text);
std::string ToValidUtf8(std::string_view text);  // broken bytes become U+FFFD

// Case conversion for all scripts, independent of the device's locale. To compare, use EqualsIgnoreCase().
std::string ToLower(std::string_view text);
std::string ToUpper(std::string_view text);
bool EqualsIgnoreCase(std::string_view a, std::string_view b);

std::string_view Trim(std::string_view text);  // without the ASCII blanks and line breaks at both ends
std::vector<std::string_view> Split(std::string_view text, char separator);  // "a,,b" has three parts, "" has one
// The parts between any of the separators, without the empty ones.
std::vector<std::string_view> SplitWords(std::string_view text, std::string_view separators);
std::string Replace(std::string_view text, std::string_view what, std::string_view with);  // every occurrence

// Parsing: the whole text must be a number, apart from blanks around it. The point is the decimal separator.
std::optional<int> ParseInt(std::string_view text);
std::optional<std::int64_t> ParseInt64(std::string_view text);
std::optional<double> ParseNumber(std::string_view text);  // always finite

// The shortest text that reads back as the same number: 5, 0.1, 1e+20; also NaN, Infinity, -Infinity.
std::string NumberText(double number);
std::string NumberText(float number);

}  // namespace Engine
