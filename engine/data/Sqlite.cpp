#include "engine/data/Sqlite.h"

#include <algorithm>
#include <fcntl.h>
#include <fmt/format.h>
#include <sqlite3.h>
#include <unistd.h>
#include <unordered_map>
#include <utility>

#include "engine/data/Files.h"
#include "engine/data/SqliteLog.h"
#include "engine/data/Text.h"

namespace Engine {

namespace {

// For a file that may be damaged: a statement that can't be prepared is null, and steps to no row.
using StatementPtr =
    std::unique_ptr<sqlite3_stmt, decltype([](sqlite3_stmt* statement) { sqlite3_finalize(statement); })>;

StatementPtr TryPrepare(sqlite3* database, const std::string& sql) {
  sqlite3_stmt* statement = nullptr;
  sqlite3_prepare_v2(database, sql.c_str(), -1, &statement, nullptr);
  return StatementPtr(statement);
}

// Only its owner may read a new file, as with WriteFile(). SQLite gives the log beside it the same permissions.
void CreateForOwner(const std::filesystem::path& path) {
  if (path == ":memory:") return;
  if (const int created = ::open(path.c_str(), O_CREAT | O_EXCL | O_CLOEXEC, 0600); created >= 0) ::close(created);
}

std::string Quoted(const char* name) { return '"' + Replace(name, "\"", "\"\"") + '"'; }

std::string TextOf(const StatementPtr& row, int column) {
  const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(row.get(), column));
  return text ? text : "";
}

// Copies rows in the order of their ids until one can't be read. Returns whether it reached the end.
bool CopyRows(sqlite3* from, sqlite3* to, const std::string& table, const char* order) {
  const StatementPtr rows = TryPrepare(from, fmt::format("select rowid, * from {0} order by rowid {1}", table, order));
  std::string columns = "rowid", places = "?";
  const int count = sqlite3_column_count(rows.get());
  for (int column = 1; column < count; ++column) {
    columns += ", " + Quoted(sqlite3_column_name(rows.get(), column));
    places += ", ?";
  }
  const StatementPtr insert =
      TryPrepare(to, fmt::format("insert or ignore into {0} ({1}) values ({2})", table, columns, places));
  int result = SQLITE_DONE;
  while (rows && insert && (result = sqlite3_step(rows.get())) == SQLITE_ROW) {
    for (int column = 0; column < count; ++column)
      sqlite3_bind_value(insert.get(), column + 1, sqlite3_column_value(rows.get(), column));
    sqlite3_step(insert.get());
    sqlite3_reset(insert.get());
  }
  return result == SQLITE_DONE;
}

// Copies the tables, each from both ends up to the damage.
void CopyReadable(sqlite3* from, sqlite3* to) {
  const StatementPtr tables =
      TryPrepare(from, "select name, sql from sqlite_master where type = 'table' and name not like 'sqlite_%'");
  while (tables && sqlite3_step(tables.get()) == SQLITE_ROW) {
    const std::string table = Quoted(TextOf(tables, 0).c_str());
    sqlite3_exec(to, TextOf(tables, 1).c_str(), nullptr, nullptr, nullptr);
    if (!CopyRows(from, to, table, "asc")) CopyRows(from, to, table, "desc");
  }
}

// Null when the database can't be read, or has no page yet.
std::optional<std::string> BytesOf(sqlite3* database) {
  sqlite3_int64 size = 0;
  const std::unique_ptr<unsigned char, decltype(&sqlite3_free)> bytes(sqlite3_serialize(database, "main", &size, 0),
                                                                      sqlite3_free);
  if (!bytes) return std::nullopt;
  return std::string(bytes.get(), bytes.get() + size);
}

}  // namespace

struct Sqlite::Connection {
  sqlite3* Handle = nullptr;
  std::unordered_map<std::string, sqlite3_stmt*> Statements;  // by their text

  ~Connection() {
    for (const auto& [text, statement] : Statements) sqlite3_finalize(statement);
    sqlite3_close(Handle);
  }

