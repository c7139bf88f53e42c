/*
 * Draws reproducible numbers from a seed. The constructor fills and mixes a table of 55 numbers; a
 * draw then subtracts two of them, 21 slots apart, and writes the result back, so what a call
 * yields depends on the calls before it.
 */
#include "game/auction/lots/LayoutRandom.h"

#include <cstdlib>
#include <limits>
#include <utility>

namespace Gavelon {
namespace {

constexpr std::int32_t IntMax = std::numeric_limits<std::int32_t>::max();

// Overflows for many seeds, and must then wrap in 32 bits.
std::int32_t Subtract(std::int32_t a, std::int32_t b) { return std::int32_t(std::uint32_t(a) - std::uint32_t(b)); }

std::int32_t Raised(std::int32_t value) { return value < 0 ? value + IntMax : value; }

}  // namespace

LayoutRandom::LayoutRandom(std::int32_t seed) {
  // The smallest seed has no positive counterpart in 32 bits and counts as IntMax. Seeds 42 and
  // -42 give the same table.
  std::int32_t mj = 161803398 - (seed < -IntMax ? IntMax : std::abs(seed)), mk = 1;
  seedArray[55] = mj;
  for (std::size_t i = 1; i < 55; ++i) {
    // As 21 and 55 share no factor, this reaches slots 1 to 54 once each: 21, 42, 8 and so on.
    seedArray[21 * i % 55] = mk;
    mj = std::exchange(mk, Raised(Subtract(mj, mk)));
  }
  for (int pass = 0; pass < 4; ++pass)
    for (std::size_t i = 1; i <= 55; ++i) seedArray[i] = Raised(Subtract(seedArray[i], seedArray[1 + (i + 30) % 55]));
}

std::int32_t LayoutRandom::Draw() {
  inext = inext % 55 + 1;
  inextp = inextp % 55 + 1;
  const std::int32_t difference = Subtract(seedArray[inext], seedArray[inextp]);
  // IntMax itself would make NextDouble reach 1, beyond its range.
  return seedArray[inext] = Raised(difference == IntMax ? IntMax - 1 : difference);
}

double LayoutRandom::NextDouble() { return Draw() * (1.0 / IntMax); }

int LayoutRandom::Next(int min, int max) { return min + static_cast<int>(NextDouble() * (max - min)); }

}  // namespace Gavelon
