#include "framework/core/persistence/LibraryDatabase.h"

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

std::optional<KvUserPrefs> LibraryDatabase::LoadPreference(std::string_view id) {
  const auto waiting = unwritten.find(id);
  return waiting == unwritten.end() ? LoadById<KvUserPrefs>(id) : waiting->second;
}

void LibraryDatabase::SavePreference(KvUserPrefs preference) {
  const std::string id = preference.id;
  Change(id, std::move(preference));
}

void LibraryDatabase::DeletePreference(std::string_view id) {
  if (LoadPreference(id))
    Change(id, std::nullopt);
  else
    KvDebug::LogWarning("There is no such element in the table to be deleted", "LibraryDatabase");
}

void LibraryDatabase::Change(std::string_view id, std::optional<KvUserPrefs> preference) {
  unwritten.insert_or_assign(std::string(id), std::move(preference));
  WriteUnwritten();
}

void LibraryDatabase::WriteUnwritten() {
  if (unwritten.empty()) return;
  const bool isWritten = Write(
      [this] {
        connection.Run(TableOf<KvUserPrefs>().Create);
        for (const auto& [id, preference] : unwritten)
          if (preference)
            InsertRow(connection, *preference);
          else
            connection.Run(TableOf<KvUserPrefs>().Delete, id);
      },
      SaveFailed,
      [this] {
        const auto& first = unwritten.begin()->second;
        return first && unwritten.size() == 1 ? LogText(*first) : Format("{0} preferences", unwritten.size());
      });
  if (isWritten) unwritten.clear();
}

}  // namespace KvKit
