#pragma once

#include <algorithm>
#include <utility>

#include "engine/core/Waits.h"
#include "framework/KvKit.h"

namespace KvKit {

// Exponential back-off between retries, in real time: each pause is twice as long as the last, up to 30 seconds.
// Without that limit, a player who was offline for an hour would have to wait another hour.
//
//   for (BackOff pause(0.5);; co_await pause.Next()) {
//     try {
//       co_return co_await Login();
//     } catch (const KvException& failure) {
//       ShowError(failure);
//     }
//   }
class BackOff {
 public:
  static constexpr double Longest = 30;  // seconds

  explicit BackOff(double firstPause) : pause(firstPause) {}

  auto Next() { return RealSeconds(std::exchange(pause, std::min(2 * pause, Longest))); }

 private:
  double pause;
};

}  // namespace KvKit
