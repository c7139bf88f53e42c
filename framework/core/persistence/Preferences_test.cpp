#include <gtest/gtest.h>

#include "engine/data/Files.h"
#include "framework/core/persistence/KvObjectSerializer.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "testing/FullDisk.h"
#include "testing/Stage.h"

namespace KvKit {

enum class Mood { Calm, Wild };
BOOST_DESCRIBE_ENUM(Mood, Calm, Wild)

struct Visit {
  std::string city = "Paris";
  DateTime when;
  std::optional<std::string> guide;
  bool operator==(const Visit&) const = default;
};
BOOST_DESCRIBE_STRUCT(Visit, (), (city, when, guide))

namespace {

const DateTime Noon = DateTime(2024, 5, 1, 12, 0, 0, DateTimeKind::Utc) + TimeSpan::FromTicks(2'500'001);

// Reads the database file directly.
std::string Stored(const Testing::Stage& stage, std::string_view key) {
  Sqlite file(stage.DataFolder() / "KvDatabase.db");
  const auto row =
      file.ReadFirst<KvUserPrefs>("select id, data, objectFullNameType from KvUserPrefs where id = ?", key);
  return row ? row->objectFullNameType + " " + row->data : "";
}

// The next start of the app finds the same file.
void Restart(Testing::Stage& stage) {
  LibraryDatabase::Close();
  LibraryDatabase::Instance();
}

TEST(Preferences, KeepTheirTypeAcrossStarts) {
  Testing::Stage stage;
  const auto keeps = [&](std::string_view key, const auto& value, std::string_view stored) {
    KvPlayerPrefs::Set(key, value);
    EXPECT_EQ(Stored(stage, key), stored);
    Restart(stage);
    std::remove_cvref_t<decltype(value)> read;
    EXPECT_TRUE(KvPlayerPrefs::TryGet(key, read));
    EXPECT_EQ(read, value) << stored;
  };
  keeps("flag", true, "bool true");
  keeps("count", 7, "int 7");
  keeps("count", 8, "int 8");
  keeps("share", 2.0f, "float 2.0");
  keeps("mood", Mood::Wild, "KvKit.Mood 1");
  keeps("name", std::string("O'Hara \"x\""), R"(string "O'Hara \"x\"")");
  keeps("date", Noon, R"(DateTime "2024-05-01T12:00:00.2500001Z")");
  keeps("nothing", std::optional<int>(), "optional<int> null");
  keeps("cities", std::vector<std::string>{"Rome"}, R"(vector<string> ["Rome"])");
  keeps("visit", Visit{"Oslo", Noon, {}},
        R"(KvKit.Visit {"city":"Oslo","when":"2024-05-01T12:00:00.2500001Z","guide":null})");
  KvPlayerPrefs::Set("literal", "text");
  EXPECT_EQ(Stored(stage, "literal"), R"(string "text")");

  ASSERT_EQ(KvPlayerPrefs::GetAllUserPrefs().size(), 10);
  EXPECT_EQ(KvPlayerPrefs::GetAllUserPrefs().front().ToString(), "[KvUserPrefs] (bool) flag  = true");
}

TEST(Preferences, ReadMissingKeysAsTheDefaultAndNullAsAValue) {
  Testing::Stage stage;
  DateTime date = Noon;
  EXPECT_EQ(KvPlayerPrefs::Get("key", 5), 5);
  EXPECT_FALSE(KvPlayerPrefs::TryGet("key", date));
  EXPECT_EQ(date, DateTime());

  KvPlayerPrefs::Set("key", std::optional<std::string>());
  EXPECT_TRUE(KvPlayerPrefs::HasKey("key"));
  EXPECT_FALSE(KvPlayerPrefs::HasKey("Key"));
  EXPECT_EQ(KvPlayerPrefs::Get("key", "default"), "");

  KvPlayerPrefs::DeleteValue("key");
  EXPECT_FALSE(KvPlayerPrefs::HasKey("key"));
  KvPlayerPrefs::DeleteValue("key");
  EXPECT_TRUE(KvDebug::GetLogHistory(1).at(0).contains("There is no such element in the table to be deleted"));
}

TEST(Preferences, AnUnreadableValueStopsNoStart) {
  Testing::Stage stage;
  KvPlayerPrefs::Set("version", "not a number");
  EXPECT_THROW(KvPlayerPrefs::Get("version", 3), JsonError);
  stage.ExpectLog("The preference version can't be read");
  EXPECT_EQ(KvPlayerPrefs::GetOrDefault("version", 3), 3);

  LibraryDatabase::Instance().InsertData(KvObjectToDisk{"visit", "{\"city\":"});
  EXPECT_THROW(KvObjectSerializer::LoadAndDeserialize<Visit>("visit"), JsonError);
  stage.ExpectLog("The stored object visit can't be read");
  EXPECT_EQ(KvObjectSerializer::LoadOrDefault<Visit>("visit"), Visit());
}

TEST(Preferences, OutlastAFullDiskInMemory) {
  Testing::Stage stage;
  KvPlayerPrefs::Set("step", 1);
  KvPlayerPrefs::Set("match", 1);
  {
    const Testing::FullDisk full;
    for (const int step : {2, 3}) {
      stage.ExpectLog("DB KvDatabase can't save");
      KvPlayerPrefs::Set("step", step);
      EXPECT_EQ(KvPlayerPrefs::Get("step", 0), step);
    }
    stage.ExpectLog("DB KvDatabase can't save");
    KvPlayerPrefs::Set("seen", true);
    stage.ExpectLog("DB KvDatabase can't save");
    KvPlayerPrefs::DeleteValue("match");
    EXPECT_FALSE(KvPlayerPrefs::HasKey("match"));
  }
  System<AppEvents>().Paused();
  stage.Kill();
  EXPECT_EQ(KvPlayerPrefs::Get("step", 0), 3);
  EXPECT_TRUE(KvPlayerPrefs::HasKey("seen"));
  EXPECT_FALSE(KvPlayerPrefs::HasKey("match"));
}

TEST(Preferences, ADamagedFileIsSetAsideAndStopsNoStart) {
  Testing::Stage stage;
  const auto file = stage.DataFolder() / "KvDatabase.db";
  ASSERT_TRUE(WriteFile(file, std::string(4096, '?')));
  stage.ExpectLog("DB KvDatabase was damaged, and keeps what can be read of it");
  EXPECT_EQ(KvPlayerPrefs::Get("count", 5), 5);
  KvPlayerPrefs::Set("count", 7);
  Restart(stage);
  EXPECT_EQ(KvPlayerPrefs::Get("count", 5), 7);
  EXPECT_EQ(file_size(std::filesystem::path(file.string() + ".damaged")), 4096);
}

TEST(Preferences, ADamagedTablePageIsSetAsideToo) {
  Testing::Stage stage;
  const auto file = stage.DataFolder() / "KvDatabase.db";
  KvPlayerPrefs::Set("count", 7);
  LibraryDatabase::Close();
  std::string bytes = ReadFile(file).value();
  std::fill(bytes.begin() + 4096, bytes.end(), '?');  // the first page holds the header and the schema
  ASSERT_TRUE(WriteFile(file, bytes));
  stage.ExpectLog("DB KvDatabase was damaged, and keeps what can be read of it");
  Restart(stage);
  EXPECT_EQ(KvPlayerPrefs::Get("count", 5), 5);
  EXPECT_TRUE(ReadFile(file.string() + ".damaged").value() == bytes);
}

TEST(StoredObjects, ComeBackToTheTick) {
  Testing::Stage stage;
  EXPECT_EQ(KvObjectSerializer::LoadAndDeserialize<Visit>("visit").city, "Paris");
  KvObjectSerializer::SerializeAndSave("visit", Visit());
  KvObjectSerializer::SerializeAndSave("visit", Visit{"Bonn", Noon, "Ada"});
  Restart(stage);
  const auto read = KvObjectSerializer::LoadAndDeserialize<Visit>("visit");
  EXPECT_EQ(read, (Visit{"Bonn", Noon, "Ada"}));
  EXPECT_EQ(read.when.Kind(), DateTimeKind::Utc);
  EXPECT_EQ(LibraryDatabase::Instance().GetTable<KvObjectToDisk>().size(), 1);

  LibraryDatabase::Instance().InsertData(KvObjectToDisk{"visit", "null"});
  EXPECT_EQ(KvObjectSerializer::LoadAndDeserialize<Visit>("visit").city, "Paris");
}

}  // namespace
}  // namespace KvKit
