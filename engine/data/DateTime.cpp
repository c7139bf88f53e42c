/*
 * Implements dates and spans as counts of 100 ns ticks, together with their parsing, formatting
 * and conversion between local time and UTC. Reading goes through a Cursor that consumes the text
 * from the left and fills a DateParts, whose Ticks() rejects impossible dates and yields the
 * count. Dates are built through FromTicks, which keeps them in range, and local conversions rest
 * on LocalOffset. The offset fixed by SetLocalOffset is the only state shared between calls.
 */
#include "engine/data/DateTime.h"

#include <algorithm>
#include <atomic>
#include <cassert>
#include <chrono>
#include <ctime>
#include <fmt/format.h>
#include <limits>

#include "engine/data/Rounding.h"
#include "engine/data/Text.h"

namespace Engine {
namespace {

// One tick less than 3,652,059 whole days, the length of the years 1 to 9999.
constexpr std::int64_t MaximumTicks = 3'155'378'975'999'999'999;
constexpr std::int64_t UnixEpochDays = 719'162;
constexpr std::int64_t UnixEpochTicks = UnixEpochDays * TimeSpan::TicksPerDay;
// Marks that no offset is fixed. Zero can't serve, as it is a valid offset.
constexpr std::int64_t NoFixedOffset = std::numeric_limits<std::int64_t>::min();
std::atomic<std::int64_t> fixedOffset = NoFixedOffset;

struct DateParts {
  int Year = 1, Month = 1, Day = 1, Hour = 0, Minute = 0, Second = 0;
  std::int64_t Fraction = 0;  // in ticks

  // Gives nothing for a date that doesn't exist, such as 30 February. With the default date the
  // day count is 0, so the result is the time of day alone; TimeSpan::Parse relies on that.
  std::optional<std::int64_t> Ticks() const {
    const auto date = std::chrono::year(Year) / Month / Day;
    if (Year < 1 || Year > 9999 || !date.ok() || Hour > 23 || Minute > 59 || Second > 59) return std::nullopt;
    const std::int64_t days = std::chrono::sys_days(date).time_since_epoch().count() + UnixEpochDays;
    return days * TimeSpan::TicksPerDay + Hour * TimeSpan::TicksPerHour + Minute * TimeSpan::TicksPerMinute +
           Second * TimeSpan::TicksPerSecond + Fraction;
  }
};

std::chrono::year_month_day CalendarDay(std::int64_t ticks) {
  return std::chrono::sys_days(std::chrono::days(ticks / TimeSpan::TicksPerDay - UnixEpochDays));
}

// A cursor over the text being parsed. Its position is unspecified after a failed read.
struct Cursor {
  std::string_view Left;