  void Open(const std::filesystem::path& path) {
    CreateForOwner(path);
    const int flags = SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE;
    if (sqlite3_open_v2(path.c_str(), &Handle, flags, nullptr) != SQLITE_OK) Fail(path, {}, sqlite3_errmsg(Handle));
    if (Try("select 1 from sqlite_master") || sqlite3_errcode(Handle) != SQLITE_IOERR) return;
    // A log has an index beside it, and a full disk has no room for that. So keep it in memory, which other connections
    // can't read.
    sqlite3_close(std::exchange(Handle, nullptr));
    sqlite3_open_v2(path.c_str(), &Handle, flags, nullptr);
    Try("pragma locking_mode = exclusive");
  }

  // For statements that may fail.
  bool Try(const std::string& sql) const {
    return sqlite3_exec(Handle, sql.c_str(), nullptr, nullptr, nullptr) == SQLITE_OK;
  }

  // Reads every page. A file that is only locked, or unreadable for the moment, is not damaged.
  bool IsDamaged() const {
    const auto abortUnlessOk = [](void*, int, char** row, char**) { return row[0] == std::string_view("ok") ? 0 : 1; };
    const int result = sqlite3_exec(Handle, "pragma integrity_check(1)", abortUnlessOk, nullptr, nullptr);
    return result == SQLITE_ABORT || result == SQLITE_NOTADB || result == SQLITE_CORRUPT;
  }

  sqlite3_stmt* Prepare(const std::filesystem::path& name, std::string_view sql) {
    const auto known = Statements.find(std::string(sql));
    if (known != Statements.end()) return known->second;
    sqlite3_stmt* statement = nullptr;
    const char* rest = nullptr;
    const int length = static_cast<int>(sql.size());
    if (sqlite3_prepare_v3(Handle, sql.data(), length, SQLITE_PREPARE_PERSISTENT, &statement, &rest) != SQLITE_OK) {
      Fail(name, sql, sqlite3_errmsg(Handle));
    }
    if (!statement || !Trim({rest, sql.data() + sql.size()}).empty()) {
      sqlite3_finalize(statement);
      Fail(name, sql, "there must be exactly one statement");
    }
    return Statements[std::string(sql)] = statement;
  }

  [[noreturn]] static void Fail(const std::filesystem::path& name, std::string_view sql, std::string_view reason) {
    std::string text = name.string() + ": " + std::string(reason);
    if (!sql.empty()) text.append(" in: ").append(sql);
    throw SqliteError(text);
  }
};

Sqlite::Sqlite(const std::filesystem::path& path) : file(path), connection(std::make_unique<Connection>()) {
  const SqliteLog log(file);
  if (log.BelongsToAnotherFile()) log.Remove();
  connection->Open(file);
  if (connection->IsDamaged()) ReplaceDamagedFile();
  connection->Try("pragma journal_mode = wal");
  connection->Try("pragma synchronous = normal");
  if (log.IsEmpty()) log.Begin(connection->Handle);
}

// The damaged file and its log stay until the disk has the whole copy.
void Sqlite::ReplaceDamagedFile() {
  const SqliteLog log(file);
  Connection copy;
  copy.Open(":memory:");
  connection->Try("pragma writable_schema = on");  // otherwise SQLite reads nothing of a file that has become shorter
  CopyReadable(connection->Handle, copy.Handle);
  log.Begin(copy.Handle);  // a kill can leave the old log beside the copy, which must not take it for its own
  const std::optional<std::string> bytes = BytesOf(copy.Handle);
  if (!bytes) Connection::Fail(file, {}, "it is damaged, and there is no memory for a copy");
  connection = std::make_unique<Connection>();

  const std::filesystem::path damaged = file.string() + ".damaged";
  std::error_code ignored;  // some file systems allow no second name
  std::filesystem::remove(damaged, ignored);
  std::filesystem::create_hard_link(file, damaged, ignored);
  if (const auto written = WriteFile(file, *bytes); !written)
    Connection::Fail(file, {}, "it is damaged, and can't be replaced: " + written.error().Text);
  log.Remove();
  connection->Open(file);
  replacesDamagedFile = true;
}

Sqlite::~Sqlite() = default;

void Sqlite::Flush() {
  sqlite3_file* log = nullptr;
  sqlite3_file_control(connection->Handle, "main", SQLITE_FCNTL_JOURNAL_POINTER, &log);
  if (log && log->pMethods && log->pMethods->xSync(log, SQLITE_SYNC_NORMAL) != SQLITE_OK)
    Connection::Fail(file, {}, "can't flush");
}

