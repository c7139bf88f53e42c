#pragma once

#include "engine/motion/Animator.h"
#include "engine/ui/Widgets.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Zooms in on the lot for as long as the player holds its button; sliding the finger sideways pans. A tap shows the
// hint to hold the button. It is hidden until the bidding starts, and while the player chooses the target of a power.
class InspectController final : public Component {
 public:
  Ref<Animator> hint;

  void ZoomIn();
  void ZoomOut();

  void Started() override;
  void Disabled() override { ZoomOut(); }

 private:
  bool isZoomedIn = false;
  double pressedAt = 0;
};

Button& AddZoomControl(WidgetParent parent);

}  // namespace Gavelon