  bool Skip(char expected) {
    if (!Left.starts_with(expected)) return false;
    Left.remove_prefix(1);
    return true;
  }
  // Takes digits until `most` are read or another character comes, and fails if there were fewer
  // than `fewest`. Further digits stay in Left for the next read.
  bool Digits(int fewest, int most, int& number) {
    number = 0;
    int count = 0;
    for (; count < most && !Left.empty() && Left[0] >= '0' && Left[0] <= '9'; ++count, Left.remove_prefix(1)) {
      number = number * 10 + (Left[0] - '0');
    }
    return count >= fewest;
  }
  bool Fraction(std::int64_t& ticks) {  // any number of digits; those beyond the tick are dropped
    int digits = 0, ignored = 0;
    const std::size_t before = Left.size();
    if (!Digits(1, 7, digits)) return false;
    ticks = digits;
    // Scales to seven digits: "25" was read as 25 with two digits, and five more factors of ten
    // make 2,500,000 ticks, a quarter of a second.
    for (std::size_t count = before - Left.size(); count < 7; ++count) ticks *= 10;
    while (Digits(1, 9, ignored)) {
    }
    return true;
  }
};

// The zeros in front are significant and those at the end are not: 2,500,000 ticks become
// ".2500000" and then ".25". Zero returns early, or a lone point would remain.
void AppendFraction(std::string& text, std::int64_t ticks) {
  if (ticks == 0) return;
  fmt::format_to(std::back_inserter(text), ".{:07}", ticks);
  text.erase(text.find_last_not_of('0') + 1);
}

bool ReadTime(Cursor& cursor, DateParts& parts) {
  if (!cursor.Digits(2, 2, parts.Hour) || !cursor.Skip(':') || !cursor.Digits(2, 2, parts.Minute)) return false;
  if (cursor.Skip(':') && !cursor.Digits(2, 2, parts.Second)) return false;
  return !cursor.Skip('.') || cursor.Fraction(parts.Fraction);
}

// "Z", "+02:00", "+0200" or "+02", and nothing after it.
bool ReadZone(Cursor& cursor, std::int64_t& offset) {
  if (cursor.Skip('Z') || cursor.Skip('z')) return cursor.Left.empty();
  const bool behind = cursor.Left.starts_with('-');
  int hours = 0, minutes = 0;
  if (!cursor.Skip(behind ? '-' : '+') || !cursor.Digits(2, 2, hours)) return false;
  // After a colon the minutes are required; without one they may be missing, but only if the text
  // ends there.
  if (cursor.Skip(':') ? !cursor.Digits(2, 2, minutes) : !cursor.Left.empty() && !cursor.Digits(2, 2, minutes)) {
    return false;
  }
  offset = (hours * 60 + minutes) * TimeSpan::TicksPerMinute * (behind ? -1 : 1);
  return cursor.Left.empty() && hours <= 14 && minutes <= 59;
}

std::optional<DateTime> ParseIso(std::string_view text) {
  Cursor cursor{text};
  DateParts parts;
  if (!cursor.Digits(4, 4, parts.Year) || !cursor.Skip('-') || !cursor.Digits(2, 2, parts.Month) || !cursor.Skip('-') ||
      !cursor.Digits(2, 2, parts.Day)) {
    return std::nullopt;
  }
  if ((cursor.Skip('T') || cursor.Skip(' ')) && !ReadTime(cursor, parts)) return std::nullopt;
  const auto ticks = parts.Ticks();
  if (!ticks) return std::nullopt;
  if (cursor.Left.empty()) return DateTime::FromTicks(*ticks);

  // Must be tested before ReadZone, which consumes the designator. "Z" and "+00:00" both give
  // offset 0, yet only the first makes a Utc date.
  const bool utc = cursor.Left == "Z" || cursor.Left == "z";
  std::int64_t offset = 0;
  if (!ReadZone(cursor, offset)) return std::nullopt;
  if (utc) return DateTime::FromTicks(*ticks, DateTimeKind::Utc);
  const std::int64_t instant = *ticks - offset;
  // "08:30+02:00" is the instant 06:30 UTC; on a device one hour ahead of UTC it becomes 07:30
  // Local.
  return DateTime::FromTicks(instant + LocalOffset(DateTime::FromTicks(instant)).Ticks(), DateTimeKind::Local);
}

// How far a local reading is ahead of UTC. Twice a year it names two instants or none; then standard time holds, the
// smaller offset.
std::int64_t OffsetOfReading(std::int64_t ticks) {
  // The offsets a day before and a day after the reading lie on both sides of a change close to
  // it. Without such a change they are equal, and the choice below makes no difference.
  const auto offsetAt = [ticks](std::int64_t shift) { return LocalOffset(DateTime::FromTicks(ticks - shift)).Ticks(); };
  const auto [standard, summer] = std::minmax({offsetAt(TimeSpan::TicksPerDay), offsetAt(-TimeSpan::TicksPerDay)});
  // An offset fits if the instant it leads to really has that offset. Say the clock jumps from
  // 02:00 to 03:00 as the offset goes from +1 to +2: for 02:30, +2 leads to 00:30 UTC, where +1
  // holds, and +1 leads to 01:30 UTC, where +2 holds. Neither fits, so +1 is taken.
  const bool onlySummerFits = offsetAt(summer) == summer && offsetAt(standard) != standard;
  return onlySummerFits ? summer : standard;
}

// The pattern must not be empty. If it consists of one repeated character the search finds
// nothing, and the minimum turns that into the full length.
std::size_t RunLength(std::string_view pattern) {
  return std::min(pattern.find_first_not_of(pattern[0]), pattern.size());
}

}  // namespace

TimeSpan TimeSpan::FromMilliseconds(double milliseconds) {
  return TimeSpan(RoundHalfAwayFromZero<std::int64_t>(milliseconds * TicksPerMillisecond));
}
TimeSpan TimeSpan::FromSeconds(double seconds) { return FromMilliseconds(seconds * 1000); }
TimeSpan TimeSpan::FromMinutes(double minutes) { return FromSeconds(minutes * 60); }
TimeSpan TimeSpan::FromHours(double hours) { return FromMinutes(hours * 60); }
TimeSpan TimeSpan::FromDays(double days) { return FromHours(days * 24); }

TimeSpan TimeSpan::operator+(TimeSpan other) const {
  std::int64_t sum = 0;
  if (!__builtin_add_overflow(ticks, other.ticks, &sum)) return TimeSpan(sum);
  // A sum can overflow only if both spans have the same sign, so the sign of this one tells which
  // limit was passed.
  return TimeSpan(ticks < 0 ? std::numeric_limits<std::int64_t>::min() : std::numeric_limits<std::int64_t>::max());
}

TimeSpan TimeSpan::operator-(TimeSpan other) const {
  std::int64_t difference = 0;
  if (!__builtin_sub_overflow(ticks, other.ticks, &difference)) return TimeSpan(difference);
  // Here the signs must differ for an overflow, so the left side again decides. Negating the most
  // negative span therefore gives the longest one.
  return TimeSpan(ticks < 0 ? std::numeric_limits<std::int64_t>::min() : std::numeric_limits<std::int64_t>::max());
}

std::string TimeSpan::ToText() const {
  std::string text = ticks < 0 ? "-" : "";
  // The sign is removed from each part and not from the whole count, since the most negative count
  // has no positive counterpart.
  const auto part = [](int value) { return value < 0 ? -value : value; };
  if (Days() != 0) text += fmt::format("{}.", part(Days()));
  text += fmt::format("{:02}:{:02}:{:02}", part(Hours()), part(Minutes()), part(Seconds()));
  if (const std::int64_t fraction = ticks % TicksPerSecond; fraction != 0) {
    text += fmt::format(".{:07}", fraction < 0 ? -fraction : fraction);
  }
  return text;
}

std::optional<TimeSpan> TimeSpan::Parse(std::string_view text) {
  Cursor cursor{Trim(text)};
  const bool negative = cursor.Skip('-');
  int days = 0;
  // A point before the first colon ends the days, as in "1.02:03:04"; in "02:03:04.5" it comes
  // later and starts the fraction.
  if (const std::size_t point = cursor.Left.find('.'); point < cursor.Left.find(':')) {
    if (!cursor.Digits(1, 8, days) || !cursor.Skip('.')) return std::nullopt;
  }
  DateParts time;
  if (!ReadTime(cursor, time) || !cursor.Left.empty()) return std::nullopt;
  const auto ticks = time.Ticks();
  // With at most this many days, another day less one tick still fits into 64 bits, so the sum
  // below can't overflow.
  if (!ticks || days > 10'675'198) return std::nullopt;
  return TimeSpan((days * TicksPerDay + *ticks) * (negative ? -1 : 1));
}

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second, DateTimeKind ofKind) : kind(ofKind) {
  const auto count = DateParts{year, month, day, hour, minute, second}.Ticks();
  // Where assertions are compiled out, an impossible date becomes the minimum instead.
  assert(count && "not a date");
  ticks = count.value_or(0);
}

