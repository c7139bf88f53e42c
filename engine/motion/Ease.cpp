/*
 * Turns linear progress into eased progress. One small function describes each family of curves,
 * and two helpers derive the mirrored and the two-sided forms from it. Progress is limited to the
 * range from 0 to 1 before a curve is chosen, so each move starts and ends on its values whatever
 * a curve's rounding.
 */
#include "engine/motion/Ease.h"

#include <cmath>
#include <numbers>

namespace Engine {

namespace {

constexpr float Pi = std::numbers::pi_v<float>;
constexpr float Swing = 1.70158f;  // overshoots by 10 %

// Four parabolas that meet at 1, where the ball hits the ground. Between the hits the value dips
// to 0.75, 0.9375 and 0.984375. This is the Out form, unlike the other curves here.
float Bounce(float t) {
  const float steep = 7.5625f;
  if (t < 1 / 2.75f) return steep * t * t;
  if (t < 2 / 2.75f) return steep * (t - 1.5f / 2.75f) * (t - 1.5f / 2.75f) + 0.75f;
  if (t < 2.5f / 2.75f) return steep * (t - 2.25f / 2.75f) * (t - 2.25f / 2.75f) + 0.9375f;
  return steep * (t - 2.625f / 2.75f) * (t - 2.625f / 2.75f) + 0.984375f;
}

float Sine(float t) { return 1 - std::cos(t * Pi / 2); }
float Quad(float t) { return t * t; }
float Cubic(float t) { return t * t * t; }
// Negative until t passes Swing / (Swing + 1), about 0.63: this is the step back before the start.
float Back(float t) { return t * t * ((Swing + 1) * t - Swing); }
float Circ(float t) { return 1 - std::sqrt(1 - t * t); }

// Each curve is defined by its In form; the Out form is its mirror image.
float Out(float (*in)(float), float t) { return 1 - in(1 - t); }
float InOut(float (*in)(float), float t) { return t < 0.5f ? in(2 * t) / 2 : 1 - in(2 - 2 * t) / 2; }

}  // namespace

float Eased(Ease ease, float progress) {
  if (progress <= 0) return 0;
  if (progress >= 1) return 1;
  switch (ease) {
    case Ease::Linear:
      return progress;
    case Ease::InSine:
      return Sine(progress);
    case Ease::OutSine:
      return Out(Sine, progress);
    case Ease::InOutSine:
      return InOut(Sine, progress);
    case Ease::InQuad:
      return Quad(progress);
    case Ease::OutQuad:
      return Out(Quad, progress);
    case Ease::InOutQuad:
      return InOut(Quad, progress);
    case Ease::InCubic:
      return Cubic(progress);
    case Ease::OutCubic:
      return Out(Cubic, progress);
    case Ease::InOutCubic:
      return InOut(Cubic, progress);
    case Ease::InBack:
      return Back(progress);
    case Ease::OutBack:
      return Out(Back, progress);
    case Ease::InOutBack:
      return InOut(Back, progress);
    case Ease::InCirc:
      return Circ(progress);
    case Ease::OutCirc:
      return Out(Circ, progress);
    case Ease::InBounce:
      // Mirroring the Out form gives the In form.
      return Out(Bounce, progress);
    case Ease::OutBounce:
      return Bounce(progress);
  }
  return progress;
}

}  // namespace Engine
