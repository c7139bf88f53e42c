#pragma once

#include <string>

#include "engine/ui/Widgets.h"
#include "game/Gavelon.h"

namespace Gavelon {

// A pill with the profit of an offer against the list price: "+25%" on green, "0%" on amber, "-10%" on red.
class ProfitBadge final : public Box {
 public:
  Ref<Label> text;

  void Show(int listPrice, int offer);
};

ProfitBadge& AddProfitBadge(WidgetParent parent, std::string name, float height = 84);

}  // namespace Gavelon