DateTime DateTime::FromTicks(std::int64_t ticks, DateTimeKind kind) {
  DateTime date;
  // Keeps every count between 0 and the maximum. As it is never negative, the divisions and
  // remainders that extract days and times need no care for signs.
  date.ticks = std::clamp<std::int64_t>(ticks, 0, MaximumTicks);
  date.kind = kind;
  return date;
}

DateTime DateTime::Maximum() { return FromTicks(MaximumTicks); }

int DateTime::Year() const { return static_cast<int>(CalendarDay(ticks).year()); }
int DateTime::Month() const { return static_cast<int>(static_cast<unsigned>(CalendarDay(ticks).month())); }
int DateTime::Day() const { return static_cast<int>(static_cast<unsigned>(CalendarDay(ticks).day())); }
// Day 0, 0001-01-01, was a Monday, hence the 1 that is added.
int DateTime::DayOfWeek() const { return static_cast<int>((ticks / TimeSpan::TicksPerDay + 1) % 7); }
DateTime DateTime::Date() const { return FromTicks(ticks - ticks % TimeSpan::TicksPerDay, kind); }

std::int64_t DateTime::ToUnixMilliseconds() const {
  const std::int64_t sinceEpoch = ToUtc().ticks - UnixEpochTicks;
  const std::int64_t part = sinceEpoch % TimeSpan::TicksPerMillisecond;
  // Division rounds towards zero, so instants before 1970 need a correction to round down: one
  // tick before the epoch is millisecond -1, not 0.
  return sinceEpoch / TimeSpan::TicksPerMillisecond - (part < 0 ? 1 : 0);
}

DateTime DateTime::ToUtc() const {
  if (kind == DateTimeKind::Utc) return *this;
  return FromTicks(ticks - OffsetOfReading(ticks), DateTimeKind::Utc);
}

DateTime DateTime::ToLocal() const {
  if (kind != DateTimeKind::Utc) return WithKind(DateTimeKind::Local);
  return FromTicks(ticks + LocalOffset(*this).Ticks(), DateTimeKind::Local);
}

std::string DateTime::ToIso() const {
  std::string text = Format("yyyy-MM-ddTHH:mm:ss");
  AppendFraction(text, ticks % TimeSpan::TicksPerSecond);
  if (kind == DateTimeKind::Utc) text += 'Z';
  if (kind == DateTimeKind::Local) {
    const std::int64_t minutes = OffsetOfReading(ticks) / TimeSpan::TicksPerMinute;
    // The sign is written separately, because the hours of an offset such as -00:30 are 0 and
    // would lose it.
    const auto ahead = minutes < 0 ? -minutes : minutes;
    text += fmt::format("{}{:02}:{:02}", minutes < 0 ? '-' : '+', ahead / 60, ahead % 60);
  }
  return text;
}

