#pragma once

#include <filesystem>

struct sqlite3;

// The log in which SQLite keeps new rows until a checkpoint: "Game.db-wal", beside "Game.db".
//
// SQLite brings a file up to date from any log that lies beside it, also from one that was left there when the file was
// replaced: the new file would be overwritten. So each of our logs has a number, and begins with that and the number of
// the log before it. The file has one of the two, or the log isn't its own.

namespace Engine {

class SqliteLog {
 public:
  explicit SqliteLog(const std::filesystem::path& database) : file(database), log(database.string() + "-wal") {}

  static constexpr int PagesOfBeginning = 1;
  int Pages() const;
  bool IsEmpty() const { return Pages() == 0; }
  bool BelongsToAnotherFile() const;
  void Remove() const { std::filesystem::remove(log); }

  // SQLite flushes the first write to each log. This one takes that wait, so that no later one has to.
  void Begin(sqlite3* connection) const;

 private:
  std::filesystem::path file;
  std::filesystem::path log;
};

}  // namespace Engine
