#include "engine/core/Task.h"

#include "engine/core/Console.h"
#include "engine/core/Loop.h"
#include "engine/core/Runtime.h"

namespace Engine {

void Owner::Own(Subscription subscription) {
  if (subscription) subscriptions.push_back(std::move(subscription));
}

void Owner::EndAll() {
  while (!tasks.IsEmpty()) tasks.Front().End();
  // Giving one thing back may take others out, or give them back.
  while (!subscriptions.empty()) {
    Subscription last = std::move(subscriptions.back());
    subscriptions.pop_back();
    last.End();
  }
}

void Waiter::Suspend(TaskFrame& waiting) {
  frame = &waiting;
  waiting.isRunning = false;
  if (waiting.isEnding)
    System<Loop>().ending.PushBack(*this);
  else
    Wait();
}

void Waiter::Run() {
  Unlink();
  frame->isRunning = true;
  frame->handle.resume();
}

TaskFrame::TaskFrame(Owner* belongsTo, bool ownerIsGone) : owner(belongsTo), isEnding(ownerIsGone) {
  if (owner) owner->tasks.PushBack(*this);
}

void TaskFrame::Begin(TaskState& state, std::coroutine_handle<> itself, const std::source_location& where) {
  handle = itself;
  state.frame = this;
  state.name = where.function_name();
  System<Loop>().running.PushBack(state);
}

void TaskFrame::End() {
  Unlink();
  if (isRunning)
    isEnding = true;
  else
    handle.destroy();
}

TaskState::~TaskState() {
  if (status == Status::Failed && !isObserved) LogException(name, error);
}

void TaskState::Finish(Status how, std::exception_ptr why) {
  const bool wasRunningCode = frame && how != Status::Cancelled;
  status = how;
  error = std::move(why);
  frame = nullptr;
  Unlink();

  for (auto& handler : std::exchange(handlers, {})) {
    try {
      handler();
    } catch (...) {
      LogException(name, std::current_exception());
    }
  }
  // Who awaits a coroutine that ran to its end goes on in the same step. Everything else may happen anywhere, deep
  // in somebody's call: there the waiters' turn is the next run of posted work.
  if (waiters.IsEmpty()) return;
  Loop& loop = System<Loop>();
  (wasRunningCode ? loop.ready : loop.posted).Take(waiters);
}

void TaskState::Stop() {
  if (frame) frame->End();
}

void TaskState::ThrowFailure() {
  isObserved = true;
  if (status == Status::Failed) std::rethrow_exception(error);
  if (status == Status::Cancelled) throw TaskCancelled();
}

void TaskGroup::StopAll() {
  for (auto& task : std::exchange(tasks, {})) task->Stop();
  subscriptions.clear();
}

}  // namespace Engine
