#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/notifications/LocalNotificationController.h"

namespace Gavelon {

class MilestoneProgressionModel;

// Reminds the player of the next city, two days after they have left. The remote configuration has a message for each
// rank, which it calls "CityIndex".
class ProgressionNotification final : public INotificationProvider {
 public:
  explicit ProgressionNotification(const MilestoneProgressionModel& milestones);

  std::vector<KvLocalNotification> OnApplicationLoseFocusNotificationsList() override;
  // Empty when the index has no message.
  std::optional<KvLocalNotification> GetProgressionLocalNotificationForCity(int cityIndex, int secondsTrigger) const;

 private:
  struct CityMessage {
    int CityIndex = 0;
    std::string I2Message;  // the key of a text
  };

  const MilestoneProgressionModel& milestoneModel;
  std::vector<CityMessage> messages;
};

}  // namespace Gavelon