void Sqlite::Checkpoint(int fromPages) {
  const SqliteLog log(file);
  if (log.Pages() <= std::max(fromPages, SqliteLog::PagesOfBeginning)) return;
  connection->Try("pragma wal_checkpoint(truncate)");
  if (log.IsEmpty()) log.Begin(connection->Handle);
}

int Sqlite::Changes() const { return sqlite3_changes(connection->Handle); }

std::optional<std::string> ReadDatabase(const std::filesystem::path& file) {
  sqlite3* opened = nullptr;
  const bool exists = sqlite3_open_v2(file.c_str(), &opened, SQLITE_OPEN_READWRITE, nullptr) == SQLITE_OK;
  const std::unique_ptr<sqlite3, decltype(&sqlite3_close)> database(opened, sqlite3_close);
  if (!exists) return std::nullopt;
  if (auto bytes = BytesOf(opened)) return bytes;
  const int problem = sqlite3_errcode(opened);
  if (problem == SQLITE_OK || problem == SQLITE_NOTADB) return std::nullopt;
  throw SqliteError(file.string() + ": " + sqlite3_errmsg(opened));
}

Sqlite::Transaction::Transaction(Sqlite& target) : database(target) { database.Run("begin immediate"); }

Sqlite::Transaction::~Transaction() {
  if (!open || sqlite3_get_autocommit(database.connection->Handle)) return;  // some failures roll back by themselves
  sqlite3_exec(database.connection->Handle, "rollback", nullptr, nullptr, nullptr);
}

void Sqlite::Transaction::Commit() {
  database.Run("commit");
  open = false;
}

Sqlite::Statement::Statement(Sqlite& target, std::string_view sql)
    : database(target), statement(target.connection->Prepare(target.file, sql)) {}

Sqlite::Statement::~Statement() {
  sqlite3_reset(statement);
  sqlite3_clear_bindings(statement);
}

bool Sqlite::Statement::Step() {
  if (bound != sqlite3_bind_parameter_count(statement)) Fail("the number of values doesn't match");
  const int result = sqlite3_step(statement);
  if (result != SQLITE_ROW && result != SQLITE_DONE) Fail(sqlite3_errmsg(database.connection->Handle));
  return result == SQLITE_ROW;
}

void Sqlite::Statement::Fail(std::string_view reason) const {
  Connection::Fail(database.file, sqlite3_sql(statement), reason);
}

// A value too many is refused here and noticed by Step().
void Sqlite::Statement::BindNull() { sqlite3_bind_null(statement, ++bound); }
void Sqlite::Statement::BindInt(std::int64_t value) { sqlite3_bind_int64(statement, ++bound, value); }
void Sqlite::Statement::BindFloat(double value) { sqlite3_bind_double(statement, ++bound, value); }
void Sqlite::Statement::BindText(std::string_view value) {
  const char* text = value.data() ? value.data() : "";
  sqlite3_bind_text64(statement, ++bound, text, value.size(), SQLITE_TRANSIENT, SQLITE_UTF8);
}
void Sqlite::Statement::BindBlob(const Blob& value) {
  const void* bytes = value.empty() ? "" : static_cast<const void*>(value.data());
  sqlite3_bind_blob64(statement, ++bound, bytes, value.size(), SQLITE_TRANSIENT);
}

int Sqlite::Statement::ColumnNamed(std::string_view name) const {
  for (int column = sqlite3_column_count(statement) - 1; column >= 0; --column) {
    if (name == sqlite3_column_name(statement, column)) return column;
  }
  return -1;
}

bool Sqlite::Statement::IsNull(int column) const { return sqlite3_column_type(statement, column) == SQLITE_NULL; }
std::int64_t Sqlite::Statement::Int(int column) const { return sqlite3_column_int64(statement, column); }
double Sqlite::Statement::Float(int column) const { return sqlite3_column_double(statement, column); }

std::string_view Sqlite::Statement::Text(int column) const {
  const auto* bytes = static_cast<const char*>(sqlite3_column_blob(statement, column));
  return {bytes, static_cast<std::size_t>(sqlite3_column_bytes(statement, column))};
}

}  // namespace Engine
