#include "game/notifications/LocalNotificationConfig.h"

#include "engine/assets/Assets.h"
#include "engine/core/Runtime.h"
#include "engine/data/Record.h"
#include "framework/core/logging/KvDebug.h"

namespace Gavelon {

static TimeSpan TimeOfDay(int hours, int minutes) { return TimeSpan::FromMinutes(hours * 60 + minutes); }

std::optional<LocalNotificationConfig> LocalNotificationConfig::Load() {
  const auto text = System<Assets>().ReadText("LocalNotifications/LocalNotificationConfig");
  if (!text) return std::nullopt;
  try {
    return FromJson<LocalNotificationConfig>(std::string_view(*text));
  } catch (const JsonError& error) {
    KvDebug::LogError(Format("LocalNotificationConfig can't be read: {0}", error.what()));
    return std::nullopt;
  }
}

TimeSpan WaitForQuietEnd(TimeSpan timeOfDay, const LocalNotificationConfig& quiet) {
  const TimeSpan start = TimeOfDay(quiet.initialHours, quiet.initialMinutes);
  const TimeSpan end = TimeOfDay(quiet.finalHours, quiet.finalMinutes);
  const bool isAfterStart = timeOfDay >= start, isBeforeEnd = timeOfDay <= end;
  const bool isQuiet = start <= end ? isAfterStart && isBeforeEnd : isAfterStart || isBeforeEnd;
  if (!isQuiet) return {};
  return isBeforeEnd ? end - timeOfDay : TimeSpan::FromDays(1) - timeOfDay + end;
}

}  // namespace Gavelon
