#pragma once

#include <utility>

#include "engine/core/Waits.h"
#include "framework/KvKit.h"

namespace KvKit {

// The pauses between attempts, in real time: each is twice as long as the one before.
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
  explicit BackOff(double firstPause, double growsBy = 2) : pause(firstPause), growth(growsBy) {}

  auto Next() { return RealSeconds(std::exchange(pause, pause * growth)); }

 private:
  double pause;  // seconds
  double growth;
};

}  // namespace KvKit
