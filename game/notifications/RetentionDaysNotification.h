#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/notifications/LocalNotificationController.h"

namespace Gavelon {

// Asks the player back, some days after they have left. The remote configuration says when, by the days that have
// passed since the player's first session.
class RetentionDaysNotification final : public INotificationProvider {
 public:
  RetentionDaysNotification();

  std::vector<KvLocalNotification> OnApplicationLoseFocusNotificationsList() override;
  // For the debug tools. Empty in a build without them.
  static std::optional<KvLocalNotification> GetRetentionNotificationForTest(int timeSeconds);

 private:
  struct Rule {
    int RuleDays = 0;       // the rule applies on this day after the first session
    std::string I2Message;  // the key of a text
    int DaysToTrigger = 0;  // counted from when the player leaves
  };
  static std::vector<Rule> ReadRules();

  DateTime firstSession;  // a UTC date
  std::vector<Rule> rules = ReadRules();
};

}  // namespace Gavelon
