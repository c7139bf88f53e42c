#include "bench/Report.h"

#include <algorithm>
#include <chrono>
#include <fmt/format.h>

namespace {

using Microseconds = std::chrono::duration<double, std::micro>;

Microseconds TimeOf(const std::function<void()>& work) {
  const auto start = std::chrono::steady_clock::now();
  work();
  return std::chrono::steady_clock::now() - start;
}

}  // namespace

// Both take turns, and the best time of each counts: whatever else the machine does only ever adds.
void Report::Compare(std::string_view name, double promisedRatio, const std::function<void()>& ours,
                     const std::function<void()>& bare) {
  Microseconds bestOurs = TimeOf(ours), bestBare = TimeOf(bare);
  const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(1);
  while (std::chrono::steady_clock::now() < end) {
    bestOurs = std::min(bestOurs, TimeOf(ours));
    bestBare = std::min(bestBare, TimeOf(bare));
  }
  const double ratio = bestOurs / bestBare;
  const bool keeps = ratio <= promisedRatio;
  kept = kept && keeps;
  fmt::print("{:<44} {:>10.1f} us   bare {:>10.1f} us   ratio {:>5.2f}   promised {:.2f}{}\n", name, bestOurs.count(),
             bestBare.count(), ratio, promisedRatio, keeps ? "" : "   BROKEN");
}