std::string DateTime::Format(std::string_view pattern) const {
  std::string text;
  while (!pattern.empty()) {
    const std::size_t run = RunLength(pattern);
    // The length of the run is the least width: for May, "M" gives 5 and "MM" gives 05.
    const auto number = [&](int value) { fmt::format_to(std::back_inserter(text), "{:0{}}", value, run); };
    switch (pattern[0]) {
      case 'y':
        number(Year());
        break;
      case 'M':
        number(Month());
        break;
      case 'd':
        number(Day());
        break;
      case 'H':
        number(Hour());
        break;
      case 'h':
        // Maps 0 and 12 to 12, and 13 to 1.
        number((Hour() + 11) % 12 + 1);
        break;
      case 'm':
        number(Minute());
        break;
      case 's':
        number(Second());
        break;
      case 'f':
        // Cuts the digits off without rounding: "ff" shows 0.999 seconds as 99.
        text += fmt::format("{:07}", ticks % TimeSpan::TicksPerSecond).substr(0, run);
        break;
      default:
        text += pattern.substr(0, run);
    }
    pattern.remove_prefix(run);
  }
  return text;
}

std::optional<DateTime> DateTime::Parse(std::string_view text) {
  const std::string_view trimmed = Trim(text);
  // The order doesn't affect the result: ISO needs a hyphen after four digits, the general pattern
  // a slash after two, and the compact one eight digits in a row.
  if (const auto date = ParseIso(trimmed)) return date;
  if (const auto date = Parse(trimmed, GeneralPattern)) return date;
  return Parse(trimmed, CompactDatePattern);
}

std::optional<DateTime> DateTime::Parse(std::string_view text, std::string_view pattern) {
  Cursor cursor{text};
  DateParts parts;
  while (!pattern.empty()) {
    const int run = static_cast<int>(RunLength(pattern));
    // A single letter accepts one or two digits, while a longer run needs exactly its own length.
    // This lets "yyyyMMdd" split digits that have no separators.
    const auto number = [&](int& part) { return cursor.Digits(run, run == 1 ? 2 : run, part); };
    bool fits = false;
    switch (pattern[0]) {
      case 'y':
        fits = number(parts.Year);
        break;
      case 'M':
        fits = number(parts.Month);
        break;
      case 'd':
        fits = number(parts.Day);
        break;
      case 'H':
        fits = number(parts.Hour);
        break;
      case 'm':
        fits = number(parts.Minute);
        break;
      case 's':
        fits = number(parts.Second);
        break;
      case 'f':
        fits = cursor.Fraction(parts.Fraction);
        break;
      default:
        fits = cursor.Left.starts_with(pattern.substr(0, run));
        if (fits) cursor.Left.remove_prefix(run);
    }
    if (!fits) return std::nullopt;
    pattern.remove_prefix(run);
  }
  // Text left over after the pattern is a failure. Parts that the pattern doesn't name keep their
  // defaults, so a time alone falls on 0001-01-01.
  const auto ticks = cursor.Left.empty() ? parts.Ticks() : std::nullopt;
  return ticks ? std::optional(FromTicks(*ticks)) : std::nullopt;
}

DateTime SystemUtcNow() {
  using Tick = std::chrono::duration<std::int64_t, std::ratio<1, TimeSpan::TicksPerSecond>>;
  const auto sinceEpoch = std::chrono::system_clock::now().time_since_epoch();
  return DateTime::FromTicks(std::chrono::duration_cast<Tick>(sinceEpoch).count() + UnixEpochTicks, DateTimeKind::Utc);
}

double SystemSteadySeconds() {
  timespec time{};
  clock_gettime(CLOCK_BOOTTIME, &time);
  return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

TimeSpan LocalOffset(DateTime utc) {
  // The shared value is read once, so a change from another thread can't come between the test and
  // the use.
  if (const std::int64_t fixed = fixedOffset; fixed != NoFixedOffset) return TimeSpan::FromTicks(fixed);
  const std::time_t seconds = (utc.Ticks() - UnixEpochTicks) / TimeSpan::TicksPerSecond;
  std::tm local{};
  tzset();  // localtime_r alone doesn't notice a changed TZ
  localtime_r(&seconds, &local);
  // tm_gmtoff is in seconds, and the division drops those beyond the whole minute: 1,172 seconds
  // become 19 minutes.
  return TimeSpan::FromTicks(local.tm_gmtoff / 60 * TimeSpan::TicksPerMinute);
}

void SetLocalOffset(std::optional<TimeSpan> fixed) { fixedOffset = fixed ? fixed->Ticks() : NoFixedOffset; }

}  // namespace Engine
