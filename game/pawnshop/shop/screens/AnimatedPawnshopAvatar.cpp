#include "game/pawnshop/shop/screens/AnimatedPawnshopAvatar.h"

#include <cmath>
#include <cstdint>

#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/core/Runtime.h"
#include "engine/data/Random.h"

namespace Gavelon {
namespace {

// The slope of the noise at a whole number: -1 to 1.
float SlopeAt(float whole) {
  auto bits = static_cast<std::uint32_t>(static_cast<std::int32_t>(whole)) * 2654435761u;
  bits ^= bits >> 15;
  return static_cast<float>(bits & 0xFFFF) / 32767.5f - 1;
}

// Perlin noise along a line, from 0 to 1.
float Noise(float at) {
  const float whole = std::floor(at), part = at - whole;
  const float blend = part * part * part * (part * (part * 6 - 15) + 10);
  return 0.5f + std::lerp(SlopeAt(whole) * part, SlopeAt(whole + 1) * (part - 1), blend);
}

}  // namespace

void AnimatedPawnshopAvatar::Created() {
  Random random;
  seed = {static_cast<float>(random.Int(-999, 999)), static_cast<float>(random.Int(-999, 999))};
  initialPosition = GetObject().Position;
}

void AnimatedPawnshopAvatar::Update() {
  const auto time = static_cast<float>(System<Clock>().GameTime());
  const Vector2 offset{PosAmplitude.x * (Noise(seed.x + PosSpeed.x * time) - 0.5f),
                       PosAmplitude.y * (Noise(seed.y + PosSpeed.y * time) - 0.5f)};
  GetObject().Position = {initialPosition.x + offset.x, initialPosition.y + offset.y, 0};
}

}  // namespace Gavelon
