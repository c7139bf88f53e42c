/*
 * Drives the debug panel as a user would, by tapping, holding and pressing back on a staged app,
 * then reads the texts on the screen, the log and the shared systems. CreatePanel brings the panel
 * up and empties the history, and Shown and ShownAfter return the visible messages, newest first.
 * Tests that need their own configuration call UseAssets before CreatePanel, because the build
 * configuration is kept once it has been read. The last tests cover DebugStopWatch and DebugStack,
 * which need no panel.
 */
#include "framework/core/debug/KvDebugUI.h"

#include <algorithm>
#include <gtest/gtest.h>

#include "engine/assets/Assets.h"
#include "engine/data/Files.h"
#include "framework/core/debug/DebugStack.h"
#include "framework/core/debug/DebugStopWatch.h"
#include "framework/core/debug/KvDebugTools.h"
#include "framework/core/debug/KvDebugUILogs.h"
#include "framework/core/logging/BuildConfig.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/logging/LogConfig.h"
#include "framework/core/ui/KvBackKeyManager.h"
#include "framework/core/ui/KvInstanceManager.h"
#include "testing/Stage.h"

namespace KvKit {
namespace {

using Lines = std::vector<std::string>;

// GoogleTest builds a new fixture for each test, so each test gets its own stage.
class DebugPanelTest : public testing::Test {
 protected:
  void CreatePanel() {
    BuildConfig::EnableDebugging();
    KvDebugTools::InstantiateKvCanvas(System<KvInstanceManager>());
    // Gives the panel time to start. Clearing the history afterwards drops the lines of the
    // start-up, so the tests can compare the shown lines exactly.
    stage.Pass(0.1);
    KvDebug::ClearLogHistory();
  }

  // A failed ASSERT leaves this helper but not the test that called it.
  void UseAssets(std::string_view buildConfig, std::string_view debugLogConfig = "") {
    stage.Runtime().Provide<Assets>(stage.DataFolder());
    ASSERT_TRUE(WriteFile(stage.DataFolder() / "BuildConfig/Test.json", buildConfig));
    if (!debugLogConfig.empty()) ASSERT_TRUE(WriteFile(stage.DataFolder() / "DebugLogConfig.json", debugLogConfig));
  }

  // The messages in the log view, from the top.
  Lines Shown() {
    // The panel redraws in Update, so time has to pass before its rows can be read.
    stage.Pass(0.1);
    Lines messages;
    for (const std::string& text : stage.Texts())
      if (text.starts_with('[')) messages.push_back(text.substr(text.find("]: ") + 3));
    return messages;
  }

  // Goes by way of the settings view, so it also checks that a changed filter is applied when the
  // log is shown again.
  Lines ShownAfter(std::initializer_list<const char*> settings) {
    stage.Tap("ConfigLogs");
    for (const char* setting : settings) stage.Tap(setting);
    stage.Tap("ShowLogs");
    return Shown();
  }

  bool IsLogged(std::string_view text) const {
    return std::ranges::any_of(stage.Log(), [&](const std::string& line) { return line.contains(text); });
  }

