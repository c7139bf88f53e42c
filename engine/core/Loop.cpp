/*
 * Drives the suspended tasks and posted functions through the steps of a frame. Work moves between
 * intrusive lists: functions from other threads and waits that are due gather in one list, which
 * is then run in a batch. The lists don't own their nodes, so each job has to unlink itself when
 * it runs, or the loops here would never end.
 */
#include "engine/core/Loop.h"

#include <cassert>
#include <cmath>

#include "engine/core/Clock.h"
#include "engine/core/Console.h"
#include "engine/core/Runtime.h"

namespace Engine {

namespace {

class PostedFunction final : public Job {
 public:
  explicit PostedFunction(std::move_only_function<void()> call) : work(std::move(call)) {}
  void Run() override {
    // RunPosted allocates this with new and no list owns it, so it frees itself when the call
    // ends.
    std::unique_ptr<PostedFunction> self(this);
    Unlink();
    Attempt("Posted work", work);
  }

 private:
  std::move_only_function<void()> work;
};

}  // namespace

void Loop::Post(std::move_only_function<void()> work) {
  std::lock_guard lock(mutex);
  incoming.push_back(std::move(work));
}

void Loop::RunPosted() {
  // A task that fails from here on waits in the other list, which leaves its awaiter until the
  // next frame to observe the failure.
  failedEarlier.Take(failed);
  Polling();
  {
    // The lock covers only the transfer. The work runs after it is released, so a posted function
    // may call Post without a deadlock.
    std::lock_guard lock(mutex);
    for (auto& work : incoming) posted.PushBack(*new PostedFunction(std::move(work)));
    incoming.clear();
  }
  Clock& clock = System<Clock>();
  // At time 5.0, waits due at 4.8 and 5.0 are collected and one due at 5.1 stays. They run after
  // the functions posted above.
  CollectDue(gameTimes, clock.GameTime());
  CollectDue(realTimes, clock.RealTime());
  RunAll(posted);
}

void Loop::RunNextFrame() {
  RunAll(nextFrame);

  List<ConditionWaiter> round;
  round.Take(conditions);
  while (!round.IsEmpty()) {
    ConditionWaiter& waiter = round.Front();
    // Back in the lasting list before the test, so a waiter whose condition fails is kept for the
    // next frame, and each is tested once per round.
    conditions.PushBack(waiter);
    if (waiter.Holds()) Run(waiter);
  }
}

void Loop::RunEndOfFrame() { RunAll(endOfFrame); }

void Loop::LogUnobservedFailures() {
  while (!failedEarlier.IsEmpty()) boost::intrusive_ptr(&failedEarlier.Front())->LogIfUnobserved();
}

void Loop::WaitFor(TimeWaiter& waiter, List<TimeWaiter>& clock) {
  assert(!std::isnan(waiter.due) && "A NaN would block every other wait on this clock");
  // Sorted by due time, then by arrival. Searched from the back, where most new waits belong.
  TimeWaiter* before = clock.FindLast([&](TimeWaiter& other) { return other.due <= waiter.due; });
  // With waits due at 1, 2, 2 and 5, a new 2 goes behind the second 2. Null means that the list is
  // empty or that all others are due later.
  if (before)
    clock.InsertAfter(*before, waiter);
  else
    clock.PushFront(waiter);
}

void Loop::CollectDue(List<TimeWaiter>& clock, double now) {
  while (!clock.IsEmpty() && clock.Front().due <= now) posted.PushBack(clock.Front());
}

template <class T>
void Loop::RunAll(List<T>& jobs) {
  // Jobs that are added meanwhile wait for the next round.
  List<T> round;
  round.Take(jobs);
  while (!round.IsEmpty()) Run(round.Front());
}

// Coroutines that the job made ready resume before the next job starts, including those that
// become ready meanwhile.
void Loop::Run(Job& job) {
  job.Run();
  while (!ready.IsEmpty()) ready.Front().Run();
}

void Loop::StopAllTasks() {
  while (!running.IsEmpty()) {
    // Stopping a task may end others too, so the loop takes the front afresh each time instead of
    // iterating.
    TaskState& state = running.Front();
    state.Unlink();
    state.Stop();
  }
}

std::vector<std::string> Loop::RunningTasks() const {
  std::vector<std::string> names;
  running.ForEach([&](TaskState& state) { names.emplace_back(state.name); });
  return names;
}

}  // namespace Engine
