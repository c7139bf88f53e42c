/*
 * Exercises the log from the KvDebug calls through to the history, the rendered lines, the Added
 * event and the crash reports. Each test sets up its own stage, so records and settings don't
 * carry over between tests. Errors that a test provokes on purpose are announced with ExpectLog
 * beforehand. Some tests write to the engine's console directly, to cover messages that don't come
 * from KvDebug.
 */
#include <gtest/gtest.h>

#include "framework/core/logging/KvDebug.h"
#include "framework/core/logging/LogConfig.h"
#include "framework/core/logging/LogManagement.h"
#include "testing/Stage.h"
#include "vendors/backend/CrashReports.h"

namespace KvKit {
namespace {

TEST(Log, KeepsTheLatestThousandRecords) {
  Testing::Stage stage;
  // One more than the capacity, so record 1 is pushed out. The full stop in the text keeps "record
  // 2." from matching record 20 or 200.
  for (int i = 1; i <= 1001; ++i) KvDebug::Log(Format("record {0}.", i));
  const auto lines = KvDebug::GetLogHistory(2000);
  ASSERT_EQ(lines.size(), 1000);
  EXPECT_TRUE(lines.front().contains("record 2."));
  EXPECT_TRUE(lines.back().contains("record 1001."));
  EXPECT_TRUE(KvDebug::GetLogHistory(1).at(0).contains("record 1001."));
  EXPECT_TRUE(KvDebug::GetLogHistory(0).empty());
  KvDebug::ClearLogHistory();
  EXPECT_TRUE(KvDebug::GetLogHistory(5).empty());
}

TEST(Log, TakesTheEnginesMessagesInOnce) {
  Testing::Stage stage;
  // Logged before the listener is attached, so it isn't among the records counted below.
  KvDebug::LogInfo("first", "Shop", SourceTypes::Game);
  std::vector<std::pair<LogLevel, std::string>> added;
  auto listening = LogManagement::Instance().Added.Listen(
      [&](const LogRecord& record) { added.emplace_back(record.Level, record.Source + " " + record.Message); });
  KvDebug::LogWarning("own", "Shop");
  Engine::LogInfo("plain");
  Engine::LogWarning("odd");
  // Contains the marker of the log's own lines and is therefore not recorded, which leaves four of
  // the five messages.
  Engine::LogWarning("quoting KvLogs:own");
  stage.ExpectLog("thrown");
  LogException("test", std::make_exception_ptr(std::runtime_error("thrown")));
  ASSERT_EQ(added.size(), 4);
  EXPECT_EQ(added[0], std::pair(LogLevel::Warning, std::string("Shop own")));
  EXPECT_EQ(added[1], std::pair(LogLevel::Info, std::string("External plain")));
  EXPECT_EQ(added[2], std::pair(LogLevel::Warning, std::string("External odd")));
  EXPECT_EQ(added[3].first, LogLevel::Error);
}

TEST(Log, SurvivesAListenerThatFails) {
  Testing::Stage stage;
  auto listening =
      LogManagement::Instance().Added.Listen([](const LogRecord&) { throw std::runtime_error("no sink"); });
  stage.ExpectLog("no sink");
  KvDebug::Log("still here");
  // The second record is the exception, captured from the console while the first was being
  // announced. The listener isn't called for it, or it would throw again.
  EXPECT_EQ(KvDebug::GetLogHistory(5).size(), 2);
}

TEST(Log, ShowsWhatTheFilterLetsThrough) {
  Testing::Stage stage;
  // The hour 15 appears as 03 below, because hh in the date format is the 12-hour clock.
  stage.Runtime().Get<Clock>().SetUtcNow(DateTime(2024, 5, 1, 15, 4, 5, DateTimeKind::Utc));
  KvDebug::LogColor("ready", "#31ce3e", "App");
  KvDebug::LogWarning("low", "Shop", SourceTypes::Game);
  KvDebug::Log("quiet", "Shop", SourceTypes::Game);
  // The first line has the colour given in the call, the others those of Warning and Verbose. A
  // count of 9 is more than there is and simply gives all three.
  EXPECT_EQ(KvDebug::GetLogHistory(9), (std::vector<std::string>{
                                           "<color=#31ce3e>[03:04:05.000] [App]: ready</color>\n",
                                           "<color=#ffa500>[03:04:05.000] [Shop]: low</color>\n",
                                           "<color=#ffffff>[03:04:05.000] [Shop]: quiet</color>\n",
                                       }));

  LogConfig& config = LogConfig::Instance();
  const auto count = [] { return LogManagement::Instance().GetLogHistoryCount(); };
  // From here on the count follows the settings: Game lets "low" and "quiet" through, level
  // Warning leaves "low", and without Game the filter is empty and shows nothing. Adding All
  // brings back "low" alone, since "ready" is only Verbose.
  config.SetSourceTypeFilter({SourceTypes::Game});
  EXPECT_EQ(count(), 2);
  config.LevelOfLog = LogLevel::Warning;
  EXPECT_EQ(count(), 1);
  config.RemoveFromSourceTypeFilter({SourceTypes::Game});
  EXPECT_EQ(count(), 0);
  config.AddToSourceTypeFilter({SourceTypes::Ads, SourceTypes::All});
  EXPECT_EQ(count(), 1);
  EXPECT_FALSE(config.SetTemplate("{0} only"));
  // The message placeholder {2} isn't required, so this template is accepted and the line has only
  // source and time.
  EXPECT_TRUE(config.SetTemplate("{1}/{0}"));
  EXPECT_EQ(KvDebug::GetLogHistory(1).at(0), "<color=#ffa500>Shop/03:04:05.000</color>\n");
}

static Task<> FailNow() {
  throw std::runtime_error("thrown by a task");
  // Never reached, but it makes the function a coroutine. Without it, the exception would leave
  // the call itself instead of ending up in the task.
  co_return;
}

TEST(Log, ReportsErrorsAndUnhandledExceptionsAsCrashes) {
  Testing::Stage stage;
  KvDebug::RegisterLogHandler();
  // The second registration replaces the first; otherwise the reports below would be doubled.
  KvDebug::RegisterLogHandler();
  for (const char* expected : {"broken", "by a hook", "by a listener", "by a task"}) stage.ExpectLog(expected);
  KvDebug::LogError("broken");
  // Printed but not reported, which is why four expected log lines lead to three reports.
  LogException("test", std::make_exception_ptr(std::runtime_error("thrown by a hook")));
  Event<> event;
  const Subscription listener = event.Listen([] { throw std::runtime_error("thrown by a listener"); });
  event();
  // The task is dropped without being awaited, so nobody else could notice its exception.
  FailNow();
  stage.Pass(0.1);
  const auto& reports = System<Vendors::CrashReports>().Recorded();
  ASSERT_EQ(reports.size(), 3);
  // Reports take the text from the console, so it still has the marker in front.
  EXPECT_EQ(reports[0].Message, "KvLogs:broken");
  EXPECT_TRUE(reports[0].Stack.contains("Logging_test.cpp"));
  EXPECT_TRUE(reports[1].Message.ends_with("thrown by a listener"));
  EXPECT_TRUE(reports[1].Stack.contains("ReportsErrors")) << "who has subscribed: " << reports[1].Stack;
  EXPECT_TRUE(reports[2].Message.ends_with("thrown by a task"));
}

TEST(Log, CutsTheLoggingFramesOffACrashReport) {
  Testing::Stage stage;
  KvDebug::RegisterLogHandler();
  // In the first stack the deepest logging frame is KvDebug::LogError, so everything up to its
  // line goes, Other() included. The second has no such frame. In the third the logging frame is
  // the last line, with no line end after it, so the stack stays whole.
  for (const auto& [stack, reported] : std::initializer_list<std::pair<const char*, const char*>>{
           {"Engine::Console::Write()\nOther()\nKvKit::KvDebug::LogError()\nShop::Buy()\nmain()",
            "Shop::Buy()\nmain()"},
           {"Shop::Buy()\nmain()", "Shop::Buy()\nmain()"},
           {"Shop::Buy()\nEngine::LogError()", "Shop::Buy()\nEngine::LogError()"},
       }) {
    stage.ExpectLog("broken");
    System<Console>().Write(MessageType::Error, "broken", stack);
    EXPECT_EQ(System<Vendors::CrashReports>().Recorded().back().Stack, reported);
  }
}

}  // namespace
}  // namespace KvKit