  Testing::Stage stage;
};

TEST_F(DebugPanelTest, OpensOverEverySceneAndFollowsTheLatestLines) {
  CreatePanel();
  // The second call must not add another panel, as the count below checks.
  CreatePanel();
  EXPECT_EQ(System<Scenes>().FindAll<KvDebugUI>().size(), 1);
  // This scene is in the system layer, and the button has to stay within reach above it.
  System<Scenes>().Register("Error", [](Object& root) { AddPopup(root, "Offline"); }, Layer::System);
  stage.Open("Error");
  std::vector<bool> announced;
  const auto listening = KvDebugUILogs::DebugUILogsStatusEvent().Listen(
      [&](KvDebugUILogs&, DebugUIEventArgs view) { announced.push_back(view.IsEnabled); });

  // Logged while the view is closed, so it shows that opening the panel catches up.
  KvDebug::Log("before");
  stage.Tap("DebugButton");
  KvDebug::Log("after");
  EXPECT_EQ(Shown(), (Lines{"after", "before"}));
  for (int i = 1; i <= 250; ++i) KvDebug::Log(Format("line {0}", i));
  EXPECT_EQ(Shown().at(0), "line 250");
  EXPECT_TRUE(stage.Get<Label>("Log0").Text().contains("line 51<"));

  stage.Tap("ClearLogs");
  KvDebug::Log("fresh");
  EXPECT_EQ(Shown(), Lines{"fresh"});
  int presses = 0;
  // Stands for a screen behind the panel. While the panel is open, the first back press closes it
  // and must not get here; once the panel is closed, the next press must.
  const Subscription behind = KvBackKeyManager::Instance().RegisterRecurringBackKeyEvent([&] { ++presses; });
  stage.PressBack();
  EXPECT_EQ(stage.Texts(), Lines{"Offline"});
  EXPECT_EQ(announced, (std::vector{true, false}));
  EXPECT_EQ(presses, 0);
  for (const char* button : {"DebugButton", "CloseDebugPanel"}) stage.Tap(button);
  stage.PressBack();
  EXPECT_EQ(presses, 1);
}

TEST_F(DebugPanelTest, FiltersByLevel) {
  CreatePanel();
  KvDebug::LogInfo("plain");
  KvDebug::LogWarning("odd");
  stage.Tap("DebugButton");
  // "plain" is hidden here but returns below at level Info, so the filter works on what is shown
  // and doesn't delete history.
  EXPECT_EQ(ShownAfter({"Warning"}), Lines{"odd"});
  stage.Tap("ConfigLogs");
  EXPECT_EQ(stage.Get<Button>("Info").Colors.Normal, Theme::Hex(0xA0A0A0));
  EXPECT_EQ(stage.Get<Button>("Warning").Colors.Normal, Theme::Hex(0xFFE455));
  EXPECT_EQ(ShownAfter({"Info"}), (Lines{"odd", "plain"}));
}

TEST_F(DebugPanelTest, FiltersBySource) {
  CreatePanel();
  for (const SourceTypes type : {SourceTypes::Ads, SourceTypes::Game, SourceTypes::Build})
    KvDebug::Log(EnumName(type), "", type);
  // Newest first, the reverse of the order in which they were logged.
  const Lines all{"Build", "Game", "Ads"};
  const Toggle& allToggle = *System<Scenes>().FindFirst<KvDebugUI>()->togSrcTypeAll;
  stage.Tap("DebugButton");
  // "All" starts on, so this tap switches it off and the log is empty, although the single toggles
  // are still on.
  EXPECT_EQ(ShownAfter({"All/Switch"}), Lines{});
  // "All" goes on again, then Game goes off, which must also switch "All" off.
  EXPECT_EQ(ShownAfter({"All/Switch", "Game/Switch"}), (Lines{"Build", "Ads"}));
  EXPECT_FALSE(allToggle.IsOn());
  // Game was the one source off, so switching it on completes the set and the filter goes back to
  // All.
  EXPECT_EQ(ShownAfter({"Game/Switch"}), all);
  EXPECT_EQ(LogConfig::Instance().SourceTypeFilter(), std::vector{SourceTypes::All});
  EXPECT_EQ(ShownAfter({"Game/Switch", "Ads/Switch"}), Lines{"Build"});
  EXPECT_EQ(ShownAfter({"All/Switch"}), all);
  EXPECT_TRUE(allToggle.IsOn());
}

TEST_F(DebugPanelTest, ShowsOneViewAtATimeAndTheFrameRate) {
  // One text is set before the panel exists and the other after, to cover both the stored text and
  // the direct update. The tag in this one must be shown as written.
  KvDebugUI::SetAdsConfig("raw <b>ads");
  CreatePanel();
  KvDebugUI::SetAdsParsedConfig("parsed networks");
  stage.Tap("DebugButton");
  const std::pair<const char*, const char*> views[] = {{"ShowBuildInfo", R"("debugTools": true)"},
                                                       {"ShowAdsConfig", "raw <b>ads"},
                                                       {"ShowAdsConfigParsed", "parsed networks"}};
  for (const auto& [tab, shown] : views) {
    stage.Tap(tab);
    // A text may be on the screen under its own tab alone, which proves that the other views are
    // hidden.
    for (const auto& [other, text] : views) EXPECT_EQ(stage.Has(text), other == tab) << tab << ": " << text;
  }
  // 3 seconds in steps of 0.02 are 150 frames, enough for the smoothed frame time to climb from 0
  // to 20 ms, or 50 fps.
  stage.Pass(3, 0.02);
  EXPECT_EQ(stage.TextOf("Fps"), "50 fps (20.0 ms)");
  EXPECT_TRUE(stage.TextOf("Memory").ends_with(" Mb"));
}

TEST_F(DebugPanelTest, TakesItsCornerAndTheRemoteSwitchFromItsConfiguration) {
  UseAssets("{}", R"({"AnchorPosition": "BottomRight", "LogToLogIntake": true})");
  CreatePanel();
  EXPECT_EQ(stage.Find("DebugButton")->Bounds().Right(), Display::Width);
  // The bottom edge is at 0, so y grows upwards.
  EXPECT_EQ(stage.Find("DebugButton")->Bounds().y, 0);
  EXPECT_TRUE(LogConfig::Instance().ShouldSendToLogIntake);
  stage.Tap("DebugButton");
  // The switch starts on, as the file says, so one tap turns it off.
  ShownAfter({"Remote/Switch"});
  EXPECT_FALSE(LogConfig::Instance().ShouldSendToLogIntake);
}

TEST_F(DebugPanelTest, WarnsWithoutItsConfiguration) {
  UseAssets("{}");
  CreatePanel();
  EXPECT_TRUE(IsLogged("No DebugLog configs were set for this project."));
  // Without the file the button falls back to the left edge.
  EXPECT_EQ(stage.Find("DebugButton")->Bounds().x, 0);
  EXPECT_FALSE(LogConfig::Instance().ShouldSendToLogIntake);
}

TEST_F(DebugPanelTest, CrashesOnlyAfterALongHold) {
  CreatePanel();
  stage.Tap("DebugButton");
  std::vector<float> fill;
  const auto listening = stage.Get<Slider>("Crash/Fill").Changed.Listen([&](float value) { fill.push_back(value); });
  stage.Hold("Crash", 2.9);
  EXPECT_EQ(Shown(), Lines{"Crash button released."});
  ASSERT_FALSE(fill.empty());
  // The bar is set once a frame, so its peak may fall a little short of 2.9 / 3, about 0.967. The
  // release then empties it.
  EXPECT_NEAR(std::ranges::max(fill), 2.9 / 3, 0.02);
  EXPECT_EQ(fill.back(), 0);
  EXPECT_FALSE(System<PlatformInfo>().WantsToCrash);
  stage.Hold("Crash", 3.1);
  EXPECT_TRUE(IsLogged("Triggering forced crash."));
  EXPECT_TRUE(System<PlatformInfo>().WantsToCrash);
}

TEST_F(DebugPanelTest, ALongHoldHidesItForTheRestOfTheRunEvenOverMidnight) {
  CreatePanel();
  stage.Hold("DebugButton", 1.9);
  stage.Tap("CloseDebugPanel");
  Clock& clock = System<Clock>();
  // Moves the clock to one second before local midnight: at 15:00 it adds 24 hours, less 15 hours
  // and 1 second, which gives 23:59:59. The next hold then crosses into a new day.
  clock.SetUtcNow(clock.UtcNow() + TimeSpan::FromHours(24) - (clock.LocalNow() - clock.LocalNow().Date()) -
                  TimeSpan::FromSeconds(1));
  stage.Hold("DebugButton", 2.5);
  // The hidden panel still counts as existing, so this call must not bring up a new one.
  CreatePanel();
  EXPECT_FALSE(stage.Find("DebugButton"));
  EXPECT_FALSE(stage.Find("DebugPanel"));
}

TEST_F(DebugPanelTest, EachStopWatchHasItsOwnStart) {
  UseAssets(R"({"debugStopwatch": true})");
  const DebugStopWatch outer("outer", SourceTypes::Game);
  stage.Runtime().Frame(2);
  const DebugStopWatch inner("inner", SourceTypes::Game);
  // Setting the clock back must not affect the timers: inner still measures 0.5 seconds, and outer
  // 2 + 0.5.
  System<Clock>().SetUtcNow(System<Clock>().UtcNow() - TimeSpan::FromHours(5));
  stage.Runtime().Frame(0.5);
  inner.FinishTimer();
  outer.FinishTimer();
  EXPECT_EQ(stage.Log(), (Lines{"KvLogs:timer inner total time: 00:00:00.5000000",
                                "KvLogs:timer outer total time: 00:00:02.5000000"}));
}

TEST_F(DebugPanelTest, AStopWatchIsSilentUnlessTheBuildEnablesIt) {
  DebugStopWatch("login", SourceTypes::Game).FinishTimer();
  EXPECT_FALSE(IsLogged("timer"));
}

TEST_F(DebugPanelTest, WritesAStackFromTheTopDown) {
  // The last element of the list is the top of the stack, so 3 is written first.
  DebugStack(std::stack<int>({1, 2, 3}), "screens");
  EXPECT_EQ(stage.Log(), Lines{"screens\n3\n2\n1\n"});
}

}  // namespace
}  // namespace KvKit
