#include <gtest/gtest.h>

#include "engine/assets/Assets.h"
#include "engine/data/Files.h"
#include "engine/ui/Input.h"
#include "engine/ui/Toggle.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/logging/BuildConfig.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/logging/LogConfig.h"
#include "framework/services/login/IKvLogin.h"
#include "game/Gavelon.h"
#include "testing/GameStage.h"
#include "vendors/facebook/ScriptedFacebook.h"

namespace Gavelon {
namespace {

TEST(DebugPanel, CoversNoControlOfTheLobbyAndSwitchesTheRemoteLogOn) {
  Testing::GameStage stage(Testing::StartAt::FirstFrame);
  BuildConfig::EnableDebugging();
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

TEST(DebugPanel, KeepsItsSwitchesAndStaysHiddenOverARelaunch) {
  Testing::GameStage stage(Testing::StartAt::FirstFrame);
  BuildConfig::EnableDebugging();
  const auto relaunch = [&] {
    KvApp::Reset();
    stage.Pass(0.1);
    stage.PlayToLobby();
  };
  stage.PlayToLobby();
  for (const char* control : {"DebugButton", "ConfigLogs", "Remote/Switch", "Game/Switch", "CloseDebugPanel"})
    stage.Tap(control);
  relaunch();
  for (const char* control : {"DebugButton", "ConfigLogs"}) stage.Tap(control);
  EXPECT_TRUE(stage.Get<Toggle>("Remote/Switch").IsOn());
  EXPECT_FALSE(stage.Get<Toggle>("Game/Switch").IsOn());

  stage.Hold("DebugButton", 2.5);
  relaunch();
  EXPECT_FALSE(stage.Find("DebugButton"));
}

TEST(DebugPanel, TheRemoteLogGetsNeitherTheNameNorThePictureNorTheTokenOfALogin) {
  Testing::GameStage stage(Testing::StartAt::FirstFrame);
  BuildConfig::EnableDebugging();
  stage.PlayToLobby();
  auto& facebook = static_cast<Vendors::ScriptedFacebook&>(System<Vendors::IFacebook>());
  facebook.Player.PictureUrl = "https://faces.test/portrait";
  LogConfig::Instance().ShouldSendToLogIntake = true;
  ASSERT_TRUE(stage.Await(KvApp::Login().Login(Providers::Facebook)).Success);
  stage.Pass(1);

  std::string posted;
  for (const HttpRequest& request : stage.Http.Requests)
    if (request.Url.contains("/v1/input/")) posted += request.Body;
  EXPECT_TRUE(posted.contains("kv_facebook_login"));
  for (const std::string& hidden : {facebook.Player.Name, facebook.Player.PictureUrl, facebook.CurrentToken()->Text,
                                    stage.Await(KvApp::Auth().GetGameIdToken(Providers::Backend)).Token})
    EXPECT_FALSE(posted.contains(hidden)) << hidden;
}

TEST(DebugPanel, WithoutDebugToolsThereIsNoPanelAndNoPost) {
  Testing::GameStage stage(Testing::StartAt::FirstFrame);
  Testing::TemporaryFolder assets;
  std::filesystem::copy(Assets::FindFolder(), assets.Path(), std::filesystem::copy_options::recursive);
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
