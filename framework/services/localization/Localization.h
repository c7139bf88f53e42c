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
// Screens don't ask for texts: they give their labels a key, and the labels follow the language. See Localize.h.
//
// Rules:
// - Without a choice of the player it is the device's language, or else English. The choice is kept across runs.
// - A lookup never throws and reads only memory; its text stays where it is until Dispose().
// - A missing text is an error in the log. It shows as its key in red in the editor and in debug builds, as nothing in
//   a release.
class Localization {
 public:
  // Loads the texts, once. Throws a JsonError when they can't be read.
  static void Init(std::string_view path = "Localization/General");
  static bool IsInit();
  static void Dispose();

  static const std::string& Get(std::string_view key);
  // The text with its places {0}, {1} ... filled: see engine/data/Format.h.
  template <class... Values>
  static std::string GetAndFormat(std::string_view key, const Values&... values) {
    return Format(Get(key), values...);
  }
  static std::string GetAndFormat(std::string_view key, const std::vector<std::string>& values);
  // The text in any language; empty when it is missing there, which is not logged.
  static const std::string& GetIn(std::string_view language, std::string_view key);
  static bool Contains(std::string_view key);

  static const std::string& CurrentLanguage();
  // One that has no texts is ignored.
  static void SetCurrentLanguage(std::string_view language);
  static std::vector<std::string> Languages();
  static std::vector<std::string> Keys();  // of the first language

  // Told inside SetCurrentLanguage(), with the old and the new language; they may be the same.
  static Event<const std::string&, const std::string&>& OnLocalizationLanguageChange();

  // More texts: the first one of a key stays.
  static void AddLocalizationStrings(LocalizationData texts);
  static void AddLocalizationStringsToCurrentLanguage(LocalizationTexts texts);
};

}  // namespace KvKit
