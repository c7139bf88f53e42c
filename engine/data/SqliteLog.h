#pragma once

#include <filesystem>

struct sqlite3;

// The log in which SQLite keeps new rows until a checkpoint: "Game.db-wal", beside "Game.db".
//
// SQLite applies any log that lies beside a file, even one that is left from a file that was replaced, and would
// overwrite the new file with it. So each log has a number, and its first page holds that number and the previous
// log's. The log belongs to the file if the file holds one of the two.

namespace Engine {

class SqliteLog {
 public:
  explicit SqliteLog(const std::filesystem::path& database) : file(database), log(database.string() + "-wal") {}

  static constexpr int PagesOfBeginning = 1;
  int Pages() const;
  bool IsEmpty() const { return Pages() == 0; }
  bool BelongsToAnotherFile() const;
  void Remove() const { std::filesystem::remove(log); }

  // Writes the first page, so that no later write has to wait for the disk: SQLite flushes the first one to each log.
  void Begin(sqlite3* connection) const;

 private:
  std::filesystem::path file;
  std::filesystem::path log;
};

}  // namespace Engine
