/*
 * Checks the helpers of this folder by their results, their log output and the files they leave
 * behind. Tests that need systems create a Runtime or a Stage first, since the static functions
 * look their systems up there. Time moves only when a test passes frames, which lets the
 * connection test control when a probe ends and when the next one may start.
 */
#include "framework/core/utils/Utils.h"

#include <gtest/gtest.h>
#include <map>

#include "engine/assets/Assets.h"
#include "engine/core/Runtime.h"
#include "engine/core/Scenes.h"
#include "engine/data/Files.h"
#include "engine/net/InProcessHttp.h"
#include "engine/ui/Camera.h"
#include "engine/ui/Display.h"
#include "engine/ui/Label.h"
#include "framework/core/utils/AppFiles.h"
#include "framework/core/utils/KvI18n.h"
#include "framework/core/utils/MathExtensions.h"
#include "framework/core/utils/Paths.h"
#include "framework/core/utils/WeightedRandom.h"
#include "testing/Stage.h"

namespace KvKit {
namespace {

TEST(Utils, TheConnectionIsTriedInTheBackground) {
  Runtime runtime;
  int status = 500;
  auto& http =
      runtime.Provide<IHttp, InProcessHttp>([&](const HttpRequest&) { return HttpResponse{.Status = status}; });
  // Twelve frames of 0.1 seconds make 1.2 seconds. That is enough for a request to finish and for
  // the wait of one second to run out.
  const auto pass = [&] {
    for (int i = 0; i < 12; ++i) runtime.Frame(0.1);
  };

  for (int i = 0; i < 3; ++i) EXPECT_TRUE(Utils::CheckInternetConnection()) << "what the device believes";
  pass();
  EXPECT_EQ(http.Requests.size(), 1u) << "once a second at most";

  // 299 and 300 lie on the two sides of the upper limit for success. Each check returns what the
  // previous probe found and starts the next, so the results lag by one step: false from 500, true
  // from 299, then false from 300.
  status = 299;
  EXPECT_FALSE(Utils::CheckInternetConnection()) << "the result of the last check";
  pass();
  status = 300;
  EXPECT_TRUE(Utils::CheckInternetConnection());
  pass();
  EXPECT_FALSE(Utils::CheckInternetConnection());
}

// The rows cover mixed case, a single word, an empty part between underscores, letters of more
// than one byte, and an empty text.
TEST(Utils, CamelCase) {
  for (const auto& [snake, camel] : std::map<std::string, std::string>{
           {"HELLO_big_WORLD", "helloBigWorld"}, {"one", "one"}, {"a__b", "aB"}, {"ça_état", "çaÉtat"}, {"", ""}})
    EXPECT_EQ(Utils::SnakeToCamelCase(snake), camel);
}

TEST(Utils, CommandLineArguments) {
  Testing::Stage stage;
  System<CommandLine>().Arguments = {"--mute", "--port", "8080", "--last"};
  EXPECT_TRUE(Utils::GetCmdFlag("--mute"));
  EXPECT_FALSE(Utils::GetCmdFlag("--loud"));
  EXPECT_EQ(Utils::GetCmdArg("--port", "80"), "8080");
  // The search stops at the match, so the value 8080 isn't printed.
  EXPECT_EQ(stage.Log(), (std::vector<std::string>{"args[0] --mute", "args[1] --port"}));
  // The name is found here, but no argument follows it, so the call counts as a failure.
  stage.ExpectLog("Error getting cmd arg --last");
  EXPECT_EQ(Utils::GetCmdArg("--last", "none"), "none");
}

TEST(Utils, TheCameraBoundsFollowTheScreensShape) {
  Testing::Stage stage;
  stage.ExpectLog("Camera is not orthographic!");
  EXPECT_EQ(Utils::GetCameraExtents(), Vector2());
  System<Scenes>().CreateObject("Camera").Add<Camera>().OrthographicSize = 8;
  // Half the height is 8, and 4.5 is 8 times 9/16, the shape of the stage's screen at this point.
  EXPECT_EQ(Utils::GetCameraBoundsMax(), (Vector2{4.5f, 8}));
  System<Display>().FitToWindow({500, 1000});
  EXPECT_EQ(Utils::GetCameraBoundsMin(), (Vector2{-4, -8}));
}

TEST(Utils, DebugLogPrintsValues) {
  Testing::Stage stage;
  Utils::DebugLog("size", 2.5, true);
  Utils::DebugLog("a message");
  Utils::DebugLog(7);
  // The message that stands alone leaves no line, while the single number does. Each value brings
  // its own blank, even the last one.
  EXPECT_EQ(stage.Log(), (std::vector<std::string>{"size 2.5 True ", "7 "}));
}

TEST(MathExtensions, TheToleranceIsRelative) {
  EXPECT_TRUE(Approximately(0.1 + 0.2, 0.3));
  // At 1e9 the tolerance is about 1000, so a difference of 900 passes and one of 1100 doesn't.
  EXPECT_TRUE(Approximately(-1e9, -1e9 - 900));
  EXPECT_FALSE(Approximately(1e9, 1e9 + 1100));
  // The relative tolerance is 0 here, and no difference is less than 0. The tiny lower limit is
  // what makes two zeros equal.
  EXPECT_TRUE(Approximately(0.0f, 0.0f));
  // A millionth of 1e-30 is 1e-36, far less than the difference of 1e-30.
  EXPECT_FALSE(Approximately(0.0f, 1e-30f));
}

TEST(AppFiles, ACopyOfTheDefaultIsKeptUntilItIsRestored) {
  Testing::Stage stage;
  const auto shipped = stage.DataFolder() / "app/assets/texts/rules", copy = stage.DataFolder() / "texts/rules";
  stage.Runtime().Provide<Assets>(stage.DataFolder() / "app/assets");
  // The leading slash must not lead out of the base folder; MergePath drops it before joining.
  const auto read = [] { return ReadCachedTextFile("/texts/rules", BaseFolder::StreamingAssets); };
  const auto restore = [&] {
    return stage.Await(RestoreFileFromDefault("assets/texts/rules", "texts/rules", BaseFolder::DataPath));
  };

  EXPECT_FALSE(read());
  EXPECT_FALSE(exists(copy)) << "an empty copy would hide the default for good";
  ASSERT_TRUE(WriteFile(shipped, "first"));
  EXPECT_EQ(read().value(), "first");
  ASSERT_TRUE(WriteFile(shipped, "second"));
  // The copy from the first read now exists, so a changed default goes unnoticed until the file is
  // restored.
  EXPECT_EQ(read().value(), "first");
  EXPECT_TRUE(restore());
  EXPECT_EQ(read().value(), "second");

  remove(shipped);
  // The source is read before the target is opened, so the failed restore leaves "second" in
  // place.
  EXPECT_FALSE(restore());
  EXPECT_EQ(read().value(), "second");
}

TEST(KvI18n, TranslatesTheLabelsOfItsScene) {
  const auto folder = std::filesystem::path(testing::TempDir()) / "i18n";
  ASSERT_TRUE(WriteFile(folder / "Strings/fr/Strings.json", R"({"Greeting": "Bonjour"})"));
  Runtime runtime;
  runtime.Provide<Assets>(folder);
  // No table has been created yet, so the key comes back.
  EXPECT_EQ(KvI18n::GetText("Greeting"), "Greeting");

  const Template page{"Page", [](Object& root) {
                        root.Add<Label>().SetText("Greeting");
                        root.Add<KvI18nTextTranslator>();
                        // The table is added last and on a child object. The label is translated
                        // only if Created has run for it before the translator is enabled.
                        root.AddChild("Texts").Add<KvI18n>("fr");
                      }};
  EXPECT_EQ(Instantiate(page).Get<Label>()->Text(), "Bonjour");
  EXPECT_EQ(KvI18n::GetText("Farewell"), "Farewell");
}

TEST(WeightedRandom, DrawsByWeight) {
  // The weights add up to 4. A draw of 0 falls to "rare" and 1 to 3 fall to "common", while
  // "never" can't be chosen because no draw is less than its weight of 0.
  WeightedRandom<std::string> chest({{"never", 0}, {"rare", 1}, {"common", 3}});
  std::map<std::string, int> drawn;
  for (std::uint64_t seed = 0; seed < 4000; ++seed) {
    EXPECT_EQ(chest.GetItem(seed), chest.GetItem(seed));
    ++drawn[*chest.GetItem(seed)];
  }
  EXPECT_EQ(drawn.count("never"), 0u);
  // A quarter of 4000 draws is 1000. The seeds are fixed, so the count is the same in each run,
  // and the margin allows for an uneven spread.
  EXPECT_NEAR(drawn["rare"], 1000, 200);
  EXPECT_EQ(WeightedRandom<int>({{7, 0}}).GetItem(), std::nullopt);
}

TEST(Paths, WhatIsUnderADirectory) {
  struct Case {
    const char* file;
    const char* directory;
    const char* relative;  // nothing: it isn't under it
  };
  // The rows include the directory itself, a trailing separator, "..", a sibling whose name begins
  // with the same letters, the parent, and relative paths.
  for (const Case& row : {Case{"/data/app/saves/one", "/data/app", "saves/one"},
                          {"/data/app/one", "/data/app/", "one"},
                          {"/data/app", "/data/app", "."},
                          {"/data/app/x/../one", "/data/app", "one"},
                          {"/data/app2/one", "/data/app", nullptr},
                          {"/data/app/../one", "/data/app", nullptr},
                          {"/data", "/data/app", nullptr},
                          {"one", ".", "one"}}) {
    EXPECT_EQ(IsUnderDirectory(row.file, row.directory), row.relative != nullptr) << row.file;
    if (row.relative)
      EXPECT_EQ(MakeRelativeTo(row.file, row.directory), row.relative);
    else
      EXPECT_THROW(MakeRelativeTo(row.file, row.directory), std::invalid_argument);
  }
}

}  // namespace
}  // namespace KvKit
