#pragma once

#include "engine/core/Object.h"
#include "game/Gavelon.h"

namespace Gavelon {

// The calculator's scan of a lot. On each CalculatorScanSignal, a grid sweeps from its place to the depth 0.
class AuctionMathScan final : public Component {
 public:
  Ref<Object> grid;

  void Created() override;

 private:
  void Scan();

  float restingDepth = 0;
};

// Adds an upright grid to a world, at the back of a room of this size whose front is at the parent's origin.
void AddMathScan(Object& room, float width, float depth);

}  // namespace Gavelon
