#include "game/startup/screens/AppController.h"

#include "engine/core/AppEvents.h"
#include "framework/core/signals/GameServices.h"
#include "game/notifications/LocalNotificationController.h"

namespace Gavelon {

void AppController::Started() {
  const auto notifications = [] { return GameServices::FindService<LocalNotificationController>(); };
  auto& app = System<AppEvents>();
  app.GotFocus.Listen(*this, [=] {
    if (auto* controller = notifications()) controller->CleanNotifications();
  });
  app.LostFocus.Listen(*this, [=] {
    if (auto* controller = notifications()) controller->SendNotifications();
  });
}

}  // namespace Gavelon
