#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/notifications/LocalNotificationController.h"

namespace KvKit {
class SQLDatabase;
}

namespace Gavelon {

class IPawnShopModel;

// Tells the player that a customer has come for something that is on sale in the pawn shop.
class PawnShopNotification final : public INotificationProvider {
 public:
  PawnShopNotification(const IPawnShopModel& pawnShop, SQLDatabase& clientDatabase);

  std::vector<KvLocalNotification> OnApplicationLoseFocusNotificationsList() override;
  // For the sale that ends first, of those that take at least so many minutes. Empty without any.
  std::optional<KvLocalNotification> GetPawnShopNotification(int minTriggerMinutesTime) const;

 private:
  const IPawnShopModel& model;
  SQLDatabase& database;
  std::string messageKey;
  int triggerMinutes = 30;
};

}  // namespace Gavelon
