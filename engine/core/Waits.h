/*
 * Provides the waits a task can suspend on with co_await. Each function at the end builds a wait
 * object, and all but Until hand it a list that belongs to the Loop system. When the object's Wait
 * override runs, it enters the object itself in a list of the Loop, by reference and not as a
 * copy. A wait for a time carries its due time, and a wait for a condition carries the test and
 * any exception it threw.
 */
#pragma once

#include <exception>
#include <utility>

#include "engine/core/Clock.h"
#include "engine/core/Loop.h"
#include "engine/core/Runtime.h"
#include "engine/core/Task.h"

// What a task can wait for, besides another task and a Lock:
//
//   co_await NextFrame();
//   co_await EndOfFrame();
//   co_await Seconds(0.45);           // game time, which follows Clock::Scale
//   co_await RealSeconds(1);          // real time
//   co_await Until([=] { return animator->IsDone(); });   // tested every frame; doesn't suspend if already true
namespace Engine {

namespace Detail {

class [[nodiscard]] ListWait : public Waiter {
 public:
  explicit ListWait(List<Waiter>& waitsIn) : list(waitsIn) {}
  bool await_ready() const { return false; }
  void await_resume() const {}

 protected:
  void Wait() override { list.PushBack(*this); }

 private:
  List<Waiter>& list;
};

class [[nodiscard]] TimeWait : public TimeWaiter {
 public:
  TimeWait(double until, List<TimeWaiter>& waitsIn) : list(waitsIn) { due = until; }
  // Suspends even if the time is already due, so Seconds(0) still gives up control once.
  bool await_ready() const { return false; }
  void await_resume() const {}

 protected:
  void Wait() override { System<Loop>().WaitFor(*this, list); }

 private:
  List<TimeWaiter>& list;
};

template <class Condition>
class [[nodiscard]] ConditionWait : public ConditionWaiter {
 public:
  explicit ConditionWait(Condition test) : condition(std::move(test)) {}
  bool await_ready() { return condition(); }
  void await_resume() const {
    if (error) std::rethrow_exception(error);
  }
  bool Holds() override {
    try {
      return condition();
    } catch (...) {
      // The exception is kept and the condition reported as met; await_resume then throws it
      // inside the waiting task, where the task can catch it.
      error = std::current_exception();
      return true;
    }
  }

 protected:
  void Wait() override { System<Loop>().conditions.PushBack(*this); }

 private:
  Condition condition;
  std::exception_ptr error;
};

}  // namespace Detail

inline Detail::ListWait NextFrame() { return Detail::ListWait(System<Loop>().nextFrame); }
inline Detail::ListWait EndOfFrame() { return Detail::ListWait(System<Loop>().endOfFrame); }

inline Detail::TimeWait Seconds(double seconds) {
  // The due time is fixed by this call and not by the co_await: Seconds(2) made at game time 10 is
  // due at 12, however late it is awaited.
  return Detail::TimeWait(System<Clock>().GameTime() + seconds, System<Loop>().gameTimes);
}
inline Detail::TimeWait RealSeconds(double seconds) {
  return Detail::TimeWait(System<Clock>().RealTime() + seconds, System<Loop>().realTimes);
}

template <class Condition>
Detail::ConditionWait<Condition> Until(Condition condition) {
  return Detail::ConditionWait<Condition>(std::move(condition));
}

}  // namespace Engine
