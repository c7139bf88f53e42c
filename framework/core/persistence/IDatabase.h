#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Console.h"
#include "engine/data/Format.h"
#include "framework/core/persistence/Tables.h"

namespace KvKit {

// The game's own local tables, as its data-access objects see them. Rows are described records; see Tables.h.
//
//   if (auto timer = database.GetObjectOrDefault<TimerRow>("TimerId", id)) ...
//   database.InsertData(*timer);
//
// Each write is a transaction of its own. One that fails changes nothing, says so on the engine's console and returns
// false. Nothing is cached: every read goes to the file.
class IDatabase {
 public:
  virtual ~IDatabase() = default;

  // Adds the row, or replaces the one with the same primary key.
  template <TableRow Row>
  bool InsertData(const Row& row) {
    return Report("Failed to save {0} in DB {1} with error {2}", row,
                  InTransaction(Connection(), [&] { InsertRow(Connection(), row); }));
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

  // Closes the file.
  virtual void Dispose() = 0;

 protected:
  virtual Sqlite& Connection() = 0;
  virtual const std::string& DatabaseName() const = 0;

 private:
  template <TableRow Row>
  bool Report(std::string_view text, const Row& row, const std::expected<void, std::string>& outcome) const {
    if (!outcome) LogError(Format(text, LogText(row), DatabaseName(), outcome.error()));
    return outcome.has_value();
  }
};

}  // namespace KvKit
