#include "game/core/timers/TimerUtils.h"

#include <cmath>
#include <gtest/gtest.h>

#include "framework/services/localization/Localization.h"
#include "testing/Stage.h"

namespace Gavelon {
namespace {

class TimerUtilsTest : public testing::Test, public Owner {
 protected:
  TimerUtilsTest() { Localization::Init(); }
  Testing::Stage stage;
};

TEST_F(TimerUtilsTest, WritesTimes) {
  struct Case {
    const char* time;
    std::string openTime, timer, letters, lettersWithSeconds, padded;
  };
  for (const Case& each : std::vector<Case>{
           {"00:00:00", "", "00:00", "00m 00s", "00m 00s", "00h 00m 00s"},
           {"00:00:59", " 59s", "00:59", "00m 59s", "00m 59s", "00h 00m 59s"},
           {"00:05:00", " 5m", "05:00", "05m 00s", "05m 00s", "00h 05m 00s"},
           {"00:05:07", " 5m 07s", "05:07", "05m 07s", "05m 07s", "00h 05m 07s"},
           {"02:00:00", "2h", "2:00:00", "2h 00m", "2h 00m00s", "02h 00m 00s"},
           {"02:00:05", "2h 00m 05s", "2:00:05", "2h 00m", "2h 00m05s", "02h 00m 05s"},
           {"1.02:03:00", "2h 03m", "1:02:03", "1d 2h 03m", "1d 2h 03m", "1d 02h 03m"},
       }) {
    SCOPED_TRACE(each.time);
    const TimeSpan time = *TimeSpan::Parse(each.time);
    EXPECT_EQ(TimerUtils::FormatOpenTimeText(time), each.openTime);
    EXPECT_EQ(TimerUtils::FormatTimerText(time), each.timer);
    EXPECT_EQ(TimerUtils::FormatTimerTextLetters(time, false), each.letters);
    EXPECT_EQ(TimerUtils::FormatTimerTextLetters(time, true), each.lettersWithSeconds);
    EXPECT_EQ(TimerUtils::FormatTimerTextPadded(time), each.padded);
  }
}

TEST_F(TimerUtilsTest, CountsDownToTheLocalTime) {
  std::vector<double> left;
  const auto countDown = [&](double seconds) {
    return TimerUtils::UpdateTimerCoroutine(
        *this, System<Clock>().LocalNow() + TimeSpan::FromSeconds(seconds),
        [&](TimeSpan time) { left.push_back(std::ceil(time.TotalSeconds())); }, [&] { left.push_back(-1); });
  };
  countDown(-5);
  EXPECT_EQ(left, std::vector<double>{-1});
  countDown(2.5);
  stage.Pass(4);
  EXPECT_EQ(left, (std::vector<double>{-1, 3, 2, 1, -1}));
}

TEST_F(TimerUtilsTest, CountsDownAcrossTheBeginningOfSummerTime) {
  setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);
  System<Clock>().SetUtcNow(DateTime(2030, 3, 30, 12, 0, 0, DateTimeKind::Utc));
  double left = 0;
  TimerUtils::UpdateTimerCoroutine(
      *this, (System<Clock>().UtcNow() + TimeSpan::FromHours(24)).ToLocal(),
      [&](TimeSpan time) { left = time.TotalHours(); }, nullptr);
  unsetenv("TZ");
  EXPECT_EQ(left, 24);
}

}  // namespace
}  // namespace Gavelon
