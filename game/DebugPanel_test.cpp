#include <gtest/gtest.h>

#include "engine/assets/Assets.h"
#include "engine/data/Files.h"
#include "engine/ui/Input.h"
#include "engine/ui/Widget.h"
#include "framework/core/logging/KvDebug.h"
#include "game/Gavelon.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

TEST(DebugPanel, CoversNoControlOfTheLobbyAndSwitchesTheRemoteLogOn) {
  Testing::GameStage stage(Testing::StartAt::FirstFrame);
  stage.PlayToLobby();
  const Widget* button = stage.Find("DebugButton");
  ASSERT_TRUE(button);
  for (const Widget* widget : System<Scenes>().FindAll<Widget>())
    if (widget != button && widget->IsActive() && dynamic_cast<const ITapTarget*>(widget))
      EXPECT_TRUE(widget->ScreenBounds().Intersection(button->ScreenBounds()).IsEmpty()) << widget->GetObject().Name;
  EXPECT_EQ(stage.Http.Count("POST", "/v1/input/"), 0);

  KvDebug::ClearLogHistory();
  for (const char* control : {"DebugButton", "ConfigLogs", "Remote/Switch"}) stage.Tap(control);
  KvDebug::Log("Hello");
  stage.Pass(0.1);
  EXPECT_EQ(stage.Http.Count("POST", "/v1/input/"), 1);
}

TEST(DebugPanel, WithoutDebugToolsThereIsNoPanelAndNoPost) {
  Testing::GameStage stage(Testing::StartAt::FirstFrame);
  Testing::TemporaryFolder assets;
  std::filesystem::copy(Assets::FindFolder(), assets.Path(), std::filesystem::copy_options::recursive);
  std::filesystem::remove_all(assets.Path() / "BuildConfig");
  ASSERT_TRUE(WriteFile(assets.Path() / "BuildConfig/Release.json", R"({"debugTools": false})"));
  ASSERT_TRUE(WriteFile(assets.Path() / "DebugLogConfig.json", R"({"LogToLogIntake": true})"));
  stage.Runtime().Provide<Assets>(assets.Path());
  stage.PlayToLobby();
  KvDebug::Log("Hello");
  stage.Pass(0.1);
  EXPECT_FALSE(stage.Find("DebugButton"));
  EXPECT_EQ(stage.Http.Count("POST", "/v1/input/"), 0);
}

}  // namespace
}  // namespace Gavelon
