#pragma once

#include "engine/core/Component.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Animates the progress bar on its object. The bar glides to `Reached`. Between reports it keeps creeping towards the
// end, ever more slowly, so that a slow connection doesn't look like a frozen game.
class LoadingBar final : public Component {
 public:
  float Reached = 0;  // from 0 to 1

  void Update() override;
};

}  // namespace Gavelon
