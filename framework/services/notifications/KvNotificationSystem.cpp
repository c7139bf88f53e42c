#include "framework/services/notifications/KvNotificationSystem.h"

#include <algorithm>
#include <tuple>

#include "engine/core/AppEvents.h"
#include "engine/core/Clock.h"
#include "engine/core/PlatformInfo.h"
#include "engine/data/EngineStore.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/persistence/KvObjectSerializer.h"
#include "vendors/notifications/LocalNotifications.h"

namespace KvKit {

static constexpr std::string_view Source = "KvNotificationSystem";

static Vendors::ILocalNotifications& Device() { return Runtime::Current().Require<Vendors::ILocalNotifications>(); }

// All but `fireDate`, which Send sets only in its own copy.
static auto ContentOf(const KvLocalNotification& one) {
  return std::tie(one.id, one.type, one.title, one.message, one.secondsToTrigger, one.soundName);
}

void KvNotificationSystem::Created() {
  KvSingleton::Created();
  Load();
  Device().CreateDefaultChannel();
  ClearAndroidGroupNotifications();
  System<AppEvents>().Quitting.Listen(*this, [this] { ClearAndroidGroupNotifications(); });
  launchedNotificationId = Device().ClickedId();
  if (WasAppLaunchedByNotification()) ReportLaunch();
}

void KvNotificationSystem::Load() {
  try {
    savedNotifications = KvObjectSerializer::LoadAndDeserialize<std::vector<KvLocalNotification>>(NOTIFICATIONS_KEY);
  } catch (const std::runtime_error& error) {
    KvDebug::LogError(Format("Exception on deserialize KvNotification. {0}", error.what()), Source);
    KvDebug::LogError("No saved notification were found", Source);
  }
}

// Saves at once: the game schedules notifications while it goes to the background, and may be killed right after.
void KvNotificationSystem::Save() const { KvObjectSerializer::SerializeAndSave(NOTIFICATIONS_KEY, savedNotifications); }

void KvNotificationSystem::ReportLaunch() {
  if (const auto* notification = GetNotification(launchedNotificationId))
    notificationAnalytics.LogNotificationClicked(true, notification->ToString(), notification->type);
  else
    KvDebug::Log(Format("Could not find the saved notification with id {0}", launchedNotificationId), Source);
}

bool KvNotificationSystem::IsNotificationAllowed() const {
  const bool byDefault = System<PlatformInfo>().Kind == Platform::Android;
  return System<EngineStore>().Text(NOTIFICATION_ALLOWED_KEY, byDefault ? "true" : "false") == "true";
}

// Saves at once, like the player's other settings.
void KvNotificationSystem::Allow(bool allowed) {
  auto& store = System<EngineStore>();
  store.SetText(NOTIFICATION_ALLOWED_KEY, allowed ? "true" : "false");
  if (const auto written = store.Flush(); !written) KvDebug::LogError(written.error().Text, Source);
  notificationAnalytics.LogChangeLocalNotification(allowed);
}

void KvNotificationSystem::Send(KvLocalNotification notification) {
  if (!IsNotificationAllowed()) return;
  const TimeSpan delay = TimeSpan::FromSeconds(static_cast<double>(notification.secondsToTrigger));
  notification.fireDate = static_cast<std::int32_t>((System<Clock>().LocalNow() + delay).Ticks());
  Device().Schedule(notification.id, delay, notification.title, notification.message, "notification_icon");
  savedNotifications.push_back(std::move(notification));
  Save();
}

void KvNotificationSystem::CancelNotification(const KvLocalNotification& notification) {
  Device().Cancel(notification.id);
  const auto saved = std::ranges::find(savedNotifications, ContentOf(notification), ContentOf);
  if (saved != savedNotifications.end()) savedNotifications.erase(saved);
  Save();
}

void KvNotificationSystem::CleanNotifications() {
  for (const auto& notification : savedNotifications) Device().Cancel(notification.id);
  ClearAndroidGroupNotifications();
  savedNotifications.clear();
  Save();
}

void KvNotificationSystem::ClearAndroidGroupNotifications() { Device().ClearShown(); }

const KvLocalNotification* KvNotificationSystem::GetNotification(int notificationId) const {
  const auto found = std::ranges::find(savedNotifications, notificationId, &KvLocalNotification::id);
  return found == savedNotifications.end() ? nullptr : &*found;
}

}  // namespace KvKit
