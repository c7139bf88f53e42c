#pragma once

#include <algorithm>
#include <utility>

#include "engine/core/Waits.h"
#include "framework/KvKit.h"

namespace KvKit {

// The pauses between attempts, in real time: each is twice as long as the one before, up to half a minute. Without that
// end, a player whose connection was gone for an hour would wait for another one.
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
