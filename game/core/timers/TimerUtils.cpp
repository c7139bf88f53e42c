#include "game/core/timers/TimerUtils.h"

#include "engine/core/Waits.h"
#include "framework/services/localization/Localization.h"
#include "game/core/api/ServerClock.h"

namespace Gavelon {

static DateTime UtcNow() { return System<ServerClock>().UtcNow(); }

static std::string Days(int days) { return Format("{0}{1}", days, Localization::Get("PawnTimeDay")); }
static std::string Hours(int hours, std::string_view style = "{0}{1}") {
  return Format(style, hours, Localization::Get("PawnTimeHour"));
}
static std::string Minutes(int minutes, std::string_view style = "{0:00}{1}") {
  return Format(style, minutes, Localization::Get("PawnTimeMinutes"));
}
static std::string Seconds(int seconds, std::string_view style = "{0:00}{1}") {
  return Format(style, seconds, Localization::Get("PawnTimeSeconds"));
}

std::string TimerUtils::FormatOpenTimeText(TimeSpan time) {
  const int h = time.Hours(), m = time.Minutes(), s = time.Seconds();
  std::string text;
  if (h > 0) text = Hours(h);
  if (m > 0 || (h > 0 && s > 0)) text += " " + Minutes(m, h > 0 ? "{0:00}{1}" : "{0}{1}");
  if (s > 0) text += " " + Seconds(s, h > 0 || m > 0 ? "{0:00}{1}" : "{0}{1}");
  return text;
}

std::string TimerUtils::FormatTimerText(TimeSpan time) {
  if (time.Days() > 0) return Format("{0}:{1:00}:{2:00}", time.Days(), time.Hours(), time.Minutes());
  if (time.Hours() > 0) return Format("{0}:{1:00}:{2:00}", time.Hours(), time.Minutes(), time.Seconds());
  return Format("{0:00}:{1:00}", time.Minutes(), time.Seconds());
}

std::string TimerUtils::FormatTimerTextLetters(TimeSpan time, bool showSeconds) {
  if (time.Days() > 0) return Days(time.Days()) + " " + Hours(time.Hours()) + " " + Minutes(time.Minutes());
  if (time.Hours() <= 0) return Minutes(time.Minutes()) + " " + Seconds(time.Seconds());
  return Hours(time.Hours()) + " " + Minutes(time.Minutes()) + (showSeconds ? Seconds(time.Seconds()) : "");
}

std::string TimerUtils::FormatTimerTextPadded(TimeSpan time) {
  const std::string hoursAndMinutes = Hours(time.Hours(), "{0:00}{1}") + " " + Minutes(time.Minutes());
  return time.Days() > 0 ? Days(time.Days()) + " " + hoursAndMinutes : hoursAndMinutes + " " + Seconds(time.Seconds());
}

Task<> TimerUtils::UntilNextUtcDay(Ref<Owner>) {
  const DateTime midnight = UtcNow().Date() + TimeSpan::FromDays(1);
  co_await Until([=] { return UtcNow() >= midnight; });
}

Task<> TimerUtils::UpdateTimerCoroutine(Ref<Owner>, DateTime timerEnd, std::function<void(TimeSpan)> action,
                                        std::function<void()> onFinishTimer) {
  const DateTime end = timerEnd.ToUtc();
  for (DateTime now; (now = UtcNow()) < end; co_await Engine::Seconds(1))
    if (action) action(end - now);
  if (onFinishTimer) onFinishTimer();
}

}  // namespace Gavelon
