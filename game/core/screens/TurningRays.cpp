#include "game/core/screens/TurningRays.h"

#include "engine/motion/Animator.h"

namespace Gavelon {

static const AnimatorController TurningMotion{
    .States = {{.Name = "Turn", .Length = 24, .Moves = {RotateTo(-360, Ease::Linear)}, .Loop = MoveLoop::Again}}};

Image& AddTurningRays(WidgetParent parent, float size) {
  Image& rays = AddImage(parent, "Rays", "Milestones/rays").Sized(size, size);
  rays.IgnoresLayout = true;
  rays.GetObject().Add<Animator>(TurningMotion);
  return rays;
}

}  // namespace Gavelon
