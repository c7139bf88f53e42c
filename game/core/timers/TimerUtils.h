#pragma once

#include <functional>
#include <string>

#include "engine/core/Owner.h"
#include "engine/core/Task.h"
#include "engine/data/DateTime.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Countdowns as the player reads them, in the player's language, and tasks that wait for a date.
class TimerUtils {
 public:
  // How long something takes: "2h 00m 05s", " 5m". Whole days don't show.
  static std::string FormatOpenTimeText(TimeSpan time);
  // A running countdown: "1:02:03" are days, hours and minutes, or else hours, minutes and seconds; "00:59".
  static std::string FormatTimerText(TimeSpan time);
  // The same with letters: "1d 0h 05m", "2h 05m" and, with seconds, "2h 05m09s"; "05m 09s".
  static std::string FormatTimerTextLetters(TimeSpan time, bool showSeconds);
  // The same in one width: "2d 03h 04m", or else "00h 59m 05s".
  static std::string FormatTimerTextPadded(TimeSpan time);

  // Ends at the server's next midnight UTC, when daily limits start anew.
  static Task<> UntilNextUtcDay(Ref<Owner> owner);

  // Calls the first callback with the time left until a date of the server, at once and then every second, and the
  // second callback when the time is up.
  //
  //   whileEnabled.Add(TimerUtils::UpdateTimerCoroutine(*this, end, [this](TimeSpan left) { ... }, [this] { ... }));
  static Task<> UpdateTimerCoroutine(Ref<Owner> owner, DateTime timerEnd, std::function<void(TimeSpan)> action,
                                     std::function<void()> onFinishTimer);
};

}  // namespace Gavelon
