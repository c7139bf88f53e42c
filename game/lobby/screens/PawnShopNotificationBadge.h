#pragma once

#include <optional>

#include "engine/core/Component.h"
#include "engine/core/Task.h"
#include "engine/data/DateTime.h"
#include "engine/ui/Widgets.h"
#include "game/Gavelon.h"

namespace Gavelon {

// The badge on the pawn shop's tab: a customer is waiting, or there is something to put on a shelf. It stays hidden
// while the shop is open, and looks again when the next timer ends.
class PawnShopNotificationBadge final : public Component {
 public:
  Ref<Image> sellPicture;
  Ref<Image> collectPicture;

  void Started() override;
  void Update() override;

 private:
  enum class NotificationBadge { None, RequireCollect, RequireSell };

  Task<> UpdateState();
  void SetBadge(NotificationBadge badge);

  bool pawnShopFocus = false;
  std::optional<DateTime> nextTimerEnd;
};

PawnShopNotificationBadge& AddPawnShopBadge(Button& tab);

}  // namespace Gavelon
