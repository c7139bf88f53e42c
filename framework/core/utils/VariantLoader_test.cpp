/*
 * Checks which bundles are loaded for a screen height and what happens when they are missing. The
 * demo scene turns the loaded bundles into texts, so the tests can read the outcome from the
 * screen.
 */
#include "framework/core/utils/VariantLoader.h"

#include <gtest/gtest.h>

#include "engine/data/Files.h"
#include "engine/ui/Widgets.h"
#include "testing/Stage.h"

namespace KvKit {
namespace {

void BuildDemo(Object& root) {
  const auto& bundles = System<VariantBundles>();
  for (const BundlePtr& bundle : {bundles.Sprites, bundles.Scenes})
    AddText(root, "Bundle", bundle ? bundle->Read("name").value() : "missing");
}

// The screen, the folder and the scene have to be set up before the loader is added, as its
// Started uses them. Loading takes several steps, so the stage runs until the demo scene is
// active.
void Load(Testing::Stage& stage, int screenHeight) {
  stage.ResizeScreen(540, screenHeight);
  System<VariantBundles>().BasePath = stage.DataFolder();
  System<Scenes>().Register("Demo", BuildDemo);
  System<Scenes>().CreateObject("Loader").Add<VariantLoader>();
  stage.PassUntil([] { return System<Scenes>().ActiveName() == "Demo"; });
}

TEST(VariantLoader, ChoosesTheSpritesByTheExactHeight) {
  // 960 and 2400 lie between and above the listed heights, and show that a taller screen doesn't
  // get "hd" by itself.
  for (const auto& [height, sprites] : {std::pair{900, "sprites.hd"},
                                        {960, "sprites.sd"},
                                        {1080, "sprites.hd"},
                                        {1200, "sprites.hd"},
                                        {2400, "sprites.sd"}}) {
    Testing::Stage stage;
    // Each bundle contains its own file name, so the text on the screen tells which file was read.
    for (const char* name : {"sprites.hd", "sprites.sd", "scenes"})
      ASSERT_TRUE(WriteFile(stage.DataFolder() / name, AssetBundle(AssetBundle::Contents{{"name", name}}).Encode()));
    Load(stage, height);
    EXPECT_EQ(stage.Texts(), (std::vector<std::string>{sprites, "scenes"})) << height;
  }
}

TEST(VariantLoader, LogsMissingBundlesAndStillOpensTheScene) {
  Testing::Stage stage;
  // Nothing was written to the data folder, so both loads fail. That Load returns at all shows
  // that the scene still opened.
  Load(stage, 1080);
  EXPECT_EQ(stage.Log(), (std::vector<std::string>{"load hd failed", "load scene failed"}));
}

}  // namespace
}  // namespace KvKit
