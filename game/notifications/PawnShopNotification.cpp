/*
 * Makes at most one reminder, for the sale that ends soonest among those that last long enough.
 * The text's key and the minimum wait are read once, in the constructor. On each loss of focus the
 * client database supplies the ids of the timers and the model supplies their ends, so a sale
 * needs both to be found.
 */
#include "game/notifications/PawnShopNotification.h"

#include <cmath>
#include <utility>

#include "engine/data/Json.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/persistence/SQLDatabase.h"
#include "framework/services/remoteconfig/IRemoteConfig.h"
#include "game/core/api/ServerClock.h"
#include "game/core/constants/RemoteConfigKeys.h"
#include "game/notifications/NotificationMessage.h"
#include "game/pawnshop/shop/IPawnShopModel.h"
#include "game/pawnshop/shop/PawnShopTimersDAO.h"

namespace Gavelon {

PawnShopNotification::PawnShopNotification(const IPawnShopModel& pawnShop, SQLDatabase& clientDatabase)
    : model(pawnShop), database(clientDatabase) {
  const JsonDocument config(KvApp::RemoteConfig().GetValue(RemoteConfigKeys::PawnShopNotification));
  messageKey = config["I2Message"].Text();
  // The member's initial 30 is passed as the fallback and stays if the configuration has no
  // number.
  triggerMinutes = config["TriggerMinutes"].Int(triggerMinutes);
}

std::vector<KvLocalNotification> PawnShopNotification::OnApplicationLoseFocusNotificationsList() {
  auto notification = GetPawnShopNotification(triggerMinutes);
  if (!notification) return {};
  KvDebug::Log(
      Format("[PawnShopNotification] Notification scheduled for {0} seconds.", notification->secondsToTrigger));
  return {std::move(*notification)};
}

std::optional<KvLocalNotification> PawnShopNotification::GetPawnShopNotification(int minTriggerMinutesTime) const {
  const DateTime now = System<ServerClock>().UtcNow();
  std::optional<int> soonest;
  for (const auto& row : database.ReadQuery<PawnShopTimersDAO>(TableOf<PawnShopTimersDAO>().SelectAll,
                                                               "The sales of the pawn shop can't be read: {0}")) {
    const auto timer = model.GetTimerById(row.TimerId);
    // A stored row may name a timer that the model doesn't have.
    if (!timer || timer->IsFinished(now)) continue;
    // The cast drops the fraction and the added minute puts the reminder after the end: 45.5
    // becomes 46.
    const int minutes = static_cast<int>((timer->TimerEnd - now).TotalMinutes()) + 1;
    // While nothing is found, the fallback is one more than this sale's minutes, so the first one
    // that is long enough is taken.
    if (minutes >= minTriggerMinutesTime && minutes < soonest.value_or(minutes + 1)) soonest = minutes;
  }
  auto message = NotificationMessage(messageKey);
  if (!soonest || !message) return std::nullopt;
  return KvLocalNotification(200, "Cratewyn", std::move(*message), std::int64_t{60} * *soonest, "PawnShop");
}

}  // namespace Gavelon
