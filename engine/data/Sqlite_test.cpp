#include "engine/data/Sqlite.h"

#include <gtest/gtest.h>

namespace Engine {
namespace {

enum class State { Idle, Busy };

struct Timer {
  std::string id;
  int count = 7;
  std::int64_t big = 0;
  float share = 0;
  bool isOn = false;
  State state = State::Idle;
  DateTime date;
  Blob bytes;
  std::optional<std::string> note;
};
BOOST_DESCRIBE_STRUCT(Timer, (), (id, count, big, share, isOn, state, date, bytes, note))

class SqliteTest : public testing::Test {
 protected:
  SqliteTest() {
    database.Run("create table Timer (id primary key, count, big, share, isOn, state, date, bytes, note)");
  }
  void Save(const Timer& timer) { database.Run("insert or replace into Timer values (?,?,?,?,?,?,?,?,?)", timer); }
  int Count() { return *database.ReadFirst<int>("select count(*) from Timer"); }

  Sqlite database{":memory:"};
};

TEST_F(SqliteTest, RowsComeBackAsTheyWere) {
  Timer timer{"x'; drop table Timer; --", -1,       INT64_MAX, 0.5f, true, State::Busy,
              DateTime(2024, 5, 1, 8),    {0, 255}, ""};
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
  EXPECT_EQ(read->note, "");
  EXPECT_EQ(database.ReadFirst<std::string>("select date from Timer"), "2024-05-01 08:00:00");
  EXPECT_FALSE(database.ReadFirst<Timer>("select * from Timer where id = ?", "X"));
}

TEST_F(SqliteTest, NullAndMissingColumnsKeepDefaults) {
  database.Run("insert into Timer (id) values (?)", "a");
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
  for (int i = 0; i < 2; ++i) EXPECT_THROW(database.Run("delete from Timer; select 1"), SqliteError);
  EXPECT_THROW(database.Run(""), SqliteError);
  EXPECT_THROW(database.Run("select * from Nothing"), SqliteError);
  EXPECT_THROW(Sqlite("/no/such/folder/file.db"), SqliteError);
  EXPECT_EQ(Count(), 1);
}

}  // namespace
}  // namespace Engine
