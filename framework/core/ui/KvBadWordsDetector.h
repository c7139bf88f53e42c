#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "framework/KvKit.h"

namespace KvKit {

// Finds the words of assets/BadWordsList.json anywhere in a text, in any letter case, and also when they are written
// with look-alikes: with "bad" listed, "so B@D" is found.
//
// - List words in lower case: only those letters have look-alikes.
// - A blank counts as a look-alike of most letters, so a short word matches many innocent texts.
// - Other characters of a word keep their meaning in a regular expression. A word that is no valid expression, or that
//   would match even an empty text, is logged and skipped.
class KvBadWordsDetector {
 public:
  static constexpr std::string_view BLACKLIST_FILENAME = "BadWordsList";

  // Throws a std::runtime_error if the list is missing, and a JsonError if it is no array of texts.
  KvBadWordsDetector();

  bool IsBadWord(std::string_view word) const;

  // Rebuilds the patterns from the list.
  void GenerateRegexBlacklist();
  // Adds the pattern of one word.
  void GenerateRegex(std::string_view word);

 private:
  struct Pattern;

  std::vector<std::string> blackList;
  std::vector<std::shared_ptr<const Pattern>> patterns;
};

}  // namespace KvKit
