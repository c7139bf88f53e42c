/*
 * Turns each listed word into a regular expression, character by character, and searches texts for
 * them. The constructor loads the list and builds the patterns; IsBadWord() then brings a text
 * into the same form, lower case and wide characters, and tries the patterns until one is found.
 * Pattern and text must keep going through the same conversions, or letters outside ASCII no
 * longer meet.
 */
#include "framework/core/ui/KvBadWordsDetector.h"

#include <algorithm>
#include <boost/regex.hpp>
#include <fmt/format.h>
#include <map>

#include "engine/assets/Assets.h"
#include "engine/core/Console.h"
#include "engine/core/Runtime.h"
#include "engine/data/Record.h"
#include "engine/data/Text.h"

namespace KvKit {

namespace {

// Each value is a single bracket class and so consumes exactly one character. The outer
// parentheses merely group, while a "(" inside the brackets is literal.
const std::map<char32_t, std::string_view> LookAlikes{
    {'@', "[a @]"},     {'a', "[a @]"},   {'b', "[b i3]"}, {'c', "([c ( k])"}, {'d', "[d]"},     {'e', "[e 3]"},
    {'f', "([f ph])"},  {'g', "[g 6]"},   {'h', "[h]"},    {'i', "[i l ! 1]"}, {'j', "[j]"},     {'k', "([c ( k])"},
    {'l', "[l 1 ! i]"}, {'m', "[m]"},     {'n', "[n]"},    {'o', "[o 0]"},     {'p', "[p]"},     {'q', "[q 9]"},
    {'r', "[r]"},       {'s', "[s $ 5]"}, {'t', "[t 7]"},  {'u', "[u v]"},     {'v', "[v u U]"}, {'w', "[w vv]"},
    {'x', "[x]"},       {'y', "[y]"},     {'z', "[z 2]"},
};

// The matcher ignores the case of ASCII letters only, so all others are in lower case in both pattern and text.
std::string FragmentOf(char32_t character) {
  if (const auto found = LookAlikes.find(character); found != LookAlikes.end()) return std::string(found->second);
  const std::string text = FromCharacters({&character, 1});
  // Lowering ASCII as well would change the meaning of escapes, such as \S into \s.
  return character < 128 ? text : ToLower(text);
}

// The regex works on whole characters instead of UTF-8 bytes, so the "." of "m.d" matches the "ö"
// of "möd".
std::wstring ToWide(std::string_view text) {
  const std::u32string characters = ToCharacters(text);
  return {characters.begin(), characters.end()};
}

// The word "bad" becomes "[b i3][a @][d]", which finds "3ad" and "i@d" but not "bid".
std::wstring ExpressionOf(std::string_view word) {
  std::string expression;
  for (const char32_t character : ToCharacters(word)) expression += FragmentOf(character);
  return ToWide(expression);
}

}  // namespace

// The header only declares this type, so Boost stays out of it. The shared_ptr needs the complete
// type just where a pattern is made.
struct KvBadWordsDetector::Pattern {
  bool IsFoundIn(const std::wstring& text) const { return boost::regex_search(text, regex); }

  boost::wregex regex;
};

KvBadWordsDetector::KvBadWordsDetector() {
  const auto list = System<Assets>().ReadText(BLACKLIST_FILENAME);
  if (!list) throw std::runtime_error(fmt::format("The asset {} is missing", BLACKLIST_FILENAME));
  blackList = FromJson<std::vector<std::string>>(*list);
  GenerateRegexBlacklist();
}

bool KvBadWordsDetector::IsBadWord(std::string_view word) const {
  const std::wstring text = ToWide(ToLower(word));
  return std::ranges::any_of(patterns, [&](const auto& pattern) { return pattern->IsFoundIn(text); });
}

void KvBadWordsDetector::GenerateRegexBlacklist() {
  // Also drops patterns that GenerateRegex() added for words outside the list.
  patterns.clear();
  for (const std::string& word : blackList) GenerateRegex(word);
}

void KvBadWordsDetector::GenerateRegex(std::string_view word) {
  const auto skip = [&](std::string_view why) {
    LogError(fmt::format("The bad word \"{}\" is skipped: {}", word, why));
  };
  // With no_except, a malformed expression sets the status instead of throwing, so one bad entry
  // doesn't stop the rest of the list.
  Pattern pattern{boost::wregex(ExpressionOf(word), boost::regex::icase | boost::regex::no_except)};
  if (pattern.regex.status() != 0) return skip("it is no valid regular expression");
  // An expression like "x|" can match zero characters, and would thus be found in any text.
  if (pattern.IsFoundIn(L"")) return skip("it matches an empty text");
  patterns.push_back(std::make_shared<const Pattern>(std::move(pattern)));
}

}  // namespace KvKit
