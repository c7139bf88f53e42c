/*
 * Checks how the build configuration is found, where its secrets come from, and how its debugLogs
 * switch affects logging. Each test points the assets at the stage's data folder and writes the
 * files before the configuration is first loaded.
 */
#include "framework/core/logging/BuildConfig.h"

#include <cstdlib>
#include <gtest/gtest.h>

#include "engine/assets/Assets.h"
#include "engine/data/Files.h"
#include "engine/data/Record.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/persistence/KvFile.h"
#include "testing/Stage.h"

namespace KvKit {
namespace {

// Gives the message of the failure, or an empty text when loading succeeds.
std::string FailureOfGet() {
  try {
    BuildConfig::Get();
  } catch (const std::runtime_error& error) {
    return error.what();
  }
  return "";
}

TEST(BuildConfig, IsTheOneFileOfTheBuild) {
  Testing::Stage stage;
  stage.Runtime().Provide<Assets>(stage.DataFolder());
  const auto files = stage.DataFolder() / "BuildConfig";
  EXPECT_EQ(FailureOfGet(), "Could not find any BuildConfig. Create a config asset at the resources folder.");
  // Store 2 is Amazon, as the enum counts from 0.
  ASSERT_TRUE(WriteFile(files / "One.json", R"({"store": 2, "attributionKey": "from the file", "iosAppId": "17"})"));
  ASSERT_TRUE(WriteFile(files / "Two.json", "{}"));
  // The second round shows that a failed load is tried again.
  for (int i = 0; i < 2; ++i)
    EXPECT_EQ(FailureOfGet(), "Multiple BuildConfig files found. Please remove exceeding configs.");
  std::filesystem::remove(files / "Two.json");

  // The variable is needed just for the first Get, which loads the value and keeps it.
  setenv("attributionKey", "from a setting", 1);
  const BuildConfig& config = BuildConfig::Get();
  unsetenv("attributionKey");
  EXPECT_EQ(config.StoreString(), "amazon");
  EXPECT_EQ(config.attributionKey, "from a setting");
  EXPECT_TRUE(config.ToString().contains(R"("iosAppId": "17")"));
  // Both possible values of the secret contain "from", so neither may appear.
  EXPECT_FALSE(config.ToString().contains("from"));
  EXPECT_EQ(KvFile::GetPersistentFilePath("pack.bin"), stage.DataFolder() / "amazon" / "pack.bin");
  EXPECT_TRUE(std::filesystem::is_directory(stage.DataFolder() / "amazon"));
}

TEST(BuildConfig, SaysWhetherLooseObjectsAreLogged) {
  for (const bool logs : {true, false}) {
    Testing::Stage stage;
    stage.Runtime().Provide<Assets>(stage.DataFolder());
    ASSERT_TRUE(WriteFile(stage.DataFolder() / "BuildConfig/Mine.json", JsonObject("debugLogs", logs)));
    KvDebug::Log(1, nullptr, "a");
    // The flag converts to 1 or 0, the expected number of lines.
    EXPECT_EQ(KvDebug::GetLogHistory(9).size(), logs);
    if (logs) EXPECT_TRUE(KvDebug::GetLogHistory(9).at(0).contains(": 1a<"));
  }
}

}  // namespace
}  // namespace KvKit
