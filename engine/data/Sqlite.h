#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Record.h"

struct sqlite3;
struct sqlite3_stmt;

// One SQLite file, and statements on it.
//
//   Sqlite database(folder / "Game.db");                              // created if missing; its folder must exist
//   database.Run("insert or replace into Timer values (?, ?)", row);  // a record binds all its members, in order
//   auto timer = database.ReadFirst<Timer>("select * from Timer where id = ?", id);
//   for (int count : database.Read<int>("select count(*) from Timer")) ...
//
//   Sqlite::Transaction transaction(database);                        // several writes: all or none
//   ...
//   transaction.Commit();                                             // without it, the end of the scope rolls back
//
// Rules:
// - Values are always bound, never written into the statement. Names of tables and columns come from code.
// - Every failure throws SqliteError. Its text names the file, the statement and SQLite's message, no bound value: it
//   may go to the log.
// - Opening checks the whole file. A damaged one would fail at every start, so it is kept as "Game.db.damaged" and
//   replaced with a new one that has the rows that can still be read. The caller should log that: see
//   ReplacesDamagedFile(). Without room on the disk for the new one, opening fails and loses nothing.
// - Prepared statements are cached by their text, so keep values out of the text.
// - Rows are read whole before Read() returns: callers may write while they iterate over them.
// - A column fills the member of its name. Null, and a column that is missing, leave the member at its default.
// - Date-times are stored as "yyyy-MM-dd HH:mm:ss": whole seconds, and their kind is not kept.
// - A write is in the file's log, "Game.db-wal", when it returns, and outlasts a kill of the game. It doesn't wait for
//   the disk, so a power cut can undo the last seconds. Call Flush() after a write that nothing may undo.
// - Checkpoint() moves the log into the file. Until then the newest rows are only in the log: to copy an open database,
//   copy both files, or use ReadDatabase(). To replace one, close it first. A log that was left beside another file is
//   noticed and removed.
// - For one thread.

namespace Engine {

struct SqliteError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

struct SqliteColumn {
  std::string_view Name;
  std::string_view DeclaredType;  // varchar, integer, bigint, float, blob, datetime
};

// The columns that hold a record's members, in order.
template <Record Row>
std::vector<SqliteColumn> ColumnsOf();

using Blob = std::vector<std::uint8_t>;

class Sqlite {
 public:
  explicit Sqlite(const std::filesystem::path& file);
  ~Sqlite();
  Sqlite(const Sqlite&) = delete;
  Sqlite& operator=(const Sqlite&) = delete;

  // Runs one statement and returns the number of changed rows.
  template <class... Values>
  int Run(std::string_view sql, const Values&... values);

  // The rows of a query as records, or the first column of each as plain values.
  template <class Row, class... Values>
  std::vector<Row> Read(std::string_view sql, const Values&... values);
  template <class Row, class... Values>
  std::optional<Row> ReadFirst(std::string_view sql, const Values&... values);

  // Waits until the disk has everything that was written.
  void Flush();
  // Waits for the disk several times, so call it while the game pauses or loads. If it fails, the rows stay in the log.
  // A log of 1,000 pages is moved by itself, within a write: pass LongLog to come before that, and only then.
  static constexpr int LongLog = 500;
  void Checkpoint(int fromPages = 0);

  const std::filesystem::path& File() const { return file; }
  bool ReplacesDamagedFile() const { return replacesDamagedFile; }

  class Transaction {
   public:
    explicit Transaction(Sqlite& target);  // an error when one is open already
    ~Transaction();
    Transaction(const Transaction&) = delete;
    Transaction& operator=(const Transaction&) = delete;
    void Commit();

   private:
    Sqlite& database;
    bool open = true;
  };

