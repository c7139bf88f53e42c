/*
 * Tests Sqlite through its public face, in two groups. The first uses a table in memory to check
 * what goes in and comes out: values, nulls, column types, transactions and errors. The second
 * uses a real file in a temporary folder, and copies, replaces or damages it and its "-wal" log
 * between openings, to check which rows a later opening finds. Helpers count disk flushes and
 * simulate a full disk.
 */
#include "engine/data/Sqlite.h"

#include <gtest/gtest.h>

#include "engine/data/Files.h"
#include "testing/DiskFlushes.h"
#include "testing/Folders.h"
#include "testing/FullDisk.h"

namespace Engine {
namespace {

enum class State { Idle, Busy };

struct Timer {
  std::string id;
  // A default other than 0 shows whether a null was skipped or read as 0.
  int count = 7;
  std::int64_t big = 0;
  float share = 0;
  bool isOn = false;
  State state = State::Idle;
  DateTime date;
  Blob bytes;
  std::optional<std::string> note;
};
// Save() binds the members in this order, so it must match the columns of the create statement.
// Reading goes by name instead.
BOOST_DESCRIBE_STRUCT(Timer, (), (id, count, big, share, isOn, state, date, bytes, note))

class SqliteTest : public testing::Test {
 protected:
  SqliteTest() {
    // The columns have no types, so SQLite keeps each value in the form in which it was bound.
    database.Run("create table Timer (id primary key, count, big, share, isOn, state, date, bytes, note)");
  }
  void Save(const Timer& timer) { database.Run("insert or replace into Timer values (?,?,?,?,?,?,?,?,?)", timer); }
  int Count() { return *database.ReadFirst<int>("select count(*) from Timer"); }

  // gtest builds a new fixture for each test, and a database in memory belongs to its connection,
  // so each test starts with an empty table.
  Sqlite database{":memory:"};
};

TEST_F(SqliteTest, RowsComeBackAsTheyWere) {
  Timer timer{"x'; drop table Timer; --", -1,       INT64_MAX, 0.5f, true, State::Busy,
              DateTime(2024, 5, 1, 8),    {0, 255}, ""};
  // Cut, not rounded: 08:00:00.900 comes back as 08:00:00.
  timer.date += TimeSpan::FromMilliseconds(900);
  Save(timer);
  const auto read = database.ReadFirst<Timer>("select * from Timer where id = ?", timer.id);
  ASSERT_TRUE(read);
  EXPECT_EQ(read->count, -1);
  EXPECT_EQ(read->big, INT64_MAX);
  EXPECT_EQ(read->share, 0.5f);
  EXPECT_TRUE(read->isOn);
  EXPECT_EQ(read->state, State::Busy);
  EXPECT_EQ(read->date, DateTime(2024, 5, 1, 8));  // whole seconds
  EXPECT_EQ(read->bytes, timer.bytes);
  // An empty text is not null, so the optional must hold a value here.
  EXPECT_EQ(read->note, "");
  EXPECT_EQ(database.ReadFirst<std::string>("select date from Timer"), "2024-05-01 08:00:00");
  EXPECT_FALSE(database.ReadFirst<Timer>("select * from Timer where id = ?", "X"));
}

TEST_F(SqliteTest, NullAndMissingColumnsKeepDefaults) {
  database.Run("insert into Timer (id) values (?)", "a");
  // Covers both cases: count is selected but null, and note is not among the columns at all.
  const auto row = database.ReadFirst<Timer>("select id, count from Timer");
  EXPECT_EQ(row->id, "a");
  EXPECT_EQ(row->count, 7);
  EXPECT_FALSE(row->note);
}

TEST_F(SqliteTest, ColumnsHaveTheDeclaredTypes) {
  std::string columns;
  for (const auto& [name, type] : ColumnsOf<Timer>()) columns.append(name).append(" ").append(type).append(", ");
  EXPECT_EQ(
      columns,
      "id varchar, count integer, big bigint, share float, isOn integer, state integer, date datetime, bytes blob, "
      "note varchar, ");
}

TEST_F(SqliteTest, TransactionsKeepAllOrNothing) {
  {
    Sqlite::Transaction transaction(database);
    Save({.id = "a"});
    // The constructor throws, so the second object has no destructor run, and the first
    // transaction stays open. "b" is still written inside it and goes away together with "a".
    EXPECT_THROW(Sqlite::Transaction second(database), SqliteError);
    Save({.id = "b"});
  }
  EXPECT_EQ(Count(), 0);
  {
    Sqlite::Transaction transaction(database);
    Save({.id = "a"});
    transaction.Commit();
  }
  EXPECT_EQ(Count(), 1);
  EXPECT_EQ(database.Run("delete from Timer where id = ?", "a"), 1);
}

TEST_F(SqliteTest, ErrorsNameTheStatementAndNoValue) {
  database.Run("insert into Timer (id) values (?)", "secret");
  try {
    database.Run("insert into Timer (id) values (?)", "secret");
    FAIL();
  } catch (const SqliteError& error) {
    const std::string text = error.what();
    EXPECT_NE(text.find(":memory:"), std::string::npos) << text;
    EXPECT_NE(text.find("insert into Timer"), std::string::npos) << text;
    EXPECT_EQ(text.find("secret"), std::string::npos) << text;
  }
  EXPECT_THROW(database.Run("insert into Timer (id) values (?)"), SqliteError);
  EXPECT_THROW(database.Run("insert into Timer (id) values (?)", 1, 2), SqliteError);
  // Statements are cached by their text, so the second round checks that the first left nothing
  // there that would now succeed. The count at the end shows that the delete never ran.
  for (int i = 0; i < 2; ++i) EXPECT_THROW(database.Run("delete from Timer; select 1"), SqliteError);
  EXPECT_THROW(database.Run(""), SqliteError);
  EXPECT_THROW(database.Run("select * from Nothing"), SqliteError);
  EXPECT_THROW(Sqlite("/no/such/folder/file.db"), SqliteError);
  EXPECT_EQ(Count(), 1);
}

// What happens to the file, and to the log beside it. Each write adds a row.
class SqliteFileTest : public testing::Test {
 protected:
  // The temporary closes at the end of the statement, so the tests open a file that exists
  // already.
  SqliteFileTest() { Sqlite(file).Run("create table Visit (day integer)"); }
  static void Write(Sqlite& database) { database.Run("insert into Visit values (1)"); }
  static int CountIn(Sqlite&& database) { return *database.ReadFirst<int>("select count(*) from Visit"); }
  void Copy(const std::string& from, const std::string& to) const {
    copy_file(folder.Path() / from, folder.Path() / to, std::filesystem::copy_options::overwrite_existing);
  }

