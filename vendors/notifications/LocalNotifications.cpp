/*
 * Keeps the scheduled notifications in a list, which is read from a JSON file at the start and
 * written back after each change. Nothing happens when one falls due: waiting and shown ones are
 * told apart by comparing their time with the clock when somebody asks. The channel isn't saved,
 * so each run has to create it before it schedules.
 */
#include "vendors/notifications/LocalNotifications.h"

#include <algorithm>
#include <iterator>

#include "engine/core/Clock.h"
#include "engine/core/Console.h"
#include "engine/core/PlatformInfo.h"
#include "engine/core/Runtime.h"
#include "engine/data/Files.h"
#include "engine/data/Record.h"

namespace Vendors {

using namespace Engine;

RecordedNotifications::RecordedNotifications() : file(System<PlatformInfo>().DataFolder / "DeviceNotifications.json") {
  const auto text = ReadFile(file);
  // A missing file is normal on the first run and isn't logged.
  if (!text) {
    if (!text.error().IsMissing()) LogError(text.error().Text);
    return;
  }
  try {
    known = FromJson<std::vector<DeviceNotification>>(std::string_view(*text));
  } catch (const JsonError& error) {
    // The list stays empty then, and the next Save replaces the damaged file.
    LogError(file.string() + ": " + error.what());
  }
}

void RecordedNotifications::Schedule(int id, TimeSpan delay, std::string title, std::string message,
                                     std::string smallIcon) {
  if (!hasChannel) return LogError("A notification was dropped: the app has no channel");
  // Keeps ids unique, and also drops an entry that was already shown.
  std::erase_if(known, [&](auto& other) { return other.Id == id; });
  // Stored as a point in time, since a delay would lose its meaning after a restart.
  known.push_back({id, System<Clock>().UtcNow() + delay, std::move(title), std::move(message), std::move(smallIcon)});
  Save();
}

void RecordedNotifications::Cancel(int id) {
  if (std::erase_if(known, [&](auto& other) { return other.Id == id; })) Save();
}

void RecordedNotifications::ClearShown() {
  const DateTime now = System<Clock>().UtcNow();
  // One that is due right now counts as shown, as in Select.
  if (std::erase_if(known, [&](auto& other) { return other.Due <= now; })) Save();
}

std::vector<DeviceNotification> RecordedNotifications::Select(bool isDue) const {
  const DateTime now = System<Clock>().UtcNow();
  std::vector<DeviceNotification> selected;
  std::ranges::copy_if(known, std::back_inserter(selected), [&](auto& one) { return (one.Due <= now) == isDue; });
  return selected;
}

void RecordedNotifications::Save() const {
  // The game schedules them anew whenever it pauses.
  if (const auto written = WriteCacheFile(file, ToJson(known)); !written) LogError(written.error().Text);
}

}  // namespace Vendors
