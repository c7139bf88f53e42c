/*
 * Looks up texts in memory and keeps track of the language they are shown in. The static functions
 * of Localization forward to one Tables system, which Init fills from the files before it opens
 * the database. The language is chosen at its first use: the stored one if it has texts, else the
 * device's, else English. The current table is cached as a pointer into the list of languages, so
 * whatever changes that list must renew or clear the pointer.
 */
#include "framework/services/localization/Localization.h"

#include <algorithm>
#include <optional>

#include "engine/assets/Assets.h"
#include "engine/core/Console.h"
#include "engine/core/PlatformInfo.h"
#include "engine/core/Runtime.h"
#include "framework/core/persistence/SQLDatabase.h"
#include "framework/services/localization/LocalizationCultureInfo.h"
#include "framework/services/localization/LocalizationDao.h"
#include "framework/services/localization/LocalizationFiles.h"

namespace KvKit {

namespace {

// Lookups return references, so an empty result needs a string that outlives the call.
const std::string Nothing;

class Tables {
 public:
  static constexpr bool IsSystem = true;

  void Init(std::string_view path);
  // The cached pointer has to go together with the data it points into. Clearing it also makes the
  // next use choose the language again.
  void Dispose() {
    isInit = false;
    database.reset();
    data.clear();
    texts = nullptr;
  }
  void Add(LocalizationData added);
  const std::string& Get(std::string_view key);
  LocalizationTexts* TextsOf(std::string_view name);
  // Null when not even the fallback language has texts. The choice is then tried again at the next
  // call, so texts added later are found.
  LocalizationTexts* CurrentTexts() {
    if (!texts) Choose();
    return texts;
  }
  // The language has no value until one was chosen, hence the call first.
  const std::string& CurrentLanguage() {
    CurrentTexts();
    return language;
  }
  void SetCurrentLanguage(std::string_view name);
  bool CheckInit() const {
    if (!isInit) LogError("Localization has not been initialized");
    return isInit;
  }

  LocalizationData data;
  Event<const std::string&, const std::string&> changed;
  bool isInit = false;

 private:
  // Sets the name and its table together; changing one alone would show texts of another language.
  void Use(std::string_view name) {
    language = name;
    texts = TextsOf(name);
  }
  void Choose();
  std::string_view DefaultLanguage();
  void OpenDatabase();
  std::optional<std::string> StoredLanguage();
  void Store();
  const std::string& Missing(std::string_view key);

