#pragma once

#include "engine/core/Component.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Moves the progress bar that it is added to. The bar glides to what was reached, and while nothing is reported it
// creeps on, ever slower: it never arrives by itself, but nobody takes a slow connection for a game that hangs.
class LoadingBar final : public Component {
 public:
  float Reached = 0;  // from 0 to 1

  void Update() override;
};

}  // namespace Gavelon
