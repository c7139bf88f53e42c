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

// Runs what waits, in the order of one frame (see Runtime). Everything of the game runs on one thread; other threads
// may only post work.
class Loop {
 public:
  // Runs the function in the next run of posted work, on the main thread. Safe from every thread.
  void Post(std::move_only_function<void()> work);

  // Raised every frame just before posted work runs: requests that have finished hand in their results here.
  Event<> Polling;
  // Raised every frame after Update: animators, tweens and timelines move.
  Event<> Moving;

  // The names of all tasks under way, for tests and the debug panel.
  std::vector<std::string> RunningTasks() const;

  // The steps of a frame, called by the Runtime.
  void RunPosted();
  void RunNextFrame();
  void RunEndOfFrame();
  void StopAllTasks();

  // Where waiting coroutines stand. Only awaitables put themselves here.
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
  List<Job> ready;  // go on in this very step: what they awaited has finished
  List<TaskState> running;

  std::mutex mutex;
  std::vector<std::move_only_function<void()>> incoming;
};

}  // namespace Engine
