/*
 * Shapes the 64-bit draws of one seeded generator into ranges, fractions, ids and texts. Each draw
 * advances that generator, so with a fixed seed the order of calls decides the results.
 */
#include "engine/data/Random.h"

#include <fmt/format.h>

namespace Engine {

Random::Random() {
  std::random_device device;
  std::seed_seq seeds{device(), device(), device(), device(), device(), device(), device(), device()};
  generator.seed(seeds);
}

// The distribution includes both ends, hence below - 1: Int(0, 3) gives 0, 1 or 2. An empty range
// uses up no draw.
int Random::Int(int from, int below) {
  return from < below ? std::uniform_int_distribution(from, below - 1)(generator) : from;
}

float Random::Float(float from, float below) {
  const float share = static_cast<float>(generator() >> 40) * 0x1p-24f;  // 24 bits: never rounds up to 1
  return from + (below - from) * share;
}

// The third group therefore starts with 4, and the fourth with 8, 9, a or b.
std::string Random::Guid() {
  const std::uint64_t high = (generator() & ~0xF000ull) | 0x4000;       // version 4: random
  const std::uint64_t low = generator() >> 2 | std::uint64_t{1} << 63;  // the variant's two bits, 10
  return fmt::format("{:08x}-{:04x}-{:04x}-{:04x}-{:012x}", high >> 32, high >> 16 & 0xFFFF, high & 0xFFFF, low >> 48,
                     low & 0xFFFF'FFFF'FFFF);
}

std::string Random::Characters(int count, std::string_view alphabet) {
  std::string characters;
  for (int i = 0; i < count; ++i) characters += Pick(alphabet);
  return characters;
}

}  // namespace Engine
