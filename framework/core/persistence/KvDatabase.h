#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Format.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/persistence/Tables.h"

namespace KvKit {

// A SQLite file of described rows (see Tables.h) that reports its failures to the app's log. Each write is one
// transaction, creates its table if that is missing, and returns whether it succeeded. LibraryDatabase and the game's
// migrations use this class.
class KvDatabase {
 public:
  explicit KvDatabase(std::string databaseName);  // in the app's data folder
  KvDatabase(std::string databaseName, const std::filesystem::path& file);

  const std::string& DatabaseName() const { return name; }
  const std::filesystem::path& DBPath() const { return connection.File(); }
  void Checkpoint(int fromPages = 0) { connection.Checkpoint(fromPages); }
  void Flush();  // waits until the disk has everything that was written

  // Creates the table, or adds the columns that an existing one lacks.
  template <TableRow Row>
  bool CreateTable() {
    return Write([&] { TableOf<Row>().CreateIn(connection); }, "DB {0} can't create: {1} with error: {2}",
                 [] { return TableOf<Row>().TypeName; });
  }

  template <TableRow Row>
  bool HasTable() {
    return TableOf<Row>().ExistsIn(connection);
  }

  template <TableRow Row>
  std::vector<Row> GetTable() {
    return connection.Read<Row>(TableOf<Row>().SelectAll);
  }

  // Adds the row, or replaces the one with the same primary key.
  template <TableRow Row>
  bool InsertData(const Row& row) {
    return Write([&] { InsertRow(connection, row); }, SaveFailed, [&] { return LogText(row); });
  }

  // All rows or none.
  template <TableRow Row>
  bool InsertData(const std::vector<Row>& rows) {
    return Write(
        [&] {
          for (const Row& row : rows) InsertRow(connection, row);
        },
        SaveFailed,
        [&] {
          return rows.size() == 1 ? LogText(rows[0]) : Format("{0} rows of {1}", rows.size(), TableOf<Row>().TypeName);
        });
  }

  template <TableRow Row>
  bool ClearTable() {
    return Write(
        [&] {
          connection.Run(TableOf<Row>().Create);
          connection.Run(TableOf<Row>().Clear);
        },
        "can't clear DB {0}, with error: {2}", [] { return ""; });
  }

 protected:
  static constexpr std::string_view SaveFailed = "DB {0} can't save: {1} with error: {2}";

  template <class Writes, class What>
  bool Write(Writes writes, std::string_view failure, What what) {
    const auto outcome = InTransaction(connection, writes);
    if (!outcome) KvDebug::LogError(Format(failure, name, what(), outcome.error()), "KvDatabase");
    return outcome.has_value();
  }

  Sqlite connection;

 private:
  std::string name;
};

}  // namespace KvKit
