#pragma once

#include <concepts>
#include <expected>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Sqlite.h"
#include "framework/KvKit.h"

// Maps records to tables: a record is stored in the table of its name, with a column for each member and one primary
// key.
//
//   struct TimerRow {
//     std::string TimerId;
//     int SlotIndex = 0;
//     static constexpr std::string_view PrimaryKey = "TimerId";
//   };
//   BOOST_DESCRIBE_STRUCT(TimerRow, (), (TimerId, SlotIndex))
//
// A row that says what the player has paid for or earned, and hasn't received yet, must outlast even a power cut.
// Writing it waits for the disk, if its class says so:
//
//   static constexpr bool IsOwed = true;
//
// Deleting it doesn't: what the server has granted may be asked for again. KvPlayerPrefs::Flush() does the same for a
// preference.
//
// Everything here throws SqliteError. Use SQLDatabase or KvDatabase, which are built on this and log failures.

namespace KvKit {

template <class Row>
concept TableRow = Record<Row> && std::convertible_to<decltype(Row::PrimaryKey), std::string_view>;

// A table as its row class describes it, with its statements.
class Table {
 public:
  Table(std::string_view name, std::string_view typeName, std::vector<SqliteColumn> columns,
        std::string_view primaryKey);

  // Creates the table, or adds the columns that an existing one lacks.
  void CreateIn(Sqlite& file) const;
  bool ExistsIn(Sqlite& file) const { return !StoredColumns(file).empty(); }

  std::string TypeName;
  std::string Create;  // harmless when the table exists
  std::string Insert;  // or replace the row with the same primary key
  std::string Delete;  // by primary key
  std::string SelectAll;
  std::string SelectByKey;
  std::string Clear;

  std::string SelectWhere(std::string_view column) const;  // rows whose column has the bound value

 private:
  std::vector<std::string> StoredColumns(Sqlite& file) const;

  std::string name;
  std::vector<SqliteColumn> columns;
};

template <TableRow Row>
const Table& TableOf() {
  static const Table table(ShortTypeName<Row>(), TypeName<Row>(), ColumnsOf<Row>(), Row::PrimaryKey);
  return table;
}

using TableTypes = std::vector<const Table*>;

// The tables of a list of row classes, in its order.
template <TableRow... Rows>
TableTypes TablesOf() {
  return {&TableOf<Rows>()...};
}

// Creates the table if it is missing: the disk may have been full when the file was opened.
template <TableRow Row>
void InsertRow(Sqlite& file, const Row& row) {
  file.Run(TableOf<Row>().Create);
  file.Run(TableOf<Row>().Insert, row);
}

template <TableRow Row>
void DeleteRow(Sqlite& file, const Row& row) {
  ForEachMember(row, [&](std::string_view name, const auto& member) {
    if (name == Row::PrimaryKey) file.Run(TableOf<Row>().Delete, member);
  });
}

template <TableRow Row>
constexpr bool IsOwed = requires { requires Row::IsOwed; };

// Runs the writes in one transaction: all or none. Returns the error's text on failure.
template <std::invocable Writes>
std::expected<void, std::string> InTransaction(Sqlite& file, Writes&& writes, bool areOwed = false) {
  try {
    Sqlite::Transaction transaction(file);
    writes();
    transaction.Commit();
    if (areOwed) file.Flush();
    return {};
  } catch (const SqliteError& error) {
    return std::unexpected(error.what());
  }
}

}  // namespace KvKit
