#pragma once

#include <type_traits>

#include "engine/core/Waits.h"
#include "framework/KvKit.h"

namespace KvKit {

// Waits for results that aren't needed to play, for a few seconds in all, however many services are silent. A task that
// takes longer goes on, so its model has the result the next time.
//
//   Patience patience;  // a member of the screen or sequence that waits
//   if (const auto chest = co_await patience.Await(chests.GetPendingChest())) Offer(*chest);
//
// Returns a T{} if late, so pass only tasks that read: one that also marks its result as shown would lose it.
class Patience : public Owner {
 public:
  static constexpr double Limit = 3;  // seconds

  explicit Patience(double seconds = Limit) : limit(seconds) {}

  template <class T>
  Task<T> Await(Task<T> task) {
    const double start = Now();
    co_await Until([&] { return task.IsFinished() || Now() - start >= left; });
    left -= Now() - start;
    if (task.IsFinished()) co_return co_await task;
    if constexpr (!std::is_void_v<T>) co_return T{};
  }

  bool IsOver() const { return left <= 0; }
  void Renew() { left = limit; }

 private:
  static double Now() { return System<Clock>().RealTime(); }

  double limit;
  double left = limit;
};

}  // namespace KvKit
