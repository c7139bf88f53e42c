#pragma once

#include <boost/smart_ptr/intrusive_ptr.hpp>
#include <boost/smart_ptr/intrusive_ref_counter.hpp>
#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <source_location>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/core/List.h"
#include "engine/core/Owner.h"
#include "engine/core/Ref.h"

namespace Engine {

// The one kind of waiting. A Task<T> is a coroutine on the main thread, or the promise of a result that a callback
// brings (Completion<T>); it serves an awaited request as well as an animation that goes on from frame to frame.
//
//   Task<int> Shop::Buy(std::string id) {
//     auto answer = co_await client.Post("/purchases", id);
//     co_await Seconds(0.5);
//     co_return answer.price;
//   }
//
// - It starts at once and runs to its first real wait. Awaiting what is already done goes on in the same call.
// - It ends with its owner: the Owner (a component, a service) whose member it is, or, for a free function, the one
//   that its first parameter, a Ref, names. Its frame is destroyed while it waits, so its locals clean up. A free
//   function without such a parameter belongs to nobody and runs to its end.
// - Whoever awaits a task that ended so gets TaskCancelled: nobody waits for ever.
// - Every resumption begins in the frame loop, never inside the call that made it possible.
// - A Task is a handle: copy it, keep it, await it from several places, or drop it. A task that fails while nobody
//   asks for its result writes its exception to the console, with its name.
// - Take parameters by value or as a Ref. Write no capturing lambda as a coroutine: its captures die first.
class TaskCancelled : public std::exception {
 public:
  const char* what() const noexcept override { return "The awaited task was cancelled"; }
};

template <class T = void>
class Task;

// Work that the frame loop runs when its turn comes.
class Job : public ListNode {
 public:
  virtual ~Job() = default;
  virtual void Run() = 0;
};

// A coroutine that waits, seen from what it waits for. The waiter lives in the coroutine's frame: when the frame is
// destroyed, the waiter leaves its list. Every awaitable of the engine derives from it.
class Waiter : public Job {
 public:
  template <class Promise>
  void await_suspend(std::coroutine_handle<Promise> handle) {
    Suspend(handle.promise());  // this may be gone now
  }
  void Run() final;

 protected:
  // Puts this waiter into the list of what it waits for.
  virtual void Wait() = 0;

  TaskFrame* frame = nullptr;

 private:
  void Suspend(TaskFrame& waiting);
};

// What the handles of a task, its frame and its awaiters share.
class TaskState : public ListNode, public boost::intrusive_ref_counter<TaskState, boost::thread_unsafe_counter> {
 public:
  enum class Status { Running, Done, Failed, Cancelled };

  virtual ~TaskState();

  bool IsFinished() const { return status != Status::Running; }
  void Finish(Status how, std::exception_ptr why = nullptr);
  void Stop();
  void ThrowFailure();

  Status status = Status::Running;
  bool isObserved = false;
  std::string_view name;
  std::exception_ptr error;
  TaskFrame* frame = nullptr;
  List<Waiter> waiters;
  std::vector<std::move_only_function<void()>> handlers;
};

template <class T>
class TaskResult : public TaskState {
 public:
  std::optional<T> value;
};

template <>
class TaskResult<void> : public TaskState {};

// A coroutine's frame as the engine sees it: who it belongs to, and how to end it.
class TaskFrame : public ListNode {
 public:
  // Destroys the frame; one that is running now ends at its next wait.
  void End();

  Owner* owner = nullptr;
  std::coroutine_handle<> handle;
  bool isRunning = true;
  bool isEnding = false;

 protected:
  TaskFrame(Owner* belongsTo, bool ownerIsGone);
  void Begin(TaskState& state, std::coroutine_handle<> itself, const std::source_location& where);
};

namespace Detail {

template <class T>
struct OwnerOf {
  static Owner* Find(T& first) {
    if constexpr (std::is_convertible_v<T*, const Owner*>)
      return const_cast<std::remove_const_t<T>*>(&first);
    else
      return nullptr;
  }
  static bool IsGone(T& first) {
    const Owner* owner = Find(first);
    return owner && owner->HasExpired();
  }
};

template <class T>
struct OwnerOf<Ref<T>> {
  static Owner* Find(const Ref<T>& first) {
    if constexpr (std::is_convertible_v<T*, Owner*>)
      return first.Get();
    else
      return nullptr;
  }
  static bool IsGone(const Ref<T>& first) { return !first; }
};

template <class T>
struct OwnerOf<const Ref<T>> : OwnerOf<Ref<T>> {};

template <class T>
class PromiseBase : public TaskFrame {
 public:
  PromiseBase() : TaskFrame(nullptr, false) {}
  template <class First, class... Rest>
  explicit PromiseBase(First& first, Rest&...)
      : TaskFrame(OwnerOf<First>::Find(first), OwnerOf<First>::IsGone(first)) {}
  ~PromiseBase() { result->Finish(outcome, std::move(error)); }

  Task<T> get_return_object(std::source_location where = std::source_location::current());
  std::suspend_never initial_suspend() noexcept { return {}; }
  std::suspend_never final_suspend() noexcept { return {}; }
  void unhandled_exception() {
    try {
      throw;
    } catch (const TaskCancelled&) {
      // Whoever waited for something that was cancelled is cancelled too.
    } catch (...) {
      outcome = TaskState::Status::Failed;
      error = std::current_exception();
    }
  }

