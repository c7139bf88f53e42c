#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "engine/core/Event.h"
#include "framework/core/persistence/KvDatabase.h"

namespace KvKit {

// A stored object: its key and its JSON text.
struct KvObjectToDisk {
  std::string id;
  std::string data;

  static constexpr std::string_view PrimaryKey = "id";
  static constexpr std::string_view Secrets[] = {"data"};
};
BOOST_DESCRIBE_STRUCT(KvObjectToDisk, (), (id, data))

// A preference: the same, with the name of the type that it was stored as, for display.
struct KvUserPrefs : KvObjectToDisk {
  std::string objectFullNameType;

  std::string ToString() const;
};
BOOST_DESCRIBE_STRUCT(KvUserPrefs, (KvObjectToDisk), (objectFullNameType))

// The app's own database, "KvDatabase.db" in its data folder: preferences and stored objects, by key. Callers use
// KvPlayerPrefs and KvObjectSerializer. Its log is moved into the file whenever the game pauses.
class LibraryDatabase : public KvDatabase {
 public:
  LibraryDatabase();
  ~LibraryDatabase() { WriteUnwritten(); }

  // Opens the file if it is closed. Don't keep the reference: Close() ends it.
  static LibraryDatabase& Instance();
  // An open database can't be written to after its file has been replaced.
  static void Close();

  template <TableRow Row>
  bool HasKey(std::string_view id) {
    return LoadById<Row>(id).has_value();
  }

  // A missing table has no rows. It is looked for only after a failure, which keeps a read at one query.
  template <TableRow Row>
  std::optional<Row> LoadById(std::string_view id) {
    try {
      return connection.ReadFirst<Row>(TableOf<Row>().SelectByKey, id);
    } catch (const SqliteError&) {
      if (HasTable<Row>()) throw;
      return std::nullopt;
    }
  }

  // A missing key or table only logs a warning.
  template <TableRow Row>
  void DeleteValue(std::string_view id) {
    if (!HasTable<Row>())
      KvDebug::LogWarning(Format("There is no such table to delete the element id: {0}", id), "LibraryDatabase");
    else if (connection.Run(TableOf<Row>().Delete, id) == 0)
      KvDebug::LogWarning("There is no such element in the table to be deleted", "LibraryDatabase");
  }

  // Without room on the disk, the change waits in memory. It is written with the next one, or when the game pauses.
  void SavePreference(KvUserPrefs preference);
  std::optional<KvUserPrefs> LoadPreference(std::string_view id);
  void DeletePreference(std::string_view id);

 private:
  void Change(std::string_view id, std::optional<KvUserPrefs> preference);
  void WriteUnwritten();

  std::map<std::string, std::optional<KvUserPrefs>, std::less<>> unwritten;  // by id; null deletes the preference
  Subscription pausing;
};

}  // namespace KvKit
