#pragma once

#include <string>

#include "framework/core/analytics/IAnalytics.h"

namespace KvKit {

// The analytics events about notifications.
class NotificationAnalytics {
 public:
  explicit NotificationAnalytics(IAnalytics& analyticsSender) : analytics(analyticsSender) {}

  void LogChangeLocalNotification(bool enabled) {
    analytics.SendEvent("kv_change_local_notification", {{"tlocal_notification", enabled}});
  }
  void LogNotificationClicked(bool isLocal, const std::string& notificationId, const std::string& notificationType) {
    analytics.SendEvent(
        "kv_notifications_clicked",
        {{"is_local", isLocal}, {"notification_id", notificationId}, {"notification_type", notificationType}});
  }

 private:
  IAnalytics& analytics;
};

}  // namespace KvKit
