#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/core/Event.h"
#include "engine/data/Format.h"
#include "framework/KvKit.h"

namespace KvKit {

struct TextHash {
  using is_transparent = void;
  std::size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
};

// The texts of one language by key, and all languages by name, in the order in which they were added.
using LocalizationTexts = std::unordered_map<std::string, std::string, TextHash, std::equal_to<>>;
using LocalizationData = std::vector<std::pair<std::string, LocalizationTexts>>;

// The game's texts in the player's language. They are in assets/Localization/General/, one file for each feature:
// languages by code ("en") or English name, and in each the same keys.
//
//   KvDebug::LogInfo(Localization::Get("ButtonOk"));
//   timer.Text = Localization::GetAndFormat("UnlocksIn", hours);     // "Unlocks in {0} h"
//
// Screens don't call Get: they give their labels a key, and the labels follow the language. See Localize.h.
//
// Rules:
// - The default is the device's language, or else English. The player's choice is stored across runs.
// - A lookup never throws and reads only memory; the returned reference is valid until Dispose().
// - A missing text logs an error. It shows as its key in red in the editor and in debug builds, and is empty in a
//   release.
class Localization {
 public:
  // Loads the texts, once. Throws a JsonError when a file has a mistake: see LocalizationFiles.h.
  static void Init(std::string_view path = "Localization/General");
  static bool IsInit();
  static void Dispose();

  static const std::string& Get(std::string_view key);
  // The text with its placeholders {0}, {1} ... filled: see engine/data/Format.h.
  template <class... Values>
  static std::string GetAndFormat(std::string_view key, const Values&... values) {
    return Format(Get(key), values...);
  }
  static std::string GetAndFormat(std::string_view key, const std::vector<std::string>& values);
  // The text in any language; empty when it is missing there, which is not logged.
  static const std::string& GetIn(std::string_view language, std::string_view key);
  static bool Contains(std::string_view key);

  static const std::string& CurrentLanguage();
  // A language without texts is ignored.
  static void SetCurrentLanguage(std::string_view language);
  static std::vector<std::string> Languages();
  static std::vector<std::string> Keys();  // of the first language

  // Raised inside SetCurrentLanguage(), with the old and the new language; they may be the same.
  static Event<const std::string&, const std::string&>& OnLocalizationLanguageChange();

  // Adds texts. A key that already has a text keeps it.
  static void AddLocalizationStrings(LocalizationData texts);
  static void AddLocalizationStringsToCurrentLanguage(LocalizationTexts texts);
};

}  // namespace KvKit
