#pragma once

#include <string_view>
#include <vector>

#include "framework/core/analytics/KvAnalytics.h"
#include "framework/core/ui/KvSingleton.h"
#include "framework/services/notifications/KvLocalNotification.h"
#include "framework/services/notifications/NotificationAnalytics.h"

namespace KvKit {

// Schedules local notifications, which the device shows while the player is away.
//
//   auto& notifications = KvNotificationSystem::Instance();
//   notifications.Send({200, "Cratewyn", "Your vase is sold!", 3600, "PawnShop"});    // in an hour
//   notifications.CleanNotifications();                                               // the player is back
//
// Rules:
// - Send does nothing while the player has turned notifications off. Those already scheduled still appear.
// - Scheduled notifications are stored, so that the next run can cancel them and knows which one opened the game.
// - A notification replaces an earlier one with the same id.
class KvNotificationSystem final : public KvSingleton<KvNotificationSystem> {
 public:
  static constexpr std::string_view NOTIFICATION_ALLOWED_KEY = "_Kv_isNotificationAllowed";  // in the EngineStore
  static constexpr std::string_view NOTIFICATIONS_KEY = "_KvNotifications";                  // a stored object

  bool IsNotificationAllowed() const;
  void EnableNotifications() { Allow(true); }
  void DisableNotifications() { Allow(false); }
  // Does nothing: the device shows notifications without a permission.
  void RequestNotificationPermission() {}

  void Send(KvLocalNotification notification);
  // Cancels the id on the device, and forgets this record. Other records with the same id stay.
  void CancelNotification(const KvLocalNotification& notification);
  void CleanNotifications();              // cancels the scheduled ones and removes the shown ones
  void ClearAndroidGroupNotifications();  // only removes the shown ones
  const KvLocalNotification* GetNotification(int notificationId) const;

  // The notification that the player tapped to open the game; -1 when the game was opened in another way.
  int LaunchedNotificationId() const { return launchedNotificationId; }
  bool WasAppLaunchedByNotification() const { return launchedNotificationId >= 0; }

  void Created() override;

 private:
  void Allow(bool allowed);
  void Load();
  void Save() const;
  void ReportLaunch();

  NotificationAnalytics notificationAnalytics{KvAnalytics::Instance()};
  std::vector<KvLocalNotification> savedNotifications;  // scheduled and not cancelled
  int launchedNotificationId = -1;
};

}  // namespace KvKit
