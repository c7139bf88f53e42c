#pragma once

#include "engine/core/Component.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Makes the button of its object close the shelves.
class ClosePawnShopButton final : public Component {
 public:
  void Created() override;
};

}  // namespace Gavelon
