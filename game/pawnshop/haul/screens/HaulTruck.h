#pragma once

#include <vector>

#include "engine/motion/Tween.h"
#include "engine/ui/ParticleBurst.h"
#include "engine/ui/Widgets.h"
#include "game/Gavelon.h"

namespace Gavelon {

// The truck that brings the winnings home. Just move it: the wheels turn with the road, the body leans and bounces on
// its springs, and the engine smokes.
//
//   HaulTruck& truck = AddHaulTruck(yard, "Truck", 620);
//   truck.DriveTo(0, 1.7, Ease::OutQuad);         // from the right edge, backwards
//   truck.Load(card.ScreenPosition());            // a box flies aboard from there
class HaulTruck final : public Component {
 public:
  Ref<Widget> body;
  std::vector<Ref<Widget>> wheels;
  Ref<Widget> cargo;
  Ref<Widget> exhaust;
  Ref<Label> plate;

  // To a distance from its place, in units of the screen.
  Tween DriveTo(float x, double seconds, Ease ease);
  Widget& AddBox();                           // one that is aboard from the start
  void Load(Vector2 from, double delay = 0);  // one that flies aboard from a point of the screen
  // Takes the box away that was loaded last, and returns where on the screen it was.
  Vector2 TakeBox();

  void Started() override;
  void Update() override;

 private:
  struct Spring {
    float Position = 0, Velocity = 0;
    void Step(float force, float seconds);
  };

  void Puff(float speed, float seconds);

  Spring pitch;   // in degrees; braking and starting push it
  Spring height;  // boxes push it when they land
  float lastX = 0, lastSpeed = 0, untilPuff = 0;
  int boxCount = 0;
  std::vector<Ref<ParticleBurst>> smoke;  // each puff is used again when it has faded
};

// `size` is the truck's length.
HaulTruck& AddHaulTruck(WidgetParent parent, std::string name, float size);

// Throws a box in an arc from a point of the screen to the widget's own place, before everything else.
Tween ThrowFrom(Owner& owner, Widget& box, Vector2 from, double delay = 0);

inline constexpr double ThrowSeconds = 0.45;

}  // namespace Gavelon
