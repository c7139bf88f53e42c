#pragma once

#include <functional>
#include <memory>

#include "engine/core/Owner.h"
#include "engine/core/Task.h"
#include "framework/KvKit.h"

namespace KvKit {

// Delayed callbacks, in real time. In a task, prefer `co_await RealSeconds(...)`.
//
//   KvTimer::RunWithDelay(*this, 2, [this] { Close(); });      // cancelled with this component
//   purchaseLock = KvTimer::RunWithDelay(30, [] { ... });      // runs even if the caller is destroyed
//   if (purchaseLock && purchaseLock->IsActive()) purchaseLock->Kill();

// The base class of timers and condition watchers. Misuse, such as starting one that runs or stopping one that doesn't,
// logs an error and changes nothing.
class KvWait : public std::enable_shared_from_this<KvWait> {
 public:
  virtual ~KvWait() = default;

  bool IsActive() const { return routine.IsRunning(); }
  bool IsPaused() const { return isPaused; }

  virtual void Start();
  void Pause();
  void Resume();
  void Stop();
  void Kill() { Stop(); }

 protected:
  KvWait(const char* itsName, Owner& runsOn, std::move_only_function<void()> callback)
      : name(itsName), actionToRun(std::move(callback)), host(runsOn) {}

  // Called at the end of each frame, unless paused, with the time that has passed. Returns whether to keep waiting.
  virtual bool Continue(double elapsed) = 0;

  const char* name;
  std::move_only_function<void()> actionToRun;

 private:
  static Task<> Run(Ref<Owner> host, std::shared_ptr<KvWait> wait);
  bool Check(bool condition, const char* problem) const;

  Ref<Owner> host;
  bool isPaused = false;
  Task<> routine;
};

// Calls back at the end of the frame in which its time is up, `repetitions` times. Endless repeats until it is stopped;
// any other count below 1 never calls back.
class KvStopWatch final : public KvWait {
 public:
  static constexpr int Endless = -1;

  KvStopWatch(Owner& host, double seconds, std::move_only_function<void()> callback, int repetitions)
      : KvWait("KvStopWatch", host, std::move(callback)), RepetitionsCount(repetitions), totalTime(seconds) {}

  const int RepetitionsCount;
  int CurrentRepetition = 0;
  double RemainingTime = 0;
  double Progression() const { return (totalTime - RemainingTime) / totalTime; }

  void Start() override;
  // Restarts the first countdown. Does nothing unless the timer is running.
  void Reset();

 private:
  bool Continue(double elapsed) override;
  void Rewind();

  double totalTime;
  int starts = 0;
};

// Calls back once, when its condition holds.
class KvConditionWatcher final : public KvWait {
 public:
  KvConditionWatcher(Owner& host, std::move_only_function<bool()> condition, std::move_only_function<void()> callback)
      : KvWait("KvConditionWatcher", host, std::move(callback)), conditionCheck(std::move(condition)) {}

  // Logs an error and doesn't start without a condition or a callback.
  void Start() override;

 private:
  bool Continue(double elapsed) override;

  std::move_only_function<bool()> conditionCheck;
};

// A timer with a host is cancelled when that component or service is destroyed. One without runs until the game ends.
class KvTimer {
 public:
  using Action = std::move_only_function<void()>;
  using Condition = std::move_only_function<bool()>;

  static std::shared_ptr<KvStopWatch> RunWithDelay(Owner& host, double seconds, Action callback, int repetitions = 1);
  static std::shared_ptr<KvStopWatch> RunWithDelay(double seconds, Action callback, int repetitions = 1);

  static std::shared_ptr<KvConditionWatcher> RunWhenCondition(Owner& host, Condition condition, Action callback);
  static std::shared_ptr<KvConditionWatcher> RunWhenCondition(Condition condition, Action callback);

  // Calls back once, whichever comes first.
  static std::shared_ptr<KvConditionWatcher> RunWhenConditionOrTimeout(Condition condition, Action callback,
                                                                       double timeout);

  // At the end of this frame.
  static void RunAsync(Action callback) { RunWithDelay(0, std::move(callback)); }

  // A repeating timer that waits for its Start().
  static std::shared_ptr<KvStopWatch> CreateTimer(double seconds, Action callback);
};

}  // namespace KvKit
