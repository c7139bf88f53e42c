#pragma once

#include <cstdint>
#include <optional>
#include <utility>
#include <vector>

#include "engine/data/Random.h"
#include "framework/KvKit.h"

namespace KvKit {

// Picks items at random in proportion to their weights: {{"a", 1}, {"b", 3}} gives "b" in three draws of four.
template <class T>
class WeightedRandom {
 public:
  explicit WeightedRandom(std::vector<std::pair<T, int>> itemsAndWeights) : items(std::move(itemsAndWeights)) {
    for (const auto& [item, weight] : items) sumOfWeight += weight;
  }

  // Empty when no item has a weight.
  std::optional<T> GetItem() { return Draw(random); }
  // The same seed gives the same item, and doesn't affect other draws.
  std::optional<T> GetItem(std::uint64_t seed) const {
    Random seeded(seed);
    return Draw(seeded);
  }

 private:
  std::optional<T> Draw(Random& generator) const {
    int left = generator.Int(0, sumOfWeight);
    for (const auto& [item, weight] : items) {
      if (left < weight) return item;
      left -= weight;
    }
    return std::nullopt;
  }

  std::vector<std::pair<T, int>> items;
  int sumOfWeight = 0;
  Random random;
};

}  // namespace KvKit
