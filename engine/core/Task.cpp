#include "engine/core/Task.h"

#include <fmt/format.h>

#include "engine/core/Console.h"
#include "engine/core/Loop.h"
#include "engine/core/Runtime.h"

namespace Engine {

namespace {

void Keep(std::vector<Subscription>& kept, Subscription added) {
  // Before the list grows, drop dead subscriptions: listeners of widgets that were destroyed or refilled.
  if (kept.size() == kept.capacity()) std::erase_if(kept, [](const Subscription& known) { return !known; });
  kept.push_back(std::move(added));
}

// Cancelling one subscription may add or cancel others.
void CancelEach(std::vector<Subscription>& kept) {
  while (!kept.empty()) {
    Subscription last = std::move(kept.back());
    kept.pop_back();
    last.Cancel();
  }
}

}  // namespace

void Owner::Own(Subscription subscription) {
  if (subscription && !HasExpired()) Keep(subscriptions, std::move(subscription));
}

void Owner::CancelAll() {
  while (!tasks.IsEmpty()) tasks.Front().End();
  CancelEach(subscriptions);
}

void Waiter::Suspend(TaskFrame& waiting) {
  frame = &waiting;
  waiting.isRunning = false;
  waiting.isEnding ? waiting.End() : Wait();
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
  isEnding = true;
  if (!std::exchange(isRunning, true)) handle.destroy();  // the destructors of its locals may call End again
}

void TaskFrame::WarnOfCancellation(std::string_view name) const {
  if (isEnding) return;
  System<Console>().Write(MessageType::Warning,
                          fmt::format("A task ended early, because what it awaited was cancelled: {}", name), name);
}

TaskState::~TaskState() { LogIfUnobserved(); }

void TaskState::LogIfUnobserved() {
  Unlink();
  if (status == Status::Failed && !std::exchange(isObserved, true)) LogException(name, error, true);
}

void TaskState::Finish(Status outcome, std::exception_ptr exception) {
  const boost::intrusive_ptr<TaskState> keep(this);  // a handler may drop the last other reference
  const bool ranToItsEnd = frame && !frame->isEnding;
  status = outcome;
  error = std::move(exception);
  frame = nullptr;
  Unlink();
  if (status == Status::Failed) System<Loop>().failed.PushBack(*this);

  for (auto& handler : std::exchange(handlers, {})) Attempt(name, handler);
  // The awaiters of a coroutine that ran to its end resume in the same step. A completion or a cancellation can happen
  // deep inside any call, so its awaiters resume with the next posted work.
  if (waiters.IsEmpty()) return;
  Loop& loop = System<Loop>();
  (ranToItsEnd ? loop.ready : loop.posted).Take(waiters);
}

void TaskState::Stop() {
  if (frame) frame->End();
}

void TaskState::ThrowFailure() {
  isObserved = true;
  if (status == Status::Failed) std::rethrow_exception(error);
  if (status == Status::Cancelled) throw TaskCancelled();
}

void TaskGroup::Own(Subscription subscription) { Keep(subscriptions, std::move(subscription)); }

void TaskGroup::StopAll() {
  for (auto& task : std::exchange(tasks, {})) task->Stop();
  CancelEach(subscriptions);
}

}  // namespace Engine
