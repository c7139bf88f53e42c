#include "framework/core/persistence/LibraryDatabase.h"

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
}

LibraryDatabase& LibraryDatabase::Instance() {
  auto& database = System<OpenDatabase>().database;
  return database ? *database : database.emplace();
}

void LibraryDatabase::Close() { System<OpenDatabase>().database.reset(); }

}  // namespace KvKit
