#pragma once

#include <boost/describe/class.hpp>
#include <optional>

#include "engine/data/DateTime.h"
#include "game/Gavelon.h"

namespace Gavelon {

// The quiet hours, in which no notification may arrive: from `initial` to `final`, by local time, perhaps over
// midnight.
struct LocalNotificationConfig {
  int initialHours = 0;
  int initialMinutes = 0;
  int finalHours = 0;
  int finalMinutes = 0;

  // From assets/LocalNotifications/. Empty when the file is missing or can't be read: there are no quiet hours then.
  static std::optional<LocalNotificationConfig> Load();
};
BOOST_DESCRIBE_STRUCT(LocalNotificationConfig, (), (initialHours, initialMinutes, finalHours, finalMinutes))

// How long a notification that is due at this time of day has to wait for the end of the quiet hours. Zero outside
// them.
TimeSpan WaitForQuietEnd(TimeSpan timeOfDay, const LocalNotificationConfig& quiet);

}  // namespace Gavelon
