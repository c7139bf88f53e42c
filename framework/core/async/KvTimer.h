#pragma once

#include <functional>
#include <memory>

#include "engine/core/Owner.h"
#include "engine/core/Task.h"
#include "framework/KvKit.h"

namespace KvKit {

// Callbacks that come later, in real time. Code that can wait does better with a task and `co_await Seconds(...)`.
//
//   KvTimer::RunWithDelay(*this, 2, [this] { Close(); });      // ends with this component
//   purchaseLock = KvTimer::RunWithDelay(30, [] { ... });      // runs whatever happens to the caller
//   if (purchaseLock && purchaseLock->IsActive()) purchaseLock->Kill();

// What a timer and a condition watcher have in common. Misuse (starting what runs, stopping what doesn't) writes an
// error to the log and changes nothing.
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

  // Called at the end of each frame, unless paused, with the time that has passed. Returns whether to go on waiting.
  virtual bool Continue(double elapsed) = 0;

  const char* name;
  std::move_only_function<void()> actionToRun;

 private:
  static Task<> Run(Ref<Owner> host, std::shared_ptr<KvWait> wait);
  bool Check(bool isFine, const char* problem) const;

  Ref<Owner> host;
  bool isPaused = false;
  Task<> routine;
};

// Calls back at the end of the frame in which its time is up, once or several times.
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
  // While it runs: begins with the first countdown again.
  void Reset();

 private:
  bool Continue(double elapsed) override;
  void Rewind();

  double totalTime;
};

// Calls back once, when its condition holds.
class KvConditionWatcher final : public KvWait {
 public:
  KvConditionWatcher(Owner& host, std::move_only_function<bool()> condition, std::move_only_function<void()> callback)
      : KvWait("KvConditionWatcher", host, std::move(callback)), conditionCheck(std::move(condition)) {}

 private:
  bool Continue(double elapsed) override;

  std::move_only_function<bool()> conditionCheck;
};

// Each function comes twice: with a host, the callback ends with that component or service; without, with the game.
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
