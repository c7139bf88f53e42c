#pragma once

#include <cstdint>
#include <functional>
#include <iterator>
#include <random>
#include <string>
#include <string_view>
#include <utility>

// A random number generator. There is no global one: code owns its generator or receives one, so that tests can seed
// it.
//
// A seed gives the same draws in every run of the same build, and no more than that is promised: sequences that other
// clients must reproduce have a generator of their own. Not for keys or passwords.

namespace Engine {

class Random {
 public:
  Random();  // seeded by the device
  explicit Random(std::uint64_t seed) : generator(seed) {}

  int Int(int from, int below);          // `from` when the range is empty
  float Float() { return Float(0, 1); }  // 0 <= x < 1
  float Float(float from, float below);
  bool Chance(float probability) { return Float() < probability; }

  std::uint64_t NewSeed() { return generator(); }  // for another generator
  std::string Guid();                              // "3f2504e0-4f89-41d3-9a0c-0305e82c3301"
  std::string Characters(int count, std::string_view alphabet = LettersAndDigits);

  // One item of a list that isn't empty.
  template <class List>
  auto& Pick(List& list) {
    return list[static_cast<std::size_t>(Int(0, static_cast<int>(std::size(list))))];
  }

  // The same, with a chance in proportion to the item's weight: a member or a function of it.
  template <class List, class Weight>
  decltype(auto) PickWeighted(const List& list, Weight weight) {
    double total = 0;
    for (const auto& item : list) total += std::invoke(weight, item);
    double left = Float() * total;
    for (auto item = std::begin(list); item != std::end(list); ++item)
      if ((left -= std::invoke(weight, *item)) < 0) return *item;
    return *std::begin(list);  // rounding has left a remainder
  }

  template <class List>
  void Shuffle(List& list) {
    for (int left = static_cast<int>(std::size(list)); left > 1; --left) {
      std::swap(list[static_cast<std::size_t>(Int(0, left))], list[static_cast<std::size_t>(left - 1)]);
    }
  }

  static constexpr std::string_view LettersAndDigits = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789";

 private:
  std::mt19937_64 generator;
};

}  // namespace Engine
