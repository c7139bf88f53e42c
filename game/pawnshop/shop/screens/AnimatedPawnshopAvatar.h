#pragma once

#include "engine/core/Component.h"
#include "engine/core/Vector.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Lets a picture of the pawn shop float gently around its place. No two of them move alike.
class AnimatedPawnshopAvatar final : public Component {
 public:
  Vector2 PosAmplitude{16, 22};  // how far it floats in all, in units
  Vector2 PosSpeed{0.5f, 0.7f};

  void Created() override;
  void Update() override;

 private:
  Vector2 seed;
  Vector3 initialPosition;
};

}  // namespace Gavelon