 private:
  class Statement;
  struct Connection;
  void ReplaceDamagedFile();
  int Changes() const;
  std::filesystem::path file;
  std::unique_ptr<Connection> connection;
  bool replacesDamagedFile = false;
};

// The bytes of a database, with the rows that are still in its log. Null when the file is no database.
std::optional<std::string> ReadDatabase(const std::filesystem::path& file);

// ---- implementation ------------------------------------------------------------------------------------------------

namespace Detail {

template <class T>
constexpr std::string_view DeclaredType() {
  if constexpr (Optional<T>) {
    return DeclaredType<typename T::value_type>();
  } else if constexpr (std::floating_point<T>) {
    return "float";
  } else if constexpr (std::integral<T> || std::is_enum_v<T>) {
    return sizeof(T) > 4 ? "bigint" : "integer";
  } else if constexpr (std::same_as<T, DateTime>) {
    return "datetime";
  } else if constexpr (std::same_as<T, Blob>) {
    return "blob";
  } else {
    static_assert(std::same_as<T, std::string>, "a column holds a number, a text, a date-time or bytes");
    return "varchar";
  }
}

}  // namespace Detail

// A prepared statement while it runs: it is reset, and its values forgotten, at the end of the scope.
class Sqlite::Statement {
 public:
  Statement(Sqlite& database, std::string_view sql);
  ~Statement();
  Statement(const Statement&) = delete;
  Statement& operator=(const Statement&) = delete;

  template <class T>
  void Bind(const T& value) {
    if constexpr (std::integral<T> || std::is_enum_v<T>) {
      BindInt(static_cast<std::int64_t>(value));
    } else if constexpr (std::floating_point<T>) {
      BindFloat(value);
    } else if constexpr (std::same_as<T, DateTime>) {
      BindText(value.Format(DateTime::SqlPattern));
    } else if constexpr (std::same_as<T, Blob>) {
      BindBlob(value);
    } else if constexpr (Detail::Optional<T>) {
      value ? Bind(*value) : BindNull();
    } else if constexpr (std::convertible_to<const T&, std::string_view>) {
      BindText(value);
    } else {
      ForEachMember(value, [&](std::string_view, const auto& member) { Bind(member); });
    }
  }

  bool Step();  // to the next row; false after the last

  template <class Row>
  Row CurrentRow() const {
    Row row{};
    if constexpr (Record<Row>) {
      ForEachMember(row, [&](std::string_view name, auto& member) { ReadColumn(ColumnNamed(name), member); });
    } else {
      ReadColumn(0, row);
    }
    return row;
  }

 private:
  template <class T>
  void ReadColumn(int column, T& value) const {
    if (column < 0 || IsNull(column)) return;
    if constexpr (std::integral<T> || std::is_enum_v<T>) {
      value = static_cast<T>(Int(column));
    } else if constexpr (std::floating_point<T>) {
      value = static_cast<T>(Float(column));
    } else if constexpr (std::same_as<T, DateTime>) {
      value = DateTime::Parse(Text(column)).value_or(value);
    } else if constexpr (Detail::Optional<T>) {
      ReadColumn(column, value.emplace());
    } else {
      const std::string_view bytes = Text(column);
      value.assign(bytes.begin(), bytes.end());
    }
  }

  [[noreturn]] void Fail(std::string_view reason) const;
  void BindNull();
  void BindInt(std::int64_t value);
  void BindFloat(double value);
  void BindText(std::string_view value);
  void BindBlob(const Blob& value);
  int ColumnNamed(std::string_view name) const;  // -1 when there is none
  bool IsNull(int column) const;
  std::int64_t Int(int column) const;
  double Float(int column) const;
  std::string_view Text(int column) const;  // the bytes of a text or blob, until the next step

  Sqlite& database;
  sqlite3_stmt* statement = nullptr;
  int bound = 0;
};

template <Record Row>
std::vector<SqliteColumn> ColumnsOf() {
  std::vector<SqliteColumn> columns;
  Row row{};
  ForEachMember(
      row, [&]<class T>(std::string_view name, const T&) { columns.push_back({name, Detail::DeclaredType<T>()}); });
  return columns;
}

template <class... Values>
int Sqlite::Run(std::string_view sql, const Values&... values) {
  Statement statement(*this, sql);
  (statement.Bind(values), ...);
  while (statement.Step()) {
  }
  return Changes();
}

template <class Row, class... Values>
std::vector<Row> Sqlite::Read(std::string_view sql, const Values&... values) {
  Statement statement(*this, sql);
  (statement.Bind(values), ...);
  std::vector<Row> rows;
  while (statement.Step()) rows.push_back(statement.CurrentRow<Row>());
  return rows;
}

template <class Row, class... Values>
std::optional<Row> Sqlite::ReadFirst(std::string_view sql, const Values&... values) {
  Statement statement(*this, sql);
  (statement.Bind(values), ...);
  if (!statement.Step()) return std::nullopt;
  return statement.CurrentRow<Row>();
}

}  // namespace Engine
