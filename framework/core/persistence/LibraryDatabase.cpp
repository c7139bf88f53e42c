#include "framework/core/persistence/LibraryDatabase.h"

#include "engine/core/Runtime.h"

namespace KvKit {

std::string KvUserPrefs::ToString() const {
  return Format("[KvUserPrefs] ({0}) {1}  = {2}", objectFullNameType, id, data);
}

LibraryDatabase::LibraryDatabase() : KvDatabase("KvDatabase") {
  const bool isNew = connection.Read<int>("select 1 from sqlite_master").empty();
  if (CreateTable<KvUserPrefs>() && CreateTable<KvObjectToDisk>() && isNew)
    KvDebug::Log("Created LibraryDatabase successfully!", "LibraryDatabase");
}

LibraryDatabase& LibraryDatabase::Instance() { return System<LibraryDatabase>(); }

}  // namespace KvKit
