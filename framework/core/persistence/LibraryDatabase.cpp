#include "framework/core/persistence/LibraryDatabase.h"

#include <algorithm>

#include "engine/core/AppEvents.h"
#include "engine/core/Runtime.h"

namespace KvKit {

namespace {

struct OpenDatabase {
  static constexpr bool IsSystem = true;

  std::optional<LibraryDatabase> database;
};

}  // namespace

std::string KvUserPrefs::ToString() const {
  return Format("[KvUserPrefs] ({0}) {1}  = {2}", objectFullNameType, id, data);
}

LibraryDatabase::LibraryDatabase() : KvDatabase("KvDatabase") {
  const bool isNew = connection.Read<int>("select 1 from sqlite_master").empty();
  if (CreateTable<KvUserPrefs>() && CreateTable<KvObjectToDisk>() && isNew)
    KvDebug::Log("Created LibraryDatabase successfully!", "LibraryDatabase");
  pausing = System<AppEvents>().Paused.Listen([this] {
    WriteUnwritten();
    Checkpoint();
  });
}

LibraryDatabase& LibraryDatabase::Instance() {
  auto& database = System<OpenDatabase>().database;
  return database ? *database : database.emplace();
}

void LibraryDatabase::Close() { System<OpenDatabase>().database.reset(); }

void LibraryDatabase::SavePreference(KvUserPrefs preference) {
  std::erase_if(unwritten, [&](const KvUserPrefs& older) { return older.id == preference.id; });
  unwritten.push_back(std::move(preference));
  WriteUnwritten();
}

void LibraryDatabase::WriteUnwritten() {
  if (!unwritten.empty() && InsertData(unwritten)) unwritten.clear();
}

std::optional<KvUserPrefs> LibraryDatabase::LoadPreference(std::string_view id) {
  const auto waiting = std::ranges::find(unwritten, id, &KvUserPrefs::id);
  return waiting == unwritten.end() ? LoadById<KvUserPrefs>(id) : *waiting;
}

void LibraryDatabase::DeletePreference(std::string_view id) {
  std::erase_if(unwritten, [&](const KvUserPrefs& waiting) { return waiting.id == id; });
  DeleteValue<KvUserPrefs>(id);
}

}  // namespace KvKit
