#pragma once

#include "engine/core/Component.h"
#include "engine/core/Task.h"
#include "engine/ui/Widgets.h"
#include "game/Gavelon.h"

namespace Gavelon {

// The badge on the pawn shop's tab: a customer is waiting, or there is something to put on a shelf. It stays hidden
// while the shop is open or still locked, and looks again when the next timer ends.
class PawnShopNotificationBadge final : public Component {
 public:
  Ref<Image> sellPicture;
  Ref<Image> collectPicture;

  void Started() override;

 private:
  enum class NotificationBadge { None, RequireCollect, RequireSell };

  void Refresh();
  Task<> FollowTimers();
  void SetBadge(NotificationBadge badge);

  bool pawnShopFocus = false;
  Task<> following;
};

PawnShopNotificationBadge& AddPawnShopBadge(Button& tab);

}  // namespace Gavelon
