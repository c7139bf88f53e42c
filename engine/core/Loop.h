#pragma once

#include <functional>
#include <mutex>
#include <string>
#include <vector>

#include "engine/core/Task.h"

namespace Engine {

// A coroutine that waits for a condition, which the loop tests once a frame.
class ConditionWaiter : public Waiter {
 public:
  virtual bool Holds() = 0;
};

// A coroutine that waits for a time on one of the two clocks.
class TimeWaiter : public Waiter {
 public:
  double due = 0;
};

// Resumes suspended tasks and runs posted functions; Runtime.h has the order within a frame. The whole game runs on one
// thread, and other threads may only call Post.
class Loop {
 public:
  static constexpr bool IsSystem = true;

  // Runs the function on the main thread, with the next posted work. Thread-safe.
  void Post(std::move_only_function<void()> work);

  // Raised every frame just before posted work runs: finished network requests deliver their results here.
  Event<> Polling;
  // Raised every frame after Update: animators, tweens and timelines move.
  Event<> Moving;

  // The names of all unfinished tasks, for tests and the debug panel.
  std::vector<std::string> RunningTasks() const;

  // The steps of a frame, called by the Runtime.
  void RunPosted();
  void RunNextFrame();
  void RunEndOfFrame();
  void LogUnobservedFailures();
  void StopAllTasks();

  // The suspended coroutines. Only awaitables add themselves to these lists.
  List<Waiter> nextFrame;
  List<Waiter> endOfFrame;
  List<ConditionWaiter> conditions;
  void WaitFor(TimeWaiter& waiter, List<TimeWaiter>& clock);
  List<TimeWaiter> gameTimes;
  List<TimeWaiter> realTimes;

 private:
  friend class TaskState;
  friend class TaskFrame;

  void Run(Job& job);
  template <class T>
  void RunAll(List<T>& jobs);
  void CollectDue(List<TimeWaiter>& clock, double now);

  List<Job> posted;
  List<Job> ready;  // resume in the current step: the coroutine that they awaited has just finished
  List<TaskState> running;
  List<TaskState> failed;         // in this frame
  List<TaskState> failedEarlier;  // before this frame: logged at its end, unless observed by then

  std::mutex mutex;
  std::vector<std::move_only_function<void()>> incoming;
};

}  // namespace Engine
