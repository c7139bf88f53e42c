#include "framework/services/saves/KvLocalSave.h"

#include <gtest/gtest.h>
#include <set>

#include "engine/data/Files.h"
#include "engine/data/Text.h"
#include "framework/core/app/IKvRealWorldClocks.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "testing/GameStage.h"

namespace KvKit {
namespace {

namespace fs = std::filesystem;

// The whole game, in the lobby, with a preference that tells its states apart.
class LocalSaveTest : public testing::Test {
 protected:
  LocalSaveTest() {
    stage.PlayToLobby();
    SetState("saved");
  }

  static void SetState(const char* state) { KvPlayerPrefs::Set("state", state); }
  static std::string State() { return KvPlayerPrefs::Get("state", ""); }

  void PlayThroughRelaunch() {
    EXPECT_FALSE(KvApp::IsInitialized());
    stage.PassUntil(KvApp::IsInitialized);
    stage.PlayToLobby();
  }

  std::set<fs::path> DataFiles() const {
    return {fs::directory_iterator(stage.DataFolder()), fs::directory_iterator()};
  }

  Testing::GameStage stage{Testing::StartAt::FirstFrame};
  const fs::path folder = stage.DataFolder() / "LocalSaves";
};

TEST_F(LocalSaveTest, LoadingRelaunchesTheGameWithTheSavedState) {
  KvApp::Clocks().SetClock("saved", 600);
  const SaveFileInfo save = KvApp::LocalSave().Save();
  SetState("changed");
  KvApp::Clocks().RemoveClock("saved");
  const auto files = DataFiles();

  KvApp::LocalSave().Load(save);
  EXPECT_EQ(DataFiles(), files);
  PlayThroughRelaunch();
  EXPECT_EQ(State(), "saved");
  EXPECT_TRUE(KvApp::Clocks().GetClock("saved"));
  EXPECT_EQ(KvApp::LocalSave().GetSaveFiles().size(), 1u);

  SetState("new");
  stage.Kill();
  EXPECT_EQ(State(), "new");
}

TEST_F(LocalSaveTest, AnInstallationKeepsOneArchiveAndListsItsLatestState) {
  EXPECT_FALSE(exists(folder));
  const SaveFileInfo first = KvApp::LocalSave().Save();
  EXPECT_EQ(first.ArchivePath().parent_path(), folder) << "the slashes of the id's date are removed";
  for (const char* state : {"second", "third"}) {
    SetState(state);
    KvApp::LocalSave().Save();
    for (int run = 0; run < 2; ++run) {
      ASSERT_EQ(KvApp::LocalSave().GetSaveFiles(), std::vector{first});
      EXPECT_TRUE(KvApp::LocalSave().GetSaveFiles()[0].GameInformation().contains(state));
      stage.Restart();
      stage.PlayToLobby();
    }
  }
}

TEST_F(LocalSaveTest, BrokenFilesAreSkippedAndOnlyListedOnesLoad) {
  const std::string archive = *ReadFile(KvApp::LocalSave().Save().ArchivePath());
  ASSERT_TRUE(WriteFile(folder / "a.kvsavearchive", "nonsense"));
  ASSERT_TRUE(WriteFile(folder / "b.kvsavearchive", R"({"FilesOrder":[],"FileSizes":{}})"));
  ASSERT_TRUE(WriteFile(folder / "c.kvsavearchive", archive));
  ASSERT_TRUE(WriteFile(folder / "d.txt", archive));
  stage.ExpectLog("The save a.kvsavearchive is skipped");
  stage.ExpectLog("The save b.kvsavearchive is skipped");
  stage.Restart();
  stage.PlayToLobby();
  EXPECT_EQ(KvApp::LocalSave().GetSaveFiles().size(), 2u);
  EXPECT_THROW(KvApp::LocalSave().Load({"", folder / "d.txt"}), std::invalid_argument);
}

TEST_F(LocalSaveTest, ARefusedArchiveChangesNothing) {
  const SaveFileInfo save = KvApp::LocalSave().Save();
  const std::string archive = *ReadFile(save.ArchivePath());
  SetState("changed");
  const std::string live = *ReadFile(LibraryDatabase::Instance().DBPath());
  for (const std::string& spoiled : {
           archive.substr(0, archive.size() - 1),
           Replace(archive, "KvDatabase.db", "../x"),
           Replace(archive, R"("KvDatabase.db":)", R"("KvDatabase.db":-)"),
           Replace(archive, R"("GameFixtureVersion":)", R"("GameFixtureVersion":1)"),
           Replace(archive, R"("LibraryFixtureVersion":1)", R"("LibraryFixtureVersion":2)"),
       }) {
    ASSERT_TRUE(WriteFile(save.ArchivePath(), spoiled));
    EXPECT_ANY_THROW(KvApp::LocalSave().Load(save)) << spoiled.substr(0, 200);
    EXPECT_TRUE(KvApp::IsInitialized());
    EXPECT_TRUE(*ReadFile(LibraryDatabase::Instance().DBPath()) == live);
  }
}

TEST_F(LocalSaveTest, ARestoreThatFailsHalfWayKeepsTheOldFilesAndRelaunches) {
  const SaveFile good = KvApp::SaveArchive().CreateSave();
  SetState("changed");
  create_directory(stage.DataFolder() / "folder");
  const auto files = DataFiles();
  // The first can't be written, and the second can't be renamed, after the others have been.
  for (const char* obstacle : {"missing/file", "folder"}) {
    SaveFile save = good;
    save.FilesInSave[stage.DataFolder() / "Added"] = "new";
    save.FilesInSave[stage.DataFolder() / obstacle] = "bytes";
    EXPECT_THROW(KvApp::SaveArchive().RestoreSave(save), std::runtime_error) << obstacle;
    EXPECT_EQ(DataFiles(), files);
    PlayThroughRelaunch();
    EXPECT_EQ(State(), "changed");
  }
}

TEST_F(LocalSaveTest, ShutdownClosesTheDatabaseSoThatItsFileCanBeReplaced) {
  const fs::path file = LibraryDatabase::Instance().DBPath();
  const std::string saved = *ReadDatabase(file);
  SetState("changed");
  KvApp::Shutdown();
  ASSERT_TRUE(WriteFile(file, saved));
  EXPECT_EQ(State(), "saved");
}

}  // namespace
}  // namespace KvKit
