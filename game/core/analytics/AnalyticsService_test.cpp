/*
 * Checks what the analytics classes send, mostly by reading the records in the backend's sink as
 * one text. TakeReceived() also empties the sink, so tests call it first to drop what came before
 * and again to read what their own steps caused. Tests of a game start build a new service on a
 * clock that has been moved forward; those of loading times and screens use the registered
 * service, which keeps its state between calls. The memory test reads the stage's list of events
 * instead.
 */
#include "game/core/analytics/AnalyticsService.h"

#include <fmt/ranges.h>
#include <gtest/gtest.h>

#include "engine/core/AppEvents.h"
#include "engine/core/Clock.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "game/core/analytics/MemoryAnalytics.h"
#include "game/core/constants/AnalyticsConstants.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/progression/Career.h"
#include "testing/GameStage.h"
#include "vendors/analytics/AnalyticsSink.h"

namespace Gavelon {
namespace {

// GoogleTest builds a new fixture for each test, so no two tests share a stage object.
struct AnalyticsServiceTest : testing::Test {
  Testing::GameStage stage;

  // What the hosted backend has received since the last call: "name value", separated by commas.
  std::string TakeReceived() {
    auto& backend = stage.Runtime().Get<Vendors::AnalyticsSinks>().Backend;
    std::vector<std::string> texts;
    for (const Vendors::AnalyticsRecord& record : backend.Records()) {
      texts.push_back(record.Name);
      // Only the values are written, not their keys. They have different types, so a generic
      // visitor formats each of them.
      for (const auto& [key, value] : record.Values)
        texts.back() += " " + std::visit([](const auto& known) { return Format("{0}", known); }, value);
    }
    backend.Clear();
    return fmt::format("{}", fmt::join(texts, ", "));
  }

  // A start of the game, some days later.
  std::string StartAfter(double days) {
    TakeReceived();
    auto& clock = System<Clock>();
    clock.SetUtcNow(clock.UtcNow() + TimeSpan::FromDays(days));
    // The service lives only until the return, since its constructor does the work under test.
    // What must last from one start to the next is in the player prefs.
    AnalyticsService service(stage.GetService<CurrencyModel>(), CareerOf);
    return TakeReceived();
  }
};

TEST_F(AnalyticsServiceTest, CountsTheDaysOnWhichTheGameIsPlayed) {
  // Both entries must go: if the last day were still today, the first start would send nothing.
  KvPlayerPrefs::DeleteValue("NUMBER_OF_DAYS_PLAYED");
  KvPlayerPrefs::DeleteValue("LAST_DAY_PLAYED");
  EXPECT_EQ(StartAfter(0), "days_played 1");
  // Holds only while the quarter of a day stays within the same UTC date, so it depends on the
  // time at which the stage's clock starts.
  EXPECT_EQ(StartAfter(0.25), "");
  EXPECT_EQ(StartAfter(7), "days_played 2");
}

TEST_F(AnalyticsServiceTest, KnowsTheExperimentsOfThePlayer) {
  stage.RemoteValues = {{"experiment_1", "A"},
                        {"experiment_2", "empty"},
                        {"experiment_3", R"("empty")"},  // as the app's own default reads
                        {"experiment_4", "B"}};
  // The text has no days_played, which requires that today was already counted before this start.
  EXPECT_EQ(StartAfter(0), "experiment_1 A, experiment_4 B");
}

TEST_F(AnalyticsServiceTest, FollowsTheBalances) {
  stage.LoadConfiguration();
  TakeReceived();
  stage.GetService<CurrencyModel>().Put(SerializedCurrencies{.trophies = 7,
                                                             .softCurrency = 100,
                                                             .hardCurrency = 20,
                                                             .rank = 2,
                                                             .cities = {"City02", "City01"},
                                                             .calculatorPower = 3,
                                                             .stopPower = 4,
                                                             .energy = 5});
  // The text is read right after Put(), so the whole update must finish within that call. The
  // properties are expected in the order of the SetProperty() calls, so reordering those breaks
  // this test.
  EXPECT_EQ(TakeReceived(),
            "current_level 3, current_xp 7, next_level_xp_total 100, max_arena_unlocked City02, "
            "current_wallet_sc 100, current_wallet_hc 20, current_wallet_energy 5, "
            "calculator_wallet 3, bidboom_wallet 4");
}

TEST_F(AnalyticsServiceTest, ReportsTheLoadingTimeOnce) {
  auto& service = GameServices::GetService<AnalyticsService>();
  service.StartRouterFlow();
  stage.Pass(2);
  EXPECT_NEAR(service.TimeSinceConnectionStart(), 2, 0.02);
  TakeReceived();
  service.LogLoadToReconnect();
  service.LogLoadToHub();
  // Only the first of the two reports arrives. The expected time goes through float because the
  // service sends a float; the exact double could print other digits.
  EXPECT_EQ(TakeReceived(),
            Format("time_to_load_game {0} reconnect", double(static_cast<float>(System<Clock>().RealTime()))));
}

TEST_F(AnalyticsServiceTest, RemembersThreeScreens) {
  auto& service = GameServices::GetService<AnalyticsService>();
  for (const char* screen : {"Auction", ScreenAnalyticConstants::LobbyScreen, ScreenAnalyticConstants::StoreScreen}) {
    TakeReceived();
    service.UpdateCurrentScreen(screen);
  }
  // The loop empties the sink before each update, so only the records of the third one are left.
  EXPECT_EQ(TakeReceived(),
            "screen_current Store, screen_previous1 Lobby, screen_previous2 Auction, screen_view Store");
}

TEST_F(AnalyticsServiceTest, ReportsLowMemoryOnceInFiveMinutes) {
  MemoryAnalytics memory(stage.GetService<SignalDispatcher>());
  // Moves the clock on, raises either the forced signal or the system's event, and returns the
  // report that this caused, or an empty text.
  const auto reportAfter = [&](int seconds, bool isForced = false) {
    stage.Events.clear();
    auto& clock = System<Clock>();
    clock.SetUtcNow(clock.UtcNow() + TimeSpan::FromSeconds(seconds));
    isForced ? stage.GetService<SignalDispatcher>().Dispatch<ForceLowMemoryAnalyticSignal>()
             : System<AppEvents>().LowMemory();
    // Cuts the text before the memory in use, a number that can't be known in advance.
    return stage.Events.empty() ? "" : stage.Events.front().substr(0, stage.Events.front().find(" current"));
  };
  const std::string device = " device_model=Desktop graphics_memory_size=1024 system_memory_size=4096";
  EXPECT_EQ(reportAfter(0), "low_memory_alert recurrent_alerts=0" + device);
  EXPECT_EQ(reportAfter(299), "");
  // 299 and 1 make 300 seconds, exactly the five minutes, and the limit itself counts.
  EXPECT_EQ(reportAfter(1), "low_memory_alert recurrent_alerts=1" + device);
  EXPECT_EQ(reportAfter(1, true), "low_memory_alert recurrent_alerts=2" + device);
  // The forced report a moment ago restarted the interval, so 299 seconds are too few again. The
  // next step makes 3720 seconds, which still bring one report.
  EXPECT_EQ(reportAfter(299), "");
  EXPECT_EQ(reportAfter(3421), "low_memory_alert recurrent_alerts=3" + device);
}

}  // namespace
}  // namespace Gavelon
