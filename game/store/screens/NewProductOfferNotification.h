#pragma once

#include "engine/core/Component.h"
#include "engine/core/Task.h"
#include "engine/ui/Widgets.h"
#include "game/Gavelon.h"

namespace Gavelon {

// A red dot on the lobby's way to the store, while an offer there is new to the player and the tutorial is finished.
class NewProductOfferNotification final : public Component {
 public:
  Ref<Widget> newOfferBadge;

  void Started() override;

 private:
  Task<> Refresh();

  Task<> refreshing;
};

NewProductOfferNotification& AddNewOfferBadge(Button& tab);

}  // namespace Gavelon
