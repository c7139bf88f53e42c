/*
 * Maps language codes to English names, so that texts can be found under either. All lookups
 * search one constant table, and the pointers and references they return stay valid for the whole
 * run.
 */
#include "framework/services/localization/LocalizationCultureInfo.h"

#include <algorithm>

#include "engine/core/PlatformInfo.h"
#include "engine/core/Runtime.h"

namespace KvKit {

namespace {

// Each row has the English name first and then the code, which is what Find compares.
constexpr LocalizationCultureInfo Cultures[] = {
    {"Afrikaans", "af"},
    {"Arabic", "ar"},
    {"Basque", "eu"},
    {"Belarusian", "be"},
    {"Bulgarian", "bg"},
    {"Catalan", "ca"},
    {"Chinese", "zh"},
    {"ChineseSimplified", "zh-Hans"},
    {"ChineseTraditional", "zh-Hant"},
    {"Czech", "cs"},
    {"Danish", "da"},
    {"Dutch", "nl"},
    {"English", "en"},
    {"Estonian", "et"},
    {"Faroese", "fo"},
    {"Finnish", "fi"},
    {"French", "fr"},
    {"German", "de"},
    {"Greek", "el"},
    {"Hebrew", "he"},
    {"Hungarian", "hu"},
    {"Icelandic", "is"},
    {"Indonesian", "id"},
    {"Italian", "it"},
    {"Japanese", "ja"},
    {"Korean", "ko"},
    {"Latvian", "lv"},
    {"Lithuanian", "lt"},
    {"Norwegian", "no"},
    {"Polish", "pl"},
    {"Portuguese", "pt"},
    {"Romanian", "ro"},
    {"Russian", "ru"},
    {"SerboCroatian", "sr"},
    {"Slovak", "sk"},
    {"Slovenian", "sl"},
    {"Spanish", "es"},
    {"Swedish", "sv"},
    {"Thai", "th"},
    {"Turkish", "tr"},
    {"Ukrainian", "uk"},
    {"Vietnamese", "vi"},
};

// Matches the whole code, including case: "zh-Hant" has its own row, but "en-US" finds nothing and
// gives null.
const LocalizationCultureInfo* Find(std::string_view code) {
  const auto* found = std::ranges::find(Cultures, code, &LocalizationCultureInfo::Name);
  return found == std::end(Cultures) ? nullptr : found;
}

}  // namespace

std::span<const LocalizationCultureInfo> LocalizationCultureInfo::AllCultureInfos() { return Cultures; }

// Null for a language outside the table; callers must bring their own fallback.
const LocalizationCultureInfo* LocalizationCultureInfo::Current() { return Find(System<PlatformInfo>().Language); }

// Dereferences without a check, so the row for "en" must stay in the table.
const LocalizationCultureInfo& LocalizationCultureInfo::English() { return *Find("en"); }

}  // namespace KvKit