  // Must stay above the file's path, which is built from it.
  Testing::TemporaryFolder folder;
  const std::filesystem::path file = folder.Path() / "Game.db";
};

TEST_F(SqliteFileTest, OnlyAFlushWaitsForTheDisk) {
  Sqlite database(file);
  // SQLite flushes the first write to each log. The second round writes right after a checkpoint,
  // so it checks that a log begun there doesn't make a write wait either.
  for (int checkpoint = 0; checkpoint < 2; ++checkpoint) {
    const int before = Testing::DiskFlushes().Count;
    for (int i = 0; i < 10; ++i) Write(database);
    EXPECT_EQ(Testing::DiskFlushes().Count, before);
    database.Flush();
    EXPECT_EQ(Testing::DiskFlushes().Count, before + 1);
    database.Checkpoint();
  }
  Copy("Game.db", "copy.db");  // without the log
  // Two rounds of 10 rows, all in the file itself.
  EXPECT_EQ(CountIn(Sqlite(folder.Path() / "copy.db")), 20);
}

TEST_F(SqliteFileTest, AnOpenFileIsCopiedWithItsNewestRows) {
  Sqlite database(file);
  Write(database);
  Copy("Game.db", "copy.db");
  Copy("Game.db-wal", "copy.db-wal");
  ASSERT_TRUE(WriteFile(folder.Path() / "read.db", ReadDatabase(file).value()));
  // Comes after the copies, so they must show 1 row and not 2.
  Write(database);
  for (const char* copy : {"copy.db", "read.db"}) EXPECT_EQ(CountIn(Sqlite(folder.Path() / copy)), 1) << copy;

  ASSERT_TRUE(WriteFile(folder.Path() / "text", std::string(5000, 'x')));
  EXPECT_FALSE(ReadDatabase(folder.Path() / "text"));
  EXPECT_FALSE(ReadDatabase(folder.Path() / "missing"));
}

// As after a game that was killed, when the player copies a backup over its folder.
TEST_F(SqliteFileTest, TheLogOfAReplacedFileIsIgnored) {
  Copy("Game.db", "backup.db");
  {
    Sqlite database(file);
    Write(database);
    // Puts the first row into the file, while the next one stays in the log. The killed copy needs
    // both for its 2 rows.
    database.Checkpoint();
    Write(database);
    Copy("Game.db", "killed.db");
    Copy("Game.db-wal", "killed.db-wal");
  }
  // The log now lies beside an older file that holds neither of its numbers. Applied, it would
  // bring in rows that the backup never had, so a count of 0 shows that it was left out.
  Copy("killed.db-wal", "Game.db-wal");
  Copy("backup.db", "Game.db");
  EXPECT_EQ(CountIn(Sqlite(file)), 0);
  EXPECT_EQ(CountIn(Sqlite(folder.Path() / "killed.db")), 2) << "its own log counts";
}

TEST_F(SqliteFileTest, ADamagedFirstPageIsReadFromTheLog) {
  const auto killed = folder.Path() / "killed.db";
  {
    Sqlite database(file);
    Write(database);
    Copy("Game.db", "killed.db");
    Copy("Game.db-wal", "killed.db-wal");
  }
  // This also wipes the "SQLi" mark, without which BelongsToAnotherFile() says no and the log is
  // kept. The log has its own copy of the first page, so the table and its row are found again.
  ASSERT_TRUE(WriteFile(killed, ReadFile(killed).value().replace(0, 4096, 4096, '?')));
  EXPECT_EQ(CountIn(Sqlite(killed)), 1);
}

TEST_F(SqliteFileTest, AFullDiskLeavesEverythingReadable) {
  {
    Write(*std::make_unique<Sqlite>(file));
  }
  std::optional<Sqlite> database;
  {
    const Testing::FullDisk full;
    database.emplace(file);
    EXPECT_EQ(database->ReadFirst<int>("select count(*) from Visit"), 1);
    EXPECT_THROW(Write(*database), SqliteError);
  }
  // The same connection goes on once there is room. The failed write left no row: 1 + 1 = 2.
  Write(*database);
  EXPECT_EQ(database->ReadFirst<int>("select count(*) from Visit"), 2);
}

}  // namespace
}  // namespace Engine
