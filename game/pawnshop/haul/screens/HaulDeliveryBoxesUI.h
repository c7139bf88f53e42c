#pragma once

#include "engine/motion/Timeline.h"
#include "game/pawnshop/haul/screens/HaulTruck.h"

namespace Gavelon {

// A small truck brings what the player has kept: it stops in the lobby's street, drops some boxes and leaves. The scene
// lies over the lobby, lets all taps through, and closes by itself.
class HaulDeliveryBoxesUI final : public Component {
 public:
  Ref<Widget> street;
  Ref<HaulTruck> truck;
  Ref<Timeline> timeline;

  void Started() override;

 private:
  void DropBox(Vector2 place);
  void TruckAnimationFinished();
};

void BuildHaulDelivery(Object& root);

}  // namespace Gavelon
