#pragma once

#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// Dates and times from year 1 to year 9999 in steps of 100 ns ("ticks"), and the spans between them.
//
//   DateTime end = start + TimeSpan::FromHours(8);
//   label.SetText((end - clock.UtcNow()).ToText());             // 07:59:58.2500000
//   DateTime date = DateTime::Parse(node["date"].Text()).value_or(DateTime());
//
// Rules:
// - A DateTime is what a calendar and a wall clock show, plus a kind that says whose clock: Utc, Local (this device) or
//   Unspecified. Comparison and subtraction ignore the kind, so convert both sides to one kind first.
// - The default value is the minimum, 0001-01-01 00:00:00 Unspecified, and stands for "never".
// - Arithmetic stops at the first and the last date instead of overflowing.
// - Get the current time from the game's Clock, which tests control.
// - Local time follows the device's time zone, or the offset that SetLocalOffset() fixes.

namespace Engine {

class TimeSpan {
 public:
  static constexpr std::int64_t TicksPerMillisecond = 10'000;
  static constexpr std::int64_t TicksPerSecond = 1'000 * TicksPerMillisecond;
  static constexpr std::int64_t TicksPerMinute = 60 * TicksPerSecond;
  static constexpr std::int64_t TicksPerHour = 60 * TicksPerMinute;
  static constexpr std::int64_t TicksPerDay = 24 * TicksPerHour;

  constexpr TimeSpan() = default;
  static constexpr TimeSpan FromTicks(std::int64_t ticks) { return TimeSpan(ticks); }
  // Rounded to the tick; what is too long becomes the longest span, and not-a-number becomes zero.
  static TimeSpan FromMilliseconds(double milliseconds);
  static TimeSpan FromSeconds(double seconds);
  static TimeSpan FromMinutes(double minutes);
  static TimeSpan FromHours(double hours);
  static TimeSpan FromDays(double days);

  // The parts as a clock shows them: 90 minutes are Hours() 1 and Minutes() 30. A negative span has negative parts.
  constexpr int Days() const { return static_cast<int>(ticks / TicksPerDay); }
  constexpr int Hours() const { return static_cast<int>(ticks / TicksPerHour % 24); }
  constexpr int Minutes() const { return static_cast<int>(ticks / TicksPerMinute % 60); }
  constexpr int Seconds() const { return static_cast<int>(ticks / TicksPerSecond % 60); }
  constexpr int Milliseconds() const { return static_cast<int>(ticks / TicksPerMillisecond % 1000); }

  // The whole span in one unit: 90 minutes are TotalHours() 1.5.
  constexpr std::int64_t Ticks() const { return ticks; }
  constexpr double TotalMilliseconds() const { return static_cast<double>(ticks) / TicksPerMillisecond; }
  constexpr double TotalSeconds() const { return static_cast<double>(ticks) / TicksPerSecond; }
  constexpr double TotalMinutes() const { return static_cast<double>(ticks) / TicksPerMinute; }
  constexpr double TotalHours() const { return static_cast<double>(ticks) / TicksPerHour; }
  constexpr double TotalDays() const { return static_cast<double>(ticks) / TicksPerDay; }

  // "[-][d.]hh:mm:ss[.fffffff]": days and fraction only when they are not zero. Parse() reads the same.
  std::string ToText() const;
  static std::optional<TimeSpan> Parse(std::string_view text);

  constexpr auto operator<=>(const TimeSpan&) const = default;
  TimeSpan operator+(TimeSpan other) const;
  TimeSpan operator-(TimeSpan other) const;
  TimeSpan operator-() const { return TimeSpan() - *this; }

 private:
  explicit constexpr TimeSpan(std::int64_t count) : ticks(count) {}
  std::int64_t ticks = 0;
};

enum class DateTimeKind { Unspecified, Utc, Local };

class DateTime {
 public:
  constexpr DateTime() = default;
  // The parts must name a real date; text from outside goes through Parse().
  DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0,
           DateTimeKind kind = DateTimeKind::Unspecified);
  // Ticks since the start of year 1.
  static DateTime FromTicks(std::int64_t ticks, DateTimeKind kind = DateTimeKind::Unspecified);
  static DateTime Maximum();  // the last tick of year 9999

  int Year() const;
  int Month() const;
  int Day() const;
  int Hour() const { return TimeOfDay().Hours(); }
  int Minute() const { return TimeOfDay().Minutes(); }
  int Second() const { return TimeOfDay().Seconds(); }
  int DayOfWeek() const;  // 0 = Sunday
  DateTime Date() const;  // midnight of the same day, same kind
  TimeSpan TimeOfDay() const { return TimeSpan::FromTicks(ticks % TimeSpan::TicksPerDay); }
  std::int64_t Ticks() const { return ticks; }
  std::int64_t ToUnixMilliseconds() const;  // of the same instant
  DateTimeKind Kind() const { return kind; }

  // The same instant on another clock. Unspecified counts as local.
  DateTime ToUtc() const;
  DateTime ToLocal() const;
  // The same date and time with another kind; nothing is converted.
  DateTime WithKind(DateTimeKind other) const { return FromTicks(ticks, other); }

  // ISO 8601 that keeps the kind: "2024-05-01T08:30:00.25Z", "...+02:00" for Local, nothing for Unspecified; up to
  // seven digits of fraction, none when it is zero.
  std::string ToIso() const;
  // A pattern of yyyy MM dd HH hh (12-hour) mm ss and f to fffffff; every other character stands for itself.
  std::string Format(std::string_view pattern) const;

  // Reads ISO 8601 (a zone designator gives Utc for "Z" and Local, converted, for an offset; "T" may be a blank; the
  // time may be missing), SqlPattern, GeneralPattern and CompactDatePattern. Blanks around the text don't matter.
  static std::optional<DateTime> Parse(std::string_view text);
  static std::optional<DateTime> Parse(std::string_view text, std::string_view pattern);

  static constexpr std::string_view SqlPattern = "yyyy-MM-dd HH:mm:ss";      // date columns
  static constexpr std::string_view GeneralPattern = "MM/dd/yyyy HH:mm:ss";  // "{0}" in a composite text
  static constexpr std::string_view CompactDatePattern = "yyyyMMdd";

  auto operator<=>(const DateTime& other) const { return ticks <=> other.ticks; }
  bool operator==(const DateTime& other) const { return ticks == other.ticks; }
  DateTime operator+(TimeSpan span) const { return FromTicks((TimeSpan::FromTicks(ticks) + span).Ticks(), kind); }
  DateTime operator-(TimeSpan span) const { return FromTicks((TimeSpan::FromTicks(ticks) - span).Ticks(), kind); }
  TimeSpan operator-(const DateTime& other) const { return TimeSpan::FromTicks(ticks - other.ticks); }
  DateTime& operator+=(TimeSpan span) { return *this = *this + span; }

 private:
  std::int64_t ticks = 0;
  DateTimeKind kind = DateTimeKind::Unspecified;
};

// The device's clocks. Only the game's Clock reads them.
DateTime SystemUtcNow();
double SystemSteadySeconds();  // since the device has started, asleep or not

// How far local time is ahead of UTC at a UTC instant, in whole minutes: from the TZ of the process, or fixed by a test
// or setting. Every local conversion of the game comes through here.
TimeSpan LocalOffset(DateTime utc);
void SetLocalOffset(std::optional<TimeSpan> fixed);  // none: follow the device again

}  // namespace Engine
