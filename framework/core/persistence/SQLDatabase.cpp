#include "framework/core/persistence/SQLDatabase.h"

#include "engine/core/AppEvents.h"
#include "engine/core/PlatformInfo.h"
#include "engine/core/Runtime.h"

namespace KvKit {

SQLDatabase::SQLDatabase(std::string databaseName, TableTypes types)
    : SQLDatabase(databaseName, System<PlatformInfo>().DataFolder / (databaseName + ".db"), std::move(types)) {}

SQLDatabase::SQLDatabase(std::string databaseName, std::filesystem::path file, TableTypes types)
    : name(std::move(databaseName)), path(std::move(file)), pausing(System<AppEvents>().Paused.Listen([this] {
        if (connection) Checkpoint();
      })) {
  OpenConnection();
  for (const Table* table : types) {
    const auto outcome = InTransaction(*connection, [&] { table->CreateIn(*connection); });
    if (!outcome)
      LogError(Format("Failed to create table {0} in DB {1} with error {2}", table->TypeName, name, outcome.error()));
  }
}

void SQLDatabase::OpenConnection() {
  if (connection) return LogWarning("Cant open an already established connection with: " + path.string());
  connection.emplace(path);
  if (connection->ReplacesDamagedFile()) LogError(Format("DB {0} was damaged, and keeps what can be read of it", name));
}

void SQLDatabase::CloseConnection() {
  if (connection)
    connection.reset();
  else
    LogWarning("Cant close a null connection with: " + path.string());
}

Sqlite& SQLDatabase::Connection() {
  if (!connection) throw SqliteError(path.string() + ": the database is closed");
  return *connection;
}

}  // namespace KvKit