  std::optional<SQLDatabase> database;
  std::string language;
  LocalizationTexts* texts = nullptr;  // of that language
  // Entries of an unordered_map stay in place when it grows, so references handed out earlier
  // remain valid.
  LocalizationTexts missing;           // what is shown for keys without a text
};

void Tables::Init(std::string_view path) {
  if (isInit) return;
  LocalizationData loaded = ReadLocalizationFiles(System<Assets>(), path);
  // Leaves isInit false, so a later Init can try again.
  if (loaded.empty()) return LogError(Format("Couldn't find default localization file at path: {0}", path));
  Add(std::move(loaded));
  OpenDatabase();
  isInit = true;
}

void Tables::Add(LocalizationData added) {
  for (auto& [name, more] : added) {
    if (LocalizationTexts* known = TextsOf(name))
      known->merge(more);
    else
      data.emplace_back(name, std::move(more));
  }
  if (texts) texts = TextsOf(language);  // the tables have moved
}

LocalizationTexts* Tables::TextsOf(std::string_view name) {
  const auto found = std::ranges::find(data, name, &LocalizationData::value_type::first);
  return found == data.end() ? nullptr : &found->second;
}

const std::string& Tables::Get(std::string_view key) {
  // An empty key is a quiet miss: it gives an empty text without an error about the key.
  if (!CheckInit() || key.empty()) return Nothing;
  if (LocalizationTexts* current = CurrentTexts()) {
    if (const auto found = current->find(key); found != current->end()) return found->second;
    LogError(Format("Key {0} was not found in language {1}", key, language));
  } else {
    LogError(Format("Language {0} was not found in localization data.", language));
  }
  return Missing(key);
}

const std::string& Tables::Missing(std::string_view key) {
  const auto& platform = System<PlatformInfo>();
  if (!platform.IsEditor && !platform.IsDebugBuild) return Nothing;
  // For the key ButtonOk this is <color=#FF0000FF>ButtonOk</color>, made once per key and kept for
  // the next lookup.
  return missing.try_emplace(std::string(key), Format("<color=#FF0000FF>{0}</color>", key)).first->second;
}

void Tables::SetCurrentLanguage(std::string_view name) {
  if (!isInit || !TextsOf(name)) return;
  // A copy, because Use overwrites the string that CurrentLanguage refers to. The event comes
  // last, so listeners that fetch texts already get the new language.
  const std::string before = CurrentLanguage();
  Use(name);
  Store();
  changed(before, std::string(name));
}

void Tables::Choose() {
  const std::optional<std::string> stored = StoredLanguage();
  // On a first run the stored value is empty and no table matches, so the default is used and,
  // being different, written. A stored language whose texts are gone is replaced the same way.
  if (stored && TextsOf(*stored)) return Use(*stored);
  Use(DefaultLanguage());
  // A read error may be temporary, so it doesn't overwrite the stored choice.
  if (stored && *stored != language) Store();
}

std::string_view Tables::DefaultLanguage() {
  const auto& english = LocalizationCultureInfo::English();
  const auto* device = LocalizationCultureInfo::Current();
  if (!device) device = &english;
  // Languages may be filed under code or English name, so a German device tries "de" and then
  // "German". The returned view stays valid because the culture table is static.
  for (std::string_view name : {device->Name, device->FullName})
    if (TextsOf(name)) return name;

  LogInfo(Format("The system language was recognized as {0} but there is no localization for the language configured.",
                 device->FullName));
  if (TextsOf(english.FullName)) return english.FullName;
  if (!TextsOf(english.Name)) LogError(Format("There is no Localization for fallback language: {0}", english.Name));
  // Returned even when it has no texts; the current table is then null and lookups report the
  // missing language.
  return english.Name;
}

// Without the database all languages still work, but the choice isn't stored.
void Tables::OpenDatabase() {
  if (database) return;
  try {
    // If the constructor throws, the optional stays empty, which the reads and writes below check
    // for.
    database.emplace("LocalizationDB", TablesOf<LocalizationDao>());
  } catch (const SqliteError& error) {
    LogError(
        Format("Could not create or load database. Check file access permissions for your Engine Persistence "
               "Datapath: {0}",
               error.what()));
  }
}

// Empty when the player has chosen no language; nullopt when the database can't be read.
std::optional<std::string> Tables::StoredLanguage() {
  if (!database) return std::nullopt;
  try {
    // Only the row for the main instance counts, the same one that Store writes.
    for (auto& row : database->GetTable<LocalizationDao>())
      if (row.DatabaseInstance == DatabaseInstance::Main) return std::move(row.CurrentLanguage);
    return "";
  } catch (const SqliteError& error) {
    LogError(Format("The chosen language can't be read: {0}", error.what()));
    return std::nullopt;
  }
}

void Tables::Store() {
  if (database) database->InsertData(LocalizationDao{DatabaseInstance::Main, language});
}

}  // namespace

void Localization::Init(std::string_view path) { System<Tables>().Init(path); }

bool Localization::IsInit() { return System<Tables>().isInit; }

void Localization::Dispose() { System<Tables>().Dispose(); }

const std::string& Localization::Get(std::string_view key) { return System<Tables>().Get(key); }

std::string Localization::GetAndFormat(std::string_view key, const std::vector<std::string>& values) {
  return FormatAll(Get(key), std::vector<FormatValue>(values.begin(), values.end()));
}

const std::string& Localization::GetIn(std::string_view language, std::string_view key) {
  const LocalizationTexts* texts = System<Tables>().TextsOf(language);
  // Needs neither Init nor a chosen language, and never affects the current one.
  return texts && texts->contains(key) ? texts->find(key)->second : Nothing;
}

bool Localization::Contains(std::string_view key) {
  // Unlike Get, this logs nothing about a missing key; only a missing Init is reported.
  auto& tables = System<Tables>();
  if (!tables.CheckInit()) return false;
  const LocalizationTexts* texts = tables.CurrentTexts();
  return texts && texts->contains(key);
}

const std::string& Localization::CurrentLanguage() { return System<Tables>().CurrentLanguage(); }

void Localization::SetCurrentLanguage(std::string_view language) { System<Tables>().SetCurrentLanguage(language); }

std::vector<std::string> Localization::Languages() {
  std::vector<std::string> names;
  for (const auto& [name, texts] : System<Tables>().data) names.push_back(name);
  return names;
}

std::vector<std::string> Localization::Keys() {
  std::vector<std::string> keys;
  const auto& data = System<Tables>().data;
  if (!data.empty())
    for (const auto& [key, text] : data.front().second) keys.push_back(key);
  // The order is that of an unordered_map, so callers can't rely on it.
  return keys;
}

Event<const std::string&, const std::string&>& Localization::OnLocalizationLanguageChange() {
  return System<Tables>().changed;
}

void Localization::AddLocalizationStrings(LocalizationData texts) { System<Tables>().Add(std::move(texts)); }

void Localization::AddLocalizationStringsToCurrentLanguage(LocalizationTexts texts) {
  // Asking for the current language may be what chooses it. While no language has texts, that
  // gives "en", and the texts are added there.
  AddLocalizationStrings({{CurrentLanguage(), std::move(texts)}});
}

}  // namespace KvKit
