#include "framework/core/async/KvTimer.h"

#include <utility>

#include "engine/core/Clock.h"
#include "engine/core/Console.h"
#include "engine/core/Runtime.h"
#include "engine/core/Waits.h"
#include "framework/core/logging/KvDebug.h"

namespace KvKit {

namespace {

// Owns the timers that were started without a host.
struct TimerHost final : Owner {
  static constexpr bool IsSystem = true;
};

}  // namespace

bool KvWait::Check(bool condition, const char* problem) const {
  if (!condition) KvDebug::LogError(problem, name);
  return condition;
}

void KvWait::Start() {
  if (!Check(!IsActive(), "Can't start: it is running already") || !Check(bool(host), "Can't start: its host has gone"))
    return;
  isPaused = false;
  routine = Run(host, shared_from_this());
}

void KvWait::Pause() {
  if (Check(IsActive(), "Can't pause: it isn't running")) isPaused = true;
}

void KvWait::Resume() {
  if (Check(IsActive(), "Can't resume: it isn't running")) isPaused = false;
}

void KvWait::Stop() {
  if (Check(IsActive(), "Can't stop: it isn't running")) std::exchange(routine, {}).Stop();
}

// The host owns this task, and the task keeps `wait` alive.
Task<> KvWait::Run(Ref<Owner> host, std::shared_ptr<KvWait> wait) {
  co_await EndOfFrame();  // the frame in which it starts doesn't count
  try {
    double elapsed = 0;
    while (wait->isPaused || wait->Continue(elapsed)) {
      co_await EndOfFrame();
      elapsed = System<Clock>().RealDelta();
    }
  } catch (const std::exception&) {
    LogException(wait->name, std::current_exception());
  }
}

void KvStopWatch::Start() {
  if (RepetitionsCount == Endless && totalTime <= 0)
    return KvDebug::LogError("Can't start: it would call back without end", name);
  if (!IsActive()) {
    Rewind();
    ++starts;
  }
  KvWait::Start();
}

void KvStopWatch::Reset() {
  if (IsActive()) Rewind();
}

void KvStopWatch::Rewind() {
  CurrentRepetition = 0;
  RemainingTime = totalTime;
}

bool KvStopWatch::Continue(double elapsed) {
  RemainingTime -= elapsed;
  // The callback may stop this, and start it again with another routine.
  const int start = starts;
  while (start == starts && IsActive() && (RepetitionsCount == Endless || CurrentRepetition < RepetitionsCount)) {
    if (RemainingTime > 0) return true;
    ++CurrentRepetition;
    RemainingTime = totalTime;
    if (actionToRun) actionToRun();
  }
  return false;
}

void KvConditionWatcher::Start() {
  if (!conditionCheck) return KvDebug::LogError("[KvConditionWatcher] Cant wait a null condition...");
  if (!actionToRun) return KvDebug::LogError("[KvConditionWatcher] Cant wait to call a null callback...");
  if (IsActive()) return KvDebug::LogError("[KvConditionWatcher] Cant start an already running condition watcher...");
  KvWait::Start();
}

bool KvConditionWatcher::Continue(double) {
  if (!conditionCheck()) return true;
  actionToRun();
  return false;
}

std::shared_ptr<KvStopWatch> KvTimer::RunWithDelay(Owner& host, double seconds, Action callback, int repetitions) {
  auto watch = std::make_shared<KvStopWatch>(host, seconds, std::move(callback), repetitions);
  watch->Start();
  return watch;
}

std::shared_ptr<KvStopWatch> KvTimer::RunWithDelay(double seconds, Action callback, int repetitions) {
  return RunWithDelay(System<TimerHost>(), seconds, std::move(callback), repetitions);
}

std::shared_ptr<KvConditionWatcher> KvTimer::RunWhenCondition(Owner& host, Condition condition, Action callback) {
  auto watcher = std::make_shared<KvConditionWatcher>(host, std::move(condition), std::move(callback));
  watcher->Start();
  return watcher;
}

std::shared_ptr<KvConditionWatcher> KvTimer::RunWhenCondition(Condition condition, Action callback) {
  return RunWhenCondition(System<TimerHost>(), std::move(condition), std::move(callback));
}

std::shared_ptr<KvConditionWatcher> KvTimer::RunWhenConditionOrTimeout(Condition condition, Action callback,
                                                                       double timeout) {
  const double end = System<Clock>().RealTime() + timeout;
  auto holdsOrIsLate = [condition = std::move(condition), end]() mutable {
    return condition() || System<Clock>().RealTime() >= end;
  };
  return RunWhenCondition(std::move(holdsOrIsLate), std::move(callback));
}

std::shared_ptr<KvStopWatch> KvTimer::CreateTimer(double seconds, Action callback) {
  return std::make_shared<KvStopWatch>(System<TimerHost>(), seconds, std::move(callback), KvStopWatch::Endless);
}

}  // namespace KvKit
