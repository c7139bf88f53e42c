/*
 * Tests the database classes against real SQLite files in the stage's data folder. They store
 * described structs as rows, and the tests reopen the same file to see what lasted. Much of the
 * work is in failures: a full disk, damaged pages, a locked file and a refused row. Where damage
 * is tested, the intact bytes are read once and a fresh damaged copy is written for each round, so
 * that damage doesn't add up.
 */
#include <gtest/gtest.h>
#include <optional>
#include <set>

#include "engine/data/Files.h"
#include "framework/core/persistence/KvDatabase.h"
#include "framework/core/persistence/LibraryDatabase.h"
#include "framework/core/persistence/ObjectKvDatabase.h"
#include "framework/core/persistence/SQLDatabase.h"
#include "testing/FullDisk.h"
#include "testing/Stage.h"

namespace KvKit {

namespace Before {
// The earlier shape of the Timer below. The table is named without the namespace, so both use the
// table Timer, and opening it with the other struct has to add the columns for End and Price.
struct Timer {
  std::string TimerId;
  int Slot = 0;
  static constexpr std::string_view PrimaryKey = "TimerId";
};
BOOST_DESCRIBE_STRUCT(Timer, (), (TimerId, Slot))
}  // namespace Before

struct Timer {
  std::string TimerId;
  DateTime End = {};
  // The initializer matters: rows written before the column existed read back with this 3.
  std::int64_t Price = 3;
  int Slot = 0;
  static constexpr std::string_view PrimaryKey = "TimerId";
};
BOOST_DESCRIBE_STRUCT(Timer, (), (TimerId, End, Price, Slot))

namespace {

TEST(SQLDatabase, KeepsItsRowsAndGrowsWithTheirClass) {
  Testing::Stage stage;
  {
    SQLDatabase old("Game", TablesOf<Before::Timer>());
    old.InsertData(Before::Timer{"a", 1});
    old.InsertData(Before::Timer{"b", 2});
    // Has the same primary key as the row before and replaces it, so two rows remain and b has
    // slot 4.
    old.InsertData(Before::Timer{"b", 4});
  }
  SQLDatabase database("Game", TablesOf<Timer>());
  EXPECT_EQ(database.DBPath(), stage.DataFolder() / "Game.db");
  // Added columns go to the end of the table: TimerId and Slot come first, then End and Price,
  // unlike the order in the struct.
  EXPECT_EQ(Sqlite(database.DBPath()).Read<std::string>("select lower(type) from pragma_table_info('Timer')"),
            (std::vector<std::string>{"varchar", "integer", "datetime", "bigint"}));

  ASSERT_EQ(database.GetTable<Timer>().size(), 2);
  auto timer = database.GetObjectOrDefault<Timer>("TimerId", "b");
  ASSERT_TRUE(timer);
  EXPECT_EQ(timer->Slot, 4);
  EXPECT_EQ(timer->Price, 3);

  timer->End = DateTime(2024, 5, 1, 12, 0, 59) + TimeSpan::FromMilliseconds(999);
  EXPECT_TRUE(database.InsertData(*timer));
  // Dates are kept in whole seconds. The 999 milliseconds are cut off, not rounded up to the next
  // minute.
  EXPECT_EQ(database.GetObjectOrDefault<Timer>("Slot", 4)->End, DateTime(2024, 5, 1, 12, 0, 59));

  EXPECT_TRUE(database.DeleteData(*timer));
  // Deleting a row that is already gone still succeeds, because the result tells whether the
  // statement ran and not whether it found a row.
  EXPECT_TRUE(database.DeleteData(*timer));
  // The value is compared as one string. Spliced into the query text, it would match the remaining
  // row.
  EXPECT_FALSE(database.GetObjectOrDefault<Timer>("TimerId", "b' or 1 = 1 --"));
  EXPECT_EQ(database.GetTable<Timer>().size(), 1);
}

TEST(SQLDatabase, SaysWhatFailed) {
  Testing::Stage stage;
  // Held in an optional so that the disk can have room again in the middle of the test.
  std::optional<Testing::FullDisk> full(std::in_place);
  stage.ExpectLog("Failed to create table KvKit::Timer");
  SQLDatabase database("Game", TablesOf<Timer>());
  stage.ExpectLog("Failed to save Timer { TimerId = \"a\"");
  EXPECT_FALSE(database.InsertData(Timer{"a"}));
  stage.ExpectLog("Failed to delete Timer");
  EXPECT_FALSE(database.DeleteData(Timer{"a"}));
  stage.ExpectLog("no such table: Timer");
  EXPECT_FALSE(database.GetObjectOrDefault<Timer>("TimerId", "a"));
  full.reset();
  // The constructor couldn't create the table, so this insert succeeds only because the table is
  // created now.
  EXPECT_TRUE(database.InsertData(Timer{"a"})) << "there is room again";

  database.CloseConnection();
  // The first call closes the connection, and only this one logs that there is nothing to close,
  // hence the count of 1 below.
  database.CloseConnection();
  // On a closed connection the read throws, whereas the failed lookup above was logged and came
  // back empty.
  EXPECT_THROW(database.GetTable<Timer>(), SqliteError);
  database.OpenConnection();
  EXPECT_EQ(std::ranges::count_if(stage.Log(), [](auto& line) { return line.contains("Cant close a null"); }), 1);
}

TEST(SQLDatabase, SetsAFileAsideWhicheverPageIsDamaged) {
  Testing::Stage stage;
  const auto file = stage.DataFolder() / "Game.db";
  // The temporary closes the file at the end of the statement, so the bytes read next are
  // complete.
  SQLDatabase("Game", TablesOf<Timer>()).InsertData(Timer{"a"});
  const std::string intact = ReadFile(file).value();
  for (std::size_t page = 0; page < intact.size(); page += 4096) {
    ASSERT_TRUE(WriteFile(file, std::string(intact).replace(page, 4096, 4096, '?')));
    stage.ExpectLog("DB Game was damaged, and keeps what can be read of it");
    SQLDatabase database("Game", TablesOf<Timer>());
    EXPECT_TRUE(database.InsertData(Timer{"b"})) << page;
    EXPECT_TRUE(database.GetObjectOrDefault<Timer>("TimerId", "b")) << page;
  }
}

TEST(SQLDatabase, KeepsTheRowsAroundADamagedPage) {
  Testing::Stage stage;
  const auto file = stage.DataFolder() / "Game.db";
  // A row takes a little over 900 bytes, so four fit on a page of 4096, and 40 rows fill 10 pages.
  constexpr std::size_t count = 40, rowsOnAPage = 4, pageSize = 4096;
  {
    SQLDatabase database("Game", TablesOf<Timer>());
    for (std::size_t i = 0; i < count; ++i) database.InsertData(Timer{Format("{0}", i) + std::string(900, '-')});
  }
  const std::string intact = ReadFile(file).value();
  int losses = 0;
  for (std::size_t page = 2 * pageSize; page < intact.size(); page += pageSize) {  // after the schema and the root
    ASSERT_TRUE(WriteFile(file, std::string(intact).replace(page, pageSize, pageSize, '?')));
    {
      const Testing::FullDisk full;
      // The failed attempt must leave the damaged file in place, because the rows are recovered
      // from it right afterwards.
      EXPECT_THROW(SQLDatabase("Game", TablesOf<Timer>()), SqliteError) << "there is no room for a copy";
    }
    stage.ExpectLog("DB Game was damaged, and keeps what can be read of it");
    std::set<std::string> kept;
    for (const Timer& timer : SQLDatabase("Game", TablesOf<Timer>()).GetTable<Timer>())
      EXPECT_TRUE(kept.insert(timer.TimerId).second);
    EXPECT_GE(kept.size(), count - rowsOnAPage) << page / pageSize;
    losses += kept.size() < count;
  }
  // 40 / 4 = 10: damage to each of the ten row pages loses rows, while damage to the remaining
  // pages loses none.
  EXPECT_EQ(losses, count / rowsOnAPage);  // an index is built anew

  // Drops the last page altogether, so the file is shorter than its own header says.
  ASSERT_TRUE(WriteFile(file, intact.substr(0, intact.size() - pageSize)));
  stage.ExpectLog("DB Game was damaged, and keeps what can be read of it");
  EXPECT_GE(SQLDatabase("Game", TablesOf<Timer>()).GetTable<Timer>().size(), count - rowsOnAPage)
      << "the end is missing";
}

TEST(SQLDatabase, DoesNotTakeALockedFileForADamagedOne) {
  Testing::Stage stage;
  SQLDatabase database("Game", TablesOf<Timer>());
  Sqlite writer(database.DBPath());
  // The open transaction keeps other connections from reading. That error must not pass for
  // damage, or a file in use would be replaced.
  writer.Run("begin exclusive");
  EXPECT_FALSE(Sqlite(database.DBPath()).ReplacesDamagedFile());
}

TEST(KvDatabase, WritesAllRowsOrNone) {
  Testing::Stage stage;
  KvDatabase database("Steps");
  EXPECT_TRUE(database.InsertData(std::vector<Timer>{{"a"}, {"b"}}));
  // The trigger refuses "d" only after "c" has gone in. The two rows counted below are a and b, so
  // "c" was rolled back with it.
  Sqlite(database.DBPath())
      .Run(
          "create trigger Refuse before insert on Timer when new.TimerId = 'd' begin select raise(abort, 'full'); end");
  stage.ExpectLog("DB Steps can't save: 2 rows of KvKit::Timer with error: ");
  EXPECT_FALSE(database.InsertData(std::vector<Timer>{{"c"}, {"d"}}));
  EXPECT_EQ(database.GetTable<Timer>().size(), 2);
  EXPECT_TRUE(database.ClearTable<Timer>());
  EXPECT_TRUE(database.GetTable<Timer>().empty());
}

TEST(ObjectKvDatabase, RunsAQueryAndLogsItsFailure) {
  Testing::Stage stage;
  ObjectKvDatabase database("Timers", stage.DataFolder() / "elsewhere/timers.db");
  const auto late = [&] { return database.ReadQuery<Timer>("select * from Timer where Slot > 1"); };
  stage.ExpectLog("no such table: Timer");
  // A query on a table that doesn't exist yet is logged and gives no rows; it doesn't throw. The
  // insert that follows creates the table.
  EXPECT_TRUE(late().empty());
  database.InsertData(std::vector<Timer>{{.TimerId = "a", .Slot = 1}, {.TimerId = "b", .Slot = 2}});
  ASSERT_EQ(late().size(), 1);
  EXPECT_EQ(late()[0].TimerId, "b");
}

TEST(LibraryDatabase, AMissingTableIsEmptyUntilItsFirstWrite) {
  Testing::Stage stage;
  LibraryDatabase& database = LibraryDatabase::Instance();
  // The lookups must not create the table. It appears only with the insert further down, and until
  // then a key is simply not there and a deletion just logs a message.
  EXPECT_FALSE(database.HasTable<Timer>());
  EXPECT_FALSE(database.HasKey<Timer>("a"));
  database.DeleteValue<Timer>("a");
  EXPECT_TRUE(stage.Log().back().contains("There is no such table to delete the element id: a"));
  database.InsertData(Timer{"a"});
  EXPECT_TRUE(database.HasTable<Timer>());
  EXPECT_TRUE(database.HasKey<Timer>("a"));
}

}  // namespace
}  // namespace KvKit
