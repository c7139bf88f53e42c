/*
 * Draws eight dots on a circle and fades them by the clock alone, so the brightest one appears to
 * run clockwise without any stored state.
 */
#include "engine/ui/Spinner.h"

#include <cmath>
#include <numbers>

#include "engine/core/Clock.h"
#include "engine/core/Runtime.h"

namespace Engine {

void Spinner::Draw(Canvas& canvas, const Rect& bounds) {
  constexpr int count = 8;
  const double lead = System<Clock>().RealTime() * count;
  const float dot = bounds.width / 5, radius = (bounds.width - dot) / 2;
  for (int i = 0; i < count; ++i) {
    const float angle = -2 * std::numbers::pi_v<float> * static_cast<float>(i) / count;
    // With floor(lead) at 10, dot 2 has age 0 and dot 0 has 2/8. The added multiple of count
    // changes no remainder, but keeps the operand of fmod from going negative.
    const auto age = static_cast<float>(std::fmod(std::floor(lead) - i + count * 1e6, count)) / count;
    Color color = Dots;
    color.a *= 1 - 0.8f * age;
    const Vector2 center = bounds.Center() + Vector2{std::cos(angle), std::sin(angle)} * radius;
    canvas.DrawBox({center.x - dot / 2, center.y - dot / 2, dot, dot},
                   {.top = color, .bottom = color, .radius = dot / 2, .borderColor = {}});
  }
}

}  // namespace Engine
