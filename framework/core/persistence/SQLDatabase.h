#pragma once

#include <filesystem>
#include <optional>
#include <string>

#include "framework/core/persistence/IDatabase.h"

namespace KvKit {

// One SQLite file with a table for each row class of a list.
//
//   SQLDatabase database("ClientPersistence", TablesOf<TimerRow, OfferRow>());
//
// Opening makes the file and whatever tables and columns are missing; a file that can't be opened throws SqliteError.
class SQLDatabase final : public IDatabase {
 public:
  SQLDatabase(std::string databaseName, TableTypes types);  // in the app's data folder
  SQLDatabase(std::string databaseName, std::filesystem::path file, TableTypes types);

  void OpenConnection();
  void CloseConnection();
  void Dispose() override { CloseConnection(); }

  const std::filesystem::path& DBPath() const { return path; }
  const std::string& DatabaseName() const override { return name; }

 private:
  Sqlite& Connection() override;

  std::string name;
  std::filesystem::path path;
  std::optional<Sqlite> connection;
};

}  // namespace KvKit
