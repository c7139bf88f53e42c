/*
 * Checks DateTime and TimeSpan by sending texts and dates through parsing, writing, zone
 * conversion and arithmetic and comparing the results. The DateTime tests share a fixture that
 * sets the process's TZ variable before a test and clears it, with any explicit offset,
 * afterwards. Expected local times therefore follow Berlin's rules unless a test replaces the zone
 * itself. The TimeSpan test runs without the fixture, since spans don't depend on a zone.
 */
#include "engine/data/DateTime.h"

#include <cstdlib>
#include <gtest/gtest.h>

namespace Engine {
namespace {

class DateTimeTest : public testing::Test {
 protected:
  // Berlin's rules, written out so that the test needs no time zone files.
  void SetUp() override { setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1); }
  // The offset belongs to the process, like TZ. Left in place, the -5 hours set in one test would
  // shift local times in the next.
  void TearDown() override {
    unsetenv("TZ");
    SetLocalOffset({});
  }
};

TEST_F(DateTimeTest, IsoTextKeepsKindAndTicks) {
  // The offsets agree with the zone on their dates, +02:00 in May and +01:00 in December;
  // otherwise the text would come back converted.
  const char* texts[] = {
      "2024-05-01T08:30:00Z",        "2024-05-01T08:30:00.25Z",   "2024-05-01T08:30:00.0000001Z",
      "2024-05-01T08:30:00+02:00",   "2024-12-01T08:30:00+01:00", "2024-05-01T08:30:00",
      "0001-01-01T00:00:00",         "0001-01-01T00:00:00Z",      "0001-01-01T00:00:00+01:00",
      "9999-12-31T23:59:59.9999999", "2024-02-29T00:00:00",
  };
  for (const char* text : texts) {
    const auto date = DateTime::Parse(text);
    ASSERT_TRUE(date) << text;
    EXPECT_EQ(date->ToIso(), text);
  }
  EXPECT_EQ(DateTime::Parse("2024-05-01T08:30:00Z")->Kind(), DateTimeKind::Utc);
  // A foreign offset is converted to local time: 08:30 at -04:00 is 12:30 UTC, which is 14:30 in
  // Berlin's summer.
  EXPECT_EQ(DateTime::Parse("2024-05-01T08:30:00-04:00")->ToIso(), "2024-05-01T14:30:00+02:00");
}

TEST_F(DateTimeTest, ReadsTheOtherForms) {
  const DateTime expected(2024, 5, 1, 8, 30, 15);
  // The last text has eleven decimals; what lies below a tick (seven decimals) is dropped.
  for (const char* text :
       {"2024-05-01 08:30:15", "05/01/2024 08:30:15", " 2024-05-01T08:30:15 ", "2024-05-01T08:30:15.00000000001"}) {
    EXPECT_EQ(DateTime::Parse(text), expected) << text;
  }
  EXPECT_EQ(DateTime::Parse("20240501"), expected.Date());
  EXPECT_EQ(DateTime::Parse("2024-05-01"), expected.Date());
  // The two sides differ in kind, so this also relies on equality ignoring the kind.
  EXPECT_EQ(DateTime::Parse("2024-05-01T06:30:15+0000")->ToUtc(), DateTime(2024, 5, 1, 6, 30, 15));
  for (const char* text :
       {"", "soon", "2023-02-29", "2024-13-01", "0000-01-01", "2024-05-01T24:00:00", "2024-05-01T8:30",
        "2024-05-01T08:30:15.", "2024-05-01T08:30:15+", "2024-05-01T08:30:15+99:00", "2024-05-01x"}) {
    EXPECT_FALSE(DateTime::Parse(text)) << text;
  }
}

TEST_F(DateTimeTest, WritesPatterns) {
  const DateTime date = DateTime(2024, 5, 1, 0, 5, 9) + TimeSpan::FromMilliseconds(42);
  EXPECT_EQ(date.Format("yyyy-MM-dd HH:mm:ss"), "2024-05-01 00:05:09");
  EXPECT_EQ(date.Format("MM/dd/yyyy HH:mm:ss"), "05/01/2024 00:05:09");
  EXPECT_EQ(date.Format("hh:mm:ss.fff"), "12:05:09.042");
  // 00:05 plus 13 hours is 13:05, which the twelve-hour pattern shows as 01:05.
  EXPECT_EQ((date + TimeSpan::FromHours(13)).Format("hh:mm"), "01:05");
  EXPECT_EQ(DateTime().Format("yyyyMMdd"), "00010101");
}

TEST_F(DateTimeTest, LocalTimeFollowsTheZoneOfTheProcess) {
  const DateTime summer(2024, 7, 1, 12, 0, 0, DateTimeKind::Utc);
  EXPECT_EQ(summer.ToLocal().Hour(), 14);
  EXPECT_EQ(summer.ToLocal().ToUtc(), summer);
  EXPECT_EQ(DateTime(2024, 7, 1, 12).ToUtc().Hour(), 10);
  EXPECT_EQ(DateTime(2024, 7, 1, 12).ToLocal().Hour(), 12);

  // 2:30 doesn't exist on 31 March and comes twice on 27 October: standard time holds.
  EXPECT_EQ(DateTime(2024, 3, 31, 2, 30).ToUtc(), DateTime(2024, 3, 31, 1, 30));
  EXPECT_EQ(DateTime(2024, 10, 27, 2, 30).ToUtc(), DateTime(2024, 10, 27, 1, 30));
  // Just outside the gap and the repeated hour, summer time applies, so two hours are subtracted
  // instead of one.
  EXPECT_EQ(DateTime(2024, 3, 31, 3, 0).ToUtc(), DateTime(2024, 3, 31, 1, 0));
  EXPECT_EQ(DateTime(2024, 10, 27, 1, 59).ToUtc(), DateTime(2024, 10, 26, 23, 59));

  setenv("TZ", "UTC0", 1);
  EXPECT_EQ(summer.ToLocal().Hour(), 12);
  // An explicit offset wins over TZ, which says UTC at this point.
  SetLocalOffset(TimeSpan::FromHours(-5));
  EXPECT_EQ(summer.ToLocal().ToIso(), "2024-07-01T07:00:00-05:00");
}

TEST_F(DateTimeTest, StopsAtTheFirstAndTheLastDate) {
  EXPECT_EQ(DateTime() - TimeSpan::FromDays(1), DateTime());
  // So many days don't fit in a count of ticks; the sum must stop at the limit instead of wrapping
  // around.
  EXPECT_EQ(DateTime::Maximum() + TimeSpan::FromDays(1e300), DateTime::Maximum());
  EXPECT_EQ(DateTime::Maximum().WithKind(DateTimeKind::Utc).ToLocal(), DateTime::Maximum());
  // Berlin is ahead of UTC, so converting the first date would land before it.
  EXPECT_EQ(DateTime().ToUtc(), DateTime());
}

TEST_F(DateTimeTest, Parts) {
  // Days count from Sunday as 0; 5 May 2024 is a Sunday.
  EXPECT_EQ(DateTime(2024, 5, 5).DayOfWeek(), 0);
  EXPECT_EQ(DateTime().DayOfWeek(), 1);
  const DateTime date = DateTime::Parse("2024-05-01T08:30:00.123Z").value();
  EXPECT_EQ(date.ToUnixMilliseconds(), 1'714'552'200'123);
  EXPECT_EQ(DateTime::Parse("1969-12-31T23:59:59.999Z")->ToUnixMilliseconds(), -1);
  EXPECT_NEAR((SystemUtcNow() - date).TotalDays(), 0, 365 * 100);
}

TEST(TimeSpanTest, Texts) {
  const std::pair<TimeSpan, const char*> cases[] = {
      {TimeSpan(), "00:00:00"},
      {TimeSpan::FromSeconds(90.5), "00:01:30.5000000"},
      {TimeSpan::FromDays(1.5), "1.12:00:00"},
      {-TimeSpan::FromHours(25), "-1.01:00:00"},
      {TimeSpan::FromTicks(-1), "-00:00:00.0000001"},
  };
  for (const auto& [span, text] : cases) {
    EXPECT_EQ(span.ToText(), text);
    EXPECT_EQ(TimeSpan::Parse(text), span) << text;
  }
  // The lowest tick count has no positive counterpart in 64 bits, so its text can't be made by
  // simply negating it.
  EXPECT_EQ(TimeSpan::FromTicks(INT64_MIN).ToText(), "-10675199.02:48:05.4775808");
  for (const char* text : {"", "5", "1.2", "25:00:00", "00:61:00", "99999999.00:00:00"}) {
    EXPECT_FALSE(TimeSpan::Parse(text)) << text;
  }
}

}  // namespace
}  // namespace Engine