 protected:
  boost::intrusive_ptr<TaskResult<T>> result{new TaskResult<T>};
  TaskState::Status outcome = TaskState::Status::Cancelled;
  std::exception_ptr error;
};

template <class T>
class Promise : public PromiseBase<T> {
 public:
  using PromiseBase<T>::PromiseBase;
  template <class U = T>
  void return_value(U&& value) {
    this->result->value.emplace(std::forward<U>(value));
    this->outcome = TaskState::Status::Done;
  }
};

template <>
class Promise<void> : public PromiseBase<void> {
 public:
  using PromiseBase<void>::PromiseBase;
  void return_void() { outcome = TaskState::Status::Done; }
};

template <class T>
class TaskAwaiter : public Waiter {
 public:
  TaskAwaiter(boost::intrusive_ptr<TaskResult<T>> awaited, bool mayTakeResult)
      : result(std::move(awaited)), takesResult(mayTakeResult) {}
  ~TaskAwaiter() {
    // The awaiting task was stopped. What it alone waited for, of the same owner, has no purpose any more.
    if (!frame || result->IsFinished()) return;
    Unlink();
    if (result->frame && result->frame->owner == frame->owner && result->use_count() == 2) result->Stop();
  }

  bool await_ready() const { return !result || result->IsFinished(); }

  T await_resume() {
    if constexpr (std::is_void_v<T>) {
      if (result) result->ThrowFailure();
    } else {
      if (!result) throw TaskCancelled();
      result->ThrowFailure();
      if constexpr (!std::is_copy_constructible_v<T>)
        return std::move(*result->value);
      else
        return takesResult && result->use_count() == 1 ? std::move(*result->value) : T(*result->value);
    }
  }

 protected:
  void Wait() override { result->waiters.PushBack(*this); }

 private:
  boost::intrusive_ptr<TaskResult<T>> result;
  bool takesResult;
};

}  // namespace Detail

template <class T>
class Task {
 public:
  using promise_type = Detail::Promise<T>;

  // An empty task counts as finished, and is cancelled for who wants a result of it.
  Task() = default;
  explicit Task(boost::intrusive_ptr<TaskResult<T>> shared) : result(std::move(shared)) {}

  bool IsRunning() const { return result && !result->IsFinished(); }
  bool IsFinished() const { return !IsRunning(); }
  bool HasSucceeded() const { return result && result->status == TaskState::Status::Done; }

  // The result of a task that has succeeded.
  const auto& Result() const
    requires(!std::is_void_v<T>)
  {
    return *result->value;
  }

  // Why the task has not succeeded: TaskCancelled when it was stopped, nothing when there is no failure.
  std::exception_ptr Failure() const {
    if (!result || result->status == TaskState::Status::Running || HasSucceeded()) return nullptr;
    result->isObserved = true;
    return result->error ? result->error : std::make_exception_ptr(TaskCancelled());
  }

  // Ends the task early; one that is running at this moment ends at its next wait.
  void Stop() const {
    if (result) result->Stop();
  }

  // Calls the handler once the task has ended, whichever way: now, if it has; else in the very step that ends it.
  void Then(std::move_only_function<void(const Task&)> handler) const {
    if (IsFinished()) return handler(*this);
    result->handlers.push_back([handler = std::move(handler), task = *this]() mutable { handler(task); });
  }

  auto operator co_await() const& { return Detail::TaskAwaiter<T>(result, false); }
  auto operator co_await() && { return Detail::TaskAwaiter<T>(std::move(result), true); }

 private:
  friend class TaskGroup;
  boost::intrusive_ptr<TaskResult<T>> result;
};

template <class T>
Task<T> Detail::PromiseBase<T>::get_return_object(std::source_location where) {
  Begin(*result, std::coroutine_handle<Promise<T>>::from_promise(static_cast<Promise<T>&>(*this)), where);
  return Task<T>(result);
}

// A result that a callback brings: hand out the task, complete it later, from wherever. Copies are the same
// completion. The first answer counts; when the last copy is gone without one, whoever waits gets TaskCancelled.
// Coroutines that await the task go on in the next run of posted work, never inside the completing call.
template <class T = void>
class Completion {
 public:
  // A failure that nobody hears of is logged under the name of the function that has made it.
  Completion(std::source_location where = std::source_location::current()) {
    source->result->name = where.function_name();
  }

  template <class... Value>
  void Complete(Value&&... value) const {
    if (source->result->IsFinished()) return;
    if constexpr (!std::is_void_v<T>) source->result->value.emplace(std::forward<Value>(value)...);
    source->result->Finish(TaskState::Status::Done);
  }
  void Fail(std::exception_ptr error) const {
    if (!source->result->IsFinished()) source->result->Finish(TaskState::Status::Failed, std::move(error));
  }
  bool IsFinished() const { return source->result->IsFinished(); }
  Engine::Task<T> Task() const { return Engine::Task<T>(source->result); }

 private:
  struct Source {
    ~Source() {
      if (!result->IsFinished()) result->Finish(TaskState::Status::Cancelled);
    }
    boost::intrusive_ptr<TaskResult<T>> result{new TaskResult<T>};
  };
  std::shared_ptr<Source> source = std::make_shared<Source>();
};

// Tasks and subscriptions that end together: a component's countdown, animations and listeners while it is enabled.
class TaskGroup {
 public:
  template <class T>
  void Add(const Task<T>& task) {
    std::erase_if(tasks, [](auto& known) { return known->IsFinished(); });
    if (task.IsRunning()) tasks.push_back(task.result);
  }
  void Own(Subscription subscription);
  void StopAll();
  ~TaskGroup() { StopAll(); }

 private:
  std::vector<boost::intrusive_ptr<TaskState>> tasks;
  std::vector<Subscription> subscriptions;
};

}  // namespace Engine
