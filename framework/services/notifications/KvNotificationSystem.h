#pragma once

#include <string_view>
#include <vector>

#include "framework/core/analytics/KvAnalytics.h"
#include "framework/core/ui/KvSingleton.h"
#include "framework/services/notifications/KvLocalNotification.h"
#include "framework/services/notifications/NotificationAnalytics.h"

namespace KvKit {

// Messages that the device shows while the player is away.
//
//   auto& notifications = KvNotificationSystem::Instance();
//   notifications.Send({200, "Cratewyn", "Your vase is sold!", 3600, "PawnShop"});    // in an hour
//   notifications.CleanNotifications();                                               // the player is back
//
// Rules:
// - Nothing is sent while the player doesn't want notifications. What is scheduled by then still comes.
// - What was scheduled is remembered across runs, so that the next one can cancel it, or know which one opened
//   the game.
// - Of two with the same id, the device shows the later one.
class KvNotificationSystem final : public KvSingleton<KvNotificationSystem> {
 public:
  static constexpr std::string_view NOTIFICATION_ALLOWED_KEY = "_Kv_isNotificationAllowed";  // in the EngineStore
  static constexpr std::string_view NOTIFICATIONS_KEY = "_KvNotifications";                  // a stored object

  bool IsNotificationAllowed() const;
  void EnableNotifications() { Allow(true); }
  void DisableNotifications() { Allow(false); }

  void Send(KvLocalNotification notification);
  void CancelNotification(const KvLocalNotification& notification);
  void CleanNotifications();  // cancels all, and takes away those that have been shown
  const KvLocalNotification* GetNotification(int notificationId) const;

  // Which one the player has tapped to open the game; -1 when it was opened otherwise.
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
