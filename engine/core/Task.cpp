#include "engine/core/Task.h"

#include "engine/core/Console.h"
#include "engine/core/Loop.h"
#include "engine/core/Runtime.h"

namespace Engine {

namespace {

void Keep(std::vector<Subscription>& taken, Subscription added) {
  // Before it grows, what is over makes room: listeners of widgets that have gone, or were filled anew.
  if (taken.size() == taken.capacity()) std::erase_if(taken, [](const Subscription& known) { return !known; });
  taken.push_back(std::move(added));
}

// Giving one thing back may take others out, or give them back.
void GiveBack(std::vector<Subscription>& taken) {
  while (!taken.empty()) {
    Subscription last = std::move(taken.back());
    taken.pop_back();
    last.Cancel();
  }
}

}  // namespace

void Owner::Own(Subscription subscription) {
  if (subscription && !HasExpired()) Keep(subscriptions, std::move(subscription));
}

void Owner::CancelAll() {
  while (!tasks.IsEmpty()) tasks.Front().End();
  GiveBack(subscriptions);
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
  if (!std::exchange(isRunning, true)) handle.destroy();  // its locals may end it once more as they go
}

TaskState::~TaskState() {
  if (status == Status::Failed && !isObserved) LogException(name, error);
}

void TaskState::Finish(Status how, std::exception_ptr why) {
  const boost::intrusive_ptr<TaskState> keep(this);  // a handler may drop whatever holds it
  const bool ranToItsEnd = frame && !frame->isEnding;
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
  GiveBack(subscriptions);
}

}  // namespace Engine
