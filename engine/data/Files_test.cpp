/*
 * Checks the file functions and the preference store on a real disk, in a fresh temporary folder
 * that is deleted after the test. The store's tests reopen the same path to see what an earlier
 * instance saved.
 */
#include "engine/data/Files.h"

#include <gtest/gtest.h>

#include "engine/data/EngineStore.h"

namespace Engine {
namespace {

class FilesTest : public testing::Test {
 protected:
  FilesTest() {
    // mkdtemp writes the final name over the six X's, so it needs a string it can change.
    std::string name = (std::filesystem::temp_directory_path() / "files-XXXXXX").string();
    folder = mkdtemp(name.data());
  }
  ~FilesTest() override { std::filesystem::remove_all(folder); }

  std::filesystem::path folder;
};

TEST_F(FilesTest, WritesWholeFilesInNewFolders) {
  const auto file = folder / "a" / "b.bin";
  // The length is given because the first byte is zero and would otherwise end the text.
  const std::string bytes("\0\xFF\n", 3);
  ASSERT_TRUE(WriteFile(file, bytes));
  EXPECT_EQ(ReadFile(file), bytes);
  ASSERT_TRUE(WriteFile(file, ""));
  EXPECT_EQ(ReadFile(file), "");
}

TEST_F(FilesTest, FailuresAreValues) {
  EXPECT_TRUE(ReadFile(folder / "none").error().IsMissing());
  EXPECT_FALSE(ReadFile(folder).error().IsMissing());
  ASSERT_TRUE(WriteFile(folder / "file", "12345"));
  EXPECT_FALSE(ReadFile(folder / "file", 4));
  // "file" is a regular file, so no folder of that name can be made for "below".
  EXPECT_FALSE(WriteFile(folder / "file" / "below", "x"));
  EXPECT_FALSE(WriteFile(folder, "x"));  // a folder can't be replaced, and nothing stays beside it
  EXPECT_FALSE(std::filesystem::exists(folder.string() + ".new"));
}

TEST_F(FilesTest, ACrashBeforeTheRenameLeavesTheOldFile) {
  const auto file = folder / "save";
  ASSERT_TRUE(WriteFile(file, "old"));
  ASSERT_TRUE(WriteFile(folder / "save.new", "half of the new o"));  // what such a crash leaves behind
  EXPECT_EQ(ReadFile(file), "old");
  // The leftover is longer than the new contents, so opening it must cut it to nothing first.
  ASSERT_TRUE(WriteFile(file, "new"));
  EXPECT_EQ(ReadFile(file), "new");
}

TEST_F(FilesTest, EngineStoreKeepsValuesAcrossRuns) {
  const auto file = folder / "prefs";
  {
    EngineStore store(file);
    EXPECT_EQ(store.Problem(), "");
    store.SetText("token", "a\"b");
    store.SetInt("count", -5);
    store.SetText("gone", "x");
    store.Delete("gone");
    EXPECT_TRUE(store.Flush());
    store.SetInt("count", 6);  // saved at the end of the scope
  }
  const EngineStore store(file);
  EXPECT_EQ(store.Text("token"), "a\"b");
  EXPECT_EQ(store.Int("count"), 6);
  // "token" holds a text, so reading it as a number gives the fallback.
  EXPECT_EQ(store.Int("token", 3), 3);
  EXPECT_EQ(store.Text("gone", "none"), "none");
  EXPECT_FALSE(store.Has("gone"));
}

TEST_F(FilesTest, AnUnreadableEngineStoreIsEmptyAndSaysWhy) {
  const auto file = folder / "prefs";
  // JSON that breaks off inside a text.
  ASSERT_TRUE(WriteFile(file, "{\"token\":\"a"));
  EngineStore store(file);
  EXPECT_NE(store.Problem().find("prefs"), std::string::npos);
  EXPECT_FALSE(store.Has("token"));
  store.SetInt("n", 1);
  // The first successful flush replaces the unreadable file, so the next store loads normally.
  EXPECT_TRUE(store.Flush());
  EXPECT_EQ(EngineStore(file).Int("n"), 1);
}

}  // namespace
}  // namespace Engine
