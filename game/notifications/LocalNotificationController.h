#pragma once

#include <optional>
#include <vector>

#include "framework/services/notifications/KvLocalNotification.h"
#include "game/Gavelon.h"
#include "game/notifications/LocalNotificationConfig.h"

namespace Gavelon {

// A feature that has reasons to remind an absent player.
class INotificationProvider {
 public:
  virtual ~INotificationProvider() = default;
  // Called when the game loses the focus: what the device shall show if the player stays away. May be empty.
  virtual std::vector<KvLocalNotification> OnApplicationLoseFocusNotificationsList() = 0;
};

// Schedules the reminders of all providers when the player leaves, and cancels them when the player is back. The
// AppController passes on the focus.
//
//   auto& notifications = GameServices::GetService<LocalNotificationController>();
//   notifications.RegisterNotificationProvider(pawnShopReminder);   // which must live as long as the game
//   notifications.DisableNotifications();                           // the player's choice, kept across runs
//
// Rules:
// - What would arrive in the quiet hours arrives at their end. If several of a provider then come together, only the
//   last is sent: when the season is over, it isn't "about to end" any more.
// - A provider's ids are its lowest ones: an id that is lower than the last one used is replaced by the next free one,
//   so no notification replaces another.
class LocalNotificationController {
 public:
  // Cancels what an earlier run has scheduled: its player is back, but the start's focus came before this controller.
  LocalNotificationController();

  void RegisterNotificationProvider(INotificationProvider& provider);
  void UnregisterNotificationProvider(INotificationProvider& provider);

  void SendNotifications();
  void CleanNotifications();

  bool IsLocalNotificationAllowed() const;
  void EnableNotifications();
  void DisableNotifications();

 private:
  void Postpone(KvLocalNotification& notification) const;
  void Schedule(KvLocalNotification notification);

  std::vector<INotificationProvider*> notificationProviders;  // in the order of their registration
  std::optional<LocalNotificationConfig> localNotificationConfig = LocalNotificationConfig::Load();
  int nextAvailableNotification = 1;
};

}  // namespace Gavelon
