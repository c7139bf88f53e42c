#include "framework/services/localization/Localization.h"

#include <gtest/gtest.h>
#include <regex>
#include <set>

#include "engine/assets/Assets.h"
#include "engine/core/PlatformInfo.h"
#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "engine/data/Sqlite.h"
#include "framework/services/localization/CSVFileReader.h"
#include "framework/services/localization/LocalizationFiles.h"
#include "testing/Stage.h"

namespace KvKit {
namespace {

// A device that is set to a language, with the test's own texts.
struct Device : Testing::Stage {
  Device(std::string language, std::string_view texts) {
    System<PlatformInfo>().Language = std::move(language);
    Start(texts);
  }
  void Start(std::string_view texts) {
    WriteFile(DataFolder() / "assets/Texts.json", texts);
    Runtime().Provide<Assets>(DataFolder() / "assets");
    Localization::Init("Texts");
  }
};

TEST(Localization, UsesTheLanguageOfTheDeviceOrElseEnglish) {
  const struct {
    const char *device, *texts, *chosen;
  } cases[] = {
      {"ja", R"({"en": {}, "ja": {}})", "ja"},
      {"pt", R"({"en": {}, "Portuguese": {}, "pt": {}})", "pt"},
      {"zh-Hant", R"({"en": {}, "ChineseTraditional": {}})", "ChineseTraditional"},
      {"fr", R"({"pt": {}, "en": {}})", "en"},
      {"fr", R"({"en": {}, "English": {}})", "English"},
      {"eo", R"({"pt": {}, "English": {}, "en": {}})", "en"},
  };
  for (const auto& [language, texts, chosen] : cases) {
    Device device(language, texts);
    EXPECT_EQ(Localization::CurrentLanguage(), chosen) << language << " " << texts;
  }
}

// "{0}", "{VALUE}": what the game fills in, wherever a language puts it.
std::multiset<std::string> PlaceholdersOf(const std::string& text) {
  static const std::regex place("\\{[^}]*\\}");
  return {std::sregex_token_iterator(text.begin(), text.end(), place), std::sregex_token_iterator()};
}

TEST(Localization, TheShippedTextsSayTheSameInAllLanguages) {
  Testing::Stage stage;
  const auto data = ReadLocalizationFiles(System<Assets>(), "Localization/General");
  ASSERT_EQ(data.size(), 3u);
  const auto& english = data.front().second;
  for (const auto& [language, texts] : data) {
    for (const auto& [key, text] : texts) EXPECT_TRUE(english.contains(key)) << key << " is only in " << language;
    for (const auto& [key, text] : english) {
      const auto translated = texts.find(key);
      ASSERT_NE(translated, texts.end()) << key << " in " << language;
      EXPECT_EQ(PlaceholdersOf(translated->second), PlaceholdersOf(text)) << key << " in " << language;
    }
  }
}

TEST(Localization, ReadsAllFilesOfAFolderAndReportsAMistakeWithItsFileAndLine) {
  const struct {
    const char *text, *result;
  } cases[] = {
      {"{\"ru\": {\"No\": \"Нет\"},\n \"en\": {\"N\\u006f\": \"a\\nb\"}}\n\n", "Yes a\nb"},
      {"{\"en\": {\n\"No\": \"\",\n\"Yes\": \"\"}}",
       R"(assets/Texts/shop/b.json:3: the key "Yes" of "en" is already defined at assets/Texts/a.json:2)"},
      {"{\"ru\": {\"No\": \"\",\n\"No\": \"\"}}",
       R"(assets/Texts/shop/b.json:2: the key "No" of "ru" is already defined at assets/Texts/shop/b.json:1)"},
      {"{\"en\": {\n\"No\": \"\"\n\"Ok\": \"\"}}", "assets/Texts/shop/b.json:3: syntax error"},
      {"{\"en\": {\n\"No\": \"\"}\n", "assets/Texts/shop/b.json:2: incomplete JSON"},
      {"", "assets/Texts/shop/b.json:1: incomplete JSON"},
      {"{}\n\n{}", "assets/Texts/shop/b.json:3: more text follows"},
      {"{\n\"No\": \"\"}", "assets/Texts/shop/b.json:2: expected an object of languages"},
      {"{\"en\": {\n\"No\": 5}}", "assets/Texts/shop/b.json:2: expected an object of languages"},
      {"{\"en\": {\n\"No\": {}}}", "assets/Texts/shop/b.json:2: expected an object of languages"},
  };
  Testing::Stage stage;
  stage.Runtime().Provide<Assets>(stage.DataFolder());
  WriteFile(stage.DataFolder() / "Texts/a.json", "{\"en\": {\n\"Yes\": \"Yes\"}}");
  for (const auto& [text, expected] : cases) {
    WriteFile(stage.DataFolder() / "Texts/shop/b.json", text);
    Localization::Dispose();
    try {
      Localization::Init("Texts");
      EXPECT_EQ(Localization::Get("Yes") + " " + Localization::Get("No"), expected);
    } catch (const JsonError& error) {
      EXPECT_TRUE(std::string_view(error.what()).starts_with(expected)) << error.what() << "\nnot " << expected;
      EXPECT_TRUE(Localization::Languages().empty());
    }
  }
}

TEST(Localization, RemembersTheChoiceOfThePlayer) {
  constexpr auto texts = R"({"en": {"Yes": "Yes"}, "ja": {"Yes": "はい"}, "ru": {"Yes": "Да"}})";
  Device device("ja", texts);
  EXPECT_EQ(Localization::Get("Yes"), "はい");

  std::string changes;
  const auto subscription = Localization::OnLocalizationLanguageChange().Listen(
      [&](const std::string& before, const std::string& now) { changes += before + ">" + now + " "; });
  Localization::SetCurrentLanguage("ru");
  Localization::SetCurrentLanguage("ru");
  Localization::SetCurrentLanguage("tlh");
  EXPECT_EQ(changes, "ja>ru ru>ru ");

  device.Restart();
  device.Start(texts);
  EXPECT_EQ(Localization::Get("Yes"), "Да");

  device.Restart();
  device.Start(R"({"en": {"Yes": "Yes"}, "ja": {"Yes": "はい"}})");
  EXPECT_EQ(Localization::Get("Yes"), "はい") << "Russian is gone";
  device.Restart();
  device.Start(texts);
  EXPECT_EQ(Localization::CurrentLanguage(), "ja");
}

TEST(Localization, LosesOnlyTheMemoryOfTheChoiceWithItsDatabase) {
  constexpr auto texts = R"({"en": {"Yes": "Yes"}, "ru": {"Yes": "Да"}})";
  Device device("en", texts);
  Localization::SetCurrentLanguage("ru");

  // A failed read overwrites nothing: a write would fail too, and log an error.
  device.Restart();
  device.Start(texts);
  Sqlite file(device.DataFolder() / "LocalizationDB.db");
  file.Run("alter table LocalizationDao rename to Away");
  device.ExpectLog("The chosen language can't be read");
  EXPECT_EQ(Localization::Get("Yes"), "Yes");
  EXPECT_EQ(Localization::Get("Yes"), "Yes");
  file.Run("alter table Away rename to LocalizationDao");
  device.Restart();
  device.Start(texts);
  EXPECT_EQ(Localization::Get("Yes"), "Да");

  // One that can't be opened at all.
  device.Restart();
  std::filesystem::remove(device.DataFolder() / "LocalizationDB.db");
  std::filesystem::create_directory(device.DataFolder() / "LocalizationDB.db");
  device.ExpectLog("Could not create or load database");
  device.Start(texts);
  EXPECT_EQ(Localization::Get("Yes"), "Yes");
  Localization::SetCurrentLanguage("ru");
  EXPECT_EQ(Localization::Get("Yes"), "Да");
}

TEST(Localization, FillsPlaceholdersAndMarksMissingTexts) {
  Device device("en", R"({"en": {"Score": "{0} of {1}, {{0}}", "Open": "{0} {7} {"}})");
  EXPECT_EQ(Localization::GetAndFormat("Score", 3, "5"), "3 of 5, {0}");
  EXPECT_EQ(Localization::GetAndFormat("Score", std::vector<std::string>{"3", "5"}), "3 of 5, {0}");
  EXPECT_EQ(Localization::GetAndFormat("Open", "x"), "x {7} {");
  EXPECT_EQ(Localization::Get(""), "");

  device.ExpectLog("Key Gone was not found in language en");
  EXPECT_EQ(Localization::Get("Gone"), "");
  System<PlatformInfo>().IsDebugBuild = true;
  device.ExpectLog("Key Gone was not found in language en");
  EXPECT_EQ(Localization::GetAndFormat("Gone", 1), "<color=#FF0000FF>Gone</color>");

  Localization::Dispose();
  device.ExpectLog("Localization has not been initialized");
  EXPECT_EQ(Localization::Get("Score"), "");
  device.ExpectLog("Couldn't find default localization file at path: Nowhere");
  Localization::Init("Nowhere");
  EXPECT_FALSE(Localization::IsInit());
}

TEST(Localization, TakesMoreTextsFromSheetsAndKeepsTheFirstOfAKey) {
  Device device("en", R"({"en": {"k1": "one"}})");
  EXPECT_EQ(Localization::Get("k1"), "one");
  Localization::AddLocalizationStrings(CSVFileReader("key,en,pt\r\n"
                                                     "k1,uno,um\r\n"
                                                     "\r\n"
                                                     "k2,\"two, \"\"2\"\"\",dois\n"
                                                     "alone\n"
                                                     "k3,\"three\nlines\\nlong\",\"\",more\n"
                                                     "k4,\"never closed\n")
                                           .ReadAllCSV());
  EXPECT_EQ(Localization::Languages(), (std::vector<std::string>{"en", "pt"}));
  EXPECT_EQ(Localization::Get("k1"), "one");
  EXPECT_EQ(Localization::Get("k2"), "two, \"2\"");
  EXPECT_EQ(Localization::Get("k3"), "three\nlines\nlong");
  EXPECT_FALSE(Localization::Contains("alone"));
  EXPECT_FALSE(Localization::Contains("k4"));
  Localization::SetCurrentLanguage("pt");
  EXPECT_EQ(Localization::Get("k1"), "um");
  EXPECT_EQ(Localization::Get("k3"), "");
}

}  // namespace
}  // namespace KvKit
