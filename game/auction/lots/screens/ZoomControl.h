#pragma once

#include "engine/ui/Widgets.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Zooms in on the lot for as long as the player holds its button; sliding the finger sideways pans. The button is
// hidden until the bidding starts, and while the player chooses the target of a power.
class InspectController final : public Component {
 public:
  void ZoomIn();
  void ZoomOut();

  void Started() override;
  void Disabled() override { ZoomOut(); }

 private:
  bool isZoomedIn = false;
};

Button& AddZoomControl(WidgetParent parent);

}  // namespace Gavelon
