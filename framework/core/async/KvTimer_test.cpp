#include "framework/core/async/KvTimer.h"

#include <gtest/gtest.h>
#include <stdexcept>
#include <vector>

#include "engine/core/Clock.h"
#include "engine/core/Console.h"
#include "engine/core/Runtime.h"
#include "testing/Stage.h"

namespace KvKit {
namespace {

class KvTimerTest : public testing::Test {
 protected:
  KvTimerTest() {
    System<Console>().quiet = true;
    console = System<Console>().Written.Listen([this](const ConsoleMessage& message) {
      errors += message.type == MessageType::Error || message.type == MessageType::Exception;
    });
  }
  void Pass(int seconds) {
    for (int i = 0; i < seconds * 4; ++i) runtime.Frame(0.25);
  }
  auto Count() {
    return [this] { ++calls; };
  }

  Runtime runtime;
  Subscription console;
  int calls = 0;
  int errors = 0;
};

TEST_F(KvTimerTest, CallsBackAfterEachCountdown) {
  struct Case {
    double seconds;
    int repetitions;
    int callsInTheFirstFrame;
    int callsIn10Seconds;
  };
  for (const Case& row :
       {Case{2, 1, 0, 1}, {2, 3, 0, 3}, {3, -1, 0, 3}, {2, 0, 0, 0}, {0, 1, 1, 1}, {0, 3, 3, 3}, {2, -2, 0, 0}}) {
    calls = 0;
    auto watch = KvTimer::RunWithDelay(row.seconds, Count(), row.repetitions);
    EXPECT_EQ(calls, 0) << "it called back inside the call";
    runtime.Frame(0.25);
    EXPECT_EQ(calls, row.callsInTheFirstFrame) << row.seconds << " s, " << row.repetitions << " times";
    Pass(10);
    EXPECT_EQ(calls, row.callsIn10Seconds) << row.seconds << " s, " << row.repetitions << " times";
    EXPECT_EQ(watch->IsActive(), row.repetitions == KvStopWatch::Endless);
    if (watch->IsActive()) watch->Kill();
  }
  EXPECT_EQ(errors, 0);
}

TEST_F(KvTimerTest, CountsRealTimeAndRestsWhilePaused) {
  System<Clock>().SetScale(0);
  auto watch = KvTimer::RunWithDelay(4, Count());
  Pass(2);
  watch->Pause();
  Pass(10);
  EXPECT_EQ(calls, 0);
  EXPECT_NEAR(watch->Progression(), 0.5, 0.1);
  watch->Resume();
  Pass(3);
  EXPECT_EQ(calls, 1);
}

TEST_F(KvTimerTest, EndsWithItsHost) {
  struct Screen : Owner {};
  {
    Screen screen;
    KvTimer::RunWithDelay(screen, 1, Count());
    KvTimer::RunWhenCondition(screen, [] { return true; }, Count());
  }
  Pass(2);
  EXPECT_EQ(calls, 0);
}

TEST_F(KvTimerTest, ACallbackMayStopOrRestartItsTimer) {
  std::shared_ptr<KvStopWatch> watch;
  watch = KvTimer::RunWithDelay(
      1,
      [&] {
        watch->Kill();
        if (++calls < 3) watch->Start();
      },
      KvStopWatch::Endless);
  Pass(10);
  EXPECT_EQ(calls, 3);
  EXPECT_FALSE(watch->IsActive());

  calls = 0;
  watch = KvTimer::RunWithDelay(0, [&] {
    ++calls;
    watch->Stop();
    watch->Start();
  });
  Pass(1);
  EXPECT_EQ(calls, 4) << "once in each frame";
}

TEST_F(KvTimerTest, MisuseIsLoggedAndChangesNothing) {
  auto timer = KvTimer::CreateTimer(1, Count());
  EXPECT_FALSE(timer->IsActive());
  timer->Pause();
  timer->Stop();
  EXPECT_EQ(errors, 2);
  timer->Start();
  timer->Start();
  EXPECT_EQ(errors, 3);
  KvTimer::CreateTimer(0, Count())->Start();  // it would never leave its frame
  EXPECT_EQ(errors, 4);
  Pass(2);
  EXPECT_GE(calls, 1);

  KvTimer::RunWithDelay(0, [] { throw std::runtime_error("broken"); });
  KvTimer::RunWithDelay(0, nullptr);  // a countdown that only IsActive() tells of
  Pass(1);
  EXPECT_EQ(errors, 5);
}

TEST_F(KvTimerTest, AConditionCallsBackOnce) {
  bool holds = false;
  KvTimer::RunWhenCondition([&] { return holds; }, Count());
  Pass(1);
  EXPECT_EQ(calls, 0);
  holds = true;
  Pass(1);
  EXPECT_EQ(calls, 1);

  KvTimer::RunWhenConditionOrTimeout([] { return false; }, Count(), 5);
  Pass(4);
  EXPECT_EQ(calls, 1);
  Pass(2);
  EXPECT_EQ(calls, 2);
}

TEST(KvConditionWatcher, DoesNotStartWithoutAConditionOrACallback) {
  Testing::Stage stage;
  stage.ExpectLog("null condition");
  EXPECT_FALSE(KvTimer::RunWhenCondition(nullptr, [] {})->IsActive());
  stage.ExpectLog("null callback");
  EXPECT_FALSE(KvTimer::RunWhenCondition([] { return true; }, nullptr)->IsActive());
  stage.Pass(0.1);
}

}  // namespace
}  // namespace KvKit
