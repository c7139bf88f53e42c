#include <gtest/gtest.h>

#include "engine/core/Clock.h"
#include "framework/core/app/FixtureManager.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "game/core/persistence/GameSaveInformation.h"
#include "game/database.h"
#include "game/migrations.h"
#include "game/pawnshop/shop/PawnShopTimersDAO.h"
#include "testing/Stage.h"

namespace Gavelon {
namespace {

struct MigrationTest : testing::Test {
  Testing::Stage stage;
  const std::filesystem::path file = stage.DataFolder() / "ClientPersistence.db";

  // As the app does at every start.
  bool Migrate() { return FixtureManager(std::make_shared<DataMigrationMethods>()).RunFixtures(); }
  int Version() const { return KvPlayerPrefs::Get("GameFixVersion", -1); }
};

TEST_F(MigrationTest, BringsTheRowsOfAnOldGameUpToDate) {
  KvPlayerPrefs::Set("GameFixVersion", 0);
  Sqlite old(file);
  old.Run("create table PawnShopTimersDAO (TimerId varchar primary key, SlotIndex integer, OffersRefused integer)");
  old.Run("insert into PawnShopTimersDAO values ('a', 1, 7), ('b', 2, null), ('c', 1003, 0)");

  // A write that fails leaves it to the next start.
  old.Run("create trigger full before insert on PawnShopTimersDAO begin select raise(abort, 'disk full'); end");
  stage.ExpectLog("disk full");
  stage.ExpectLog("DBMigrationV1 can't write the pawn shop's timers");
  EXPECT_FALSE(Migrate());
  EXPECT_EQ(Version(), 0);

  old.Run("drop trigger full");
  EXPECT_TRUE(Migrate());
  EXPECT_EQ(Version(), 2);
  const auto rows = OpenClientDatabase()->GetTable<PawnShopTimersDAO>();
  ASSERT_EQ(rows.size(), 3u);
  EXPECT_EQ(rows[2].SlotIndex, 1003);
  for (const PawnShopTimersDAO& row : rows) {
    EXPECT_EQ(row.OffersRefused, 0);
    EXPECT_EQ(row.PawnTime.Format(DateTime::SqlPattern), System<Clock>().LocalNow().Format(DateTime::SqlPattern));
  }

  old.Run("update PawnShopTimersDAO set OffersRefused = 5");
  EXPECT_TRUE(Migrate());
  EXPECT_EQ(OpenClientDatabase()->GetTable<PawnShopTimersDAO>().front().OffersRefused, 5) << "migrated twice";
}

TEST_F(MigrationTest, ReachesTheLastVersion) {
  DataMigrationMethods methods;
  EXPECT_EQ(methods.TargetVersion(), methods.GetFixturesByVersion().rbegin()->first) << "assets/Migration/ says which";
}

TEST_F(MigrationTest, MakesNoDatabase) {
  KvPlayerPrefs::Set("GameFixVersion", 0);
  EXPECT_TRUE(Migrate());
  EXPECT_EQ(Version(), 2);
  EXPECT_FALSE(std::filesystem::exists(file));
}

TEST_F(MigrationTest, SavedGamesHoldThePreferences) {
  KvPlayerPrefs::Set("SESSION_COUNT", 3);
  KvPlayerPrefs::Set("HasRated", true);
  KvPlayerPrefs::Set("CURRENT_AUCTION", "reservation");
  GameSaveInformation information;
  EXPECT_EQ(information.GetGameInformation(), "[ SESSION_COUNT, 3 ]\n[ HasRated, true ]\n[ CURRENT_AUCTION, *** ]\n");
  EXPECT_EQ(information.GetFilesPathsToSave().front(), stage.DataFolder() / "KvDatabase.db");
}

}  // namespace
}  // namespace Gavelon
