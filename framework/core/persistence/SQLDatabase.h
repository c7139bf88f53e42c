#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Console.h"
#include "engine/core/Event.h"
#include "engine/data/Format.h"
#include "framework/core/persistence/Tables.h"

namespace KvKit {

// One SQLite file with a table for each row class of a list: the game's own local tables. Rows are described records;
// see Tables.h.
//
//   SQLDatabase database("ClientPersistence", TablesOf<TimerRow, OfferRow>());
//   if (auto timer = database.GetObjectOrDefault<TimerRow>("TimerId", id)) ...
//   database.InsertData(*timer);
//
// Opening creates the file and any missing tables and columns, and sets a damaged file aside (see Sqlite.h); a file
// that can't be opened throws SqliteError. Each write is one transaction. A write that fails changes nothing, logs an
// error on the engine's console and returns false. Nothing is cached: every read goes to the file. The log is moved
// into the file whenever the game pauses.
class SQLDatabase {
 public:
  SQLDatabase(std::string databaseName, TableTypes types);  // in the app's data folder
  SQLDatabase(std::string databaseName, std::filesystem::path file, TableTypes types);

  // Adds the row, or replaces the one with the same primary key.
  template <TableRow Row>
  bool InsertData(const Row& row) {
    return Report("Failed to save {0} in DB {1} with error {2}", row,
                  InTransaction(Connection(), [&] { InsertRow(Connection(), row); }, IsOwed<Row>));
  }

  // Deletes the row with this one's primary key, if there is one.
  template <TableRow Row>
  bool DeleteData(const Row& row) {
    return Report("Failed to delete {0} from DB {1} with error {2}", row,
                  InTransaction(Connection(), [&] { DeleteRow(Connection(), row); }));
  }

  template <TableRow Row>
  std::vector<Row> GetTable() {
    return Connection().Read<Row>(TableOf<Row>().SelectAll);
  }

  // The rows of a query with bound values. When it fails there are none, and the error text goes to the console with
  // SQLite's message in the place of its {0}.
  template <Record Row, class... Values>
  std::vector<Row> ReadQuery(std::string_view query, std::string_view error, const Values&... values) {
    try {
      return Connection().Read<Row>(query, values...);
    } catch (const SqliteError& failure) {
      LogError(Format(error, failure.what()));
      return {};
    }
  }

  // The first row whose column has the value.
  template <TableRow Row, class Value>
  std::optional<Row> GetObjectOrDefault(std::string_view column, const Value& value) {
    auto rows = ReadQuery<Row>(TableOf<Row>().SelectWhere(column), "{0}", value);
    if (rows.empty()) return std::nullopt;
    return std::move(rows.front());
  }

  void OpenConnection();
  void CloseConnection();
  void Checkpoint(int fromPages = 0) { Connection().Checkpoint(fromPages); }

  const std::filesystem::path& DBPath() const { return path; }
  const std::string& DatabaseName() const { return name; }

 private:
  Sqlite& Connection();

  template <TableRow Row>
  bool Report(std::string_view text, const Row& row, const std::expected<void, std::string>& outcome) const {
    if (!outcome) LogError(Format(text, LogText(row), name, outcome.error()));
    return outcome.has_value();
  }

  std::string name;
  std::filesystem::path path;
  std::optional<Sqlite> connection;
  Subscription pausing;
};

}  // namespace KvKit
