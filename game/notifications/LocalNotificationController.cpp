#include "game/notifications/LocalNotificationController.h"

#include <algorithm>
#include <iterator>

#include "engine/core/Clock.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/services/notifications/KvNotificationSystem.h"

namespace Gavelon {

static KvNotificationSystem& Device() { return KvNotificationSystem::Instance(); }

LocalNotificationController::LocalNotificationController() {
  Device().RequestNotificationPermission();
  CleanNotifications();
}

void LocalNotificationController::RegisterNotificationProvider(INotificationProvider& provider) {
  if (std::ranges::find(notificationProviders, &provider) == notificationProviders.end())
    notificationProviders.push_back(&provider);
}

void LocalNotificationController::UnregisterNotificationProvider(INotificationProvider& provider) {
  std::erase(notificationProviders, &provider);
}

void LocalNotificationController::SendNotifications() {
  for (INotificationProvider* provider : notificationProviders) {
    std::vector<KvLocalNotification> notifications = provider->OnApplicationLoseFocusNotificationsList();
    for (KvLocalNotification& notification : notifications) Postpone(notification);
    for (auto one = notifications.begin(); one != notifications.end(); ++one) {
      const auto next = std::next(one);
      const bool isOutdated = next != notifications.end() && next->secondsToTrigger == one->secondsToTrigger;
      if (!isOutdated) Schedule(std::move(*one));
    }
  }
}

void LocalNotificationController::Postpone(KvLocalNotification& notification) const {
  if (!localNotificationConfig) return;
  const auto dueIn = [](std::int64_t seconds) {
    return System<Clock>().LocalNow() + TimeSpan::FromSeconds(static_cast<double>(seconds));
  };
  const DateTime due = dueIn(notification.secondsToTrigger);
  const TimeSpan timeOfDay = TimeSpan::FromSeconds(due.Hour() * 3600 + due.Minute() * 60 + due.Second());
  notification.secondsToTrigger +=
      WaitForQuietEnd(timeOfDay, *localNotificationConfig).Ticks() / TimeSpan::TicksPerSecond;
  KvDebug::Log(Format("[LocalNotificationController] Will notify at {0}", dueIn(notification.secondsToTrigger)));
}

void LocalNotificationController::Schedule(KvLocalNotification notification) {
  notification.id = std::max(notification.id, nextAvailableNotification);
  nextAvailableNotification = notification.id + 1;
  KvDebug::Log(Format("[LocalNotificationController] Scheduled notification. Seconds={0} Id={1} Type={2}",
                      notification.secondsToTrigger, notification.id, notification.type));
  Device().Send(std::move(notification));
}

void LocalNotificationController::CleanNotifications() { Device().CleanNotifications(); }
bool LocalNotificationController::IsLocalNotificationAllowed() const { return Device().IsNotificationAllowed(); }
void LocalNotificationController::EnableNotifications() { Device().EnableNotifications(); }
void LocalNotificationController::DisableNotifications() { Device().DisableNotifications(); }

}  // namespace Gavelon
