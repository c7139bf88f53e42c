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

// Task<T> is the engine's only asynchronous type. It is either a coroutine on the main thread or the future result of
// a callback (see Completion<T>). It is used for network requests as well as for animations that span many frames.
//
//   Task<int> Inbox::Fetch(std::string id) {
//     auto response = co_await client.Get("/messages", id);
//     co_await Seconds(0.5);
//     co_return response.count;
//   }
//
// Running
// - A task starts immediately and runs until it has to wait. Awaiting a finished task doesn't suspend.
// - A suspended task is always resumed by the frame loop, never inside the call that completed what it waits for.
// - A Task is a handle: copy it, keep it, await it from several places, or drop it. Dropping it doesn't stop it.
// - Take parameters by value or as a Ref. Don't write a lambda coroutine with captures: they are destroyed too early.
//
// Ownership
// - A task is cancelled when its owner is destroyed. Its frame is destroyed while suspended, so its locals clean up.
// - A member coroutine is owned by its object. That must be an Owner, or the coroutine doesn't compile.
// - A free or static function is owned by its first parameter, if that is a Ref to an object, a component or a service.
//   Otherwise it runs until it finishes or the game ends.
//
// Failure and cancellation
// - Awaiting a failed task rethrows its exception. If nobody has awaited it or called Failure() by the end of the next
//   frame, the exception is logged with the task's name.
// - Awaiting a cancelled task throws TaskCancelled, so nobody waits forever. A task that doesn't catch it is cancelled
//   too, with a warning: its owner is still alive, and the rest of its work was skipped.
template <class T = void>
class Task;

// Not a std::exception, so that code which handles errors (retries, shows a popup) never mistakes it for one. Don't
// put `catch (...)` around a co_await.
class TaskCancelled {};

// A unit of work that the frame loop runs.
class Job : public ListNode {
 public:
  virtual ~Job() = default;
  virtual void Run() = 0;
};

// The base class of the engine's awaitables: a suspended coroutine, linked into the list of what it waits for. It lives
// in the coroutine's frame, so destroying the frame removes it from that list.
class Waiter : public Job {
 public:
  template <class Promise>
  void await_suspend(std::coroutine_handle<Promise> handle) {
    Suspend(handle.promise());  // may destroy this waiter
  }
  void Run() final;

 protected:
  // Puts this waiter into the list of what it waits for.
  virtual void Wait() = 0;

  TaskFrame* frame = nullptr;

 private:
  void Suspend(TaskFrame& waiting);
};

// The state shared by a task's handles, its coroutine frame and its awaiters.
class TaskState : public ListNode, public boost::intrusive_ref_counter<TaskState, boost::thread_unsafe_counter> {
 public:
  enum class Status { Running, Done, Failed, Cancelled };

  virtual ~TaskState();

  bool IsFinished() const { return status != Status::Running; }
  void Finish(Status outcome, std::exception_ptr exception = nullptr);
  void Stop();
  void ThrowFailure();
  void LogIfUnobserved();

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

// The part of a coroutine's promise that doesn't depend on its result type: its owner, and how to cancel it.
class TaskFrame : public ListNode {
 public:
  // Destroys the frame: now if it is suspended, or else when it next suspends.
  void End();

  Owner* owner = nullptr;
  std::coroutine_handle<> handle;
  bool isRunning = true;
  bool isEnding = false;

 protected:
  TaskFrame(Owner* belongsTo, bool ownerIsGone);
  void Begin(TaskState& state, std::coroutine_handle<> itself, const std::source_location& where);
  void WarnOfCancellation(std::string_view name) const;
};

namespace Detail {

// Whether a coroutine may have this first parameter. That of a member function is a reference to its object. That of a
// lambda is a reference to its closure, whose type is still incomplete here: tools/lint checks it for captures.
template <class First>
constexpr bool IsSafeFirstParameter = true;
template <class T>
constexpr bool IsSafeFirstParameter<T&> =
    std::is_convertible_v<T*, const Owner*> || TypeName<std::remove_const_t<T>>().starts_with("(lambda");
template <class T>
constexpr bool IsSafeFirstParameter<Ref<T>> = std::is_convertible_v<T*, Owner*>;
template <class T>
constexpr bool IsSafeFirstParameter<const Ref<T>&> = IsSafeFirstParameter<Ref<T>>;

// Never defined: its name is the compiler's error message. Derive the class from Owner, or pass the function's first
// parameter by value.
template <class First>
struct CoroutineNeedsAnOwnerInsteadOf;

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
  static Owner* Find(const Ref<T>& first) { return first.Get(); }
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
      WarnOfCancellation(result->name);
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
    // The awaiting task was stopped. Stop the awaited one too, if it has the same owner and no other handle.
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

  // An empty task counts as finished. Awaiting it throws TaskCancelled, unless T is void.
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

  // The exception of a failed task, TaskCancelled for a cancelled one, otherwise null. The failure counts as handled.
  std::exception_ptr Failure() const {
    if (!result || result->status == TaskState::Status::Running || HasSucceeded()) return nullptr;
    result->isObserved = true;
    return result->error ? result->error : std::make_exception_ptr(TaskCancelled());
  }

  // Cancels the task. If it is executing right now, it continues until it next suspends.
  void Stop() const {
    if (result) result->Stop();
  }

  // Calls the handler as soon as the task succeeds, fails or is cancelled; immediately if it has already finished.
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

// Turns a callback into a Task: return Task() now, and call Complete or Fail later. Only the first of those calls
// counts. Copies share one result; if the last copy is destroyed without a result, the task is cancelled. Coroutines
// that await the task resume with the next posted work, never inside Complete.
template <class T = void>
class Completion {
 public:
  // An unhandled failure is logged with the name of the function that created the Completion.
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

// Tasks and subscriptions that are cancelled together, such as those that a component runs while it is enabled.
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

// Refuses to compile a coroutine that could outlive the object it works on.
template <class T, class First, class... Rest>
  requires(!Engine::Detail::IsSafeFirstParameter<First>)
struct std::coroutine_traits<Engine::Task<T>, First, Rest...> {
  using promise_type = Engine::Detail::CoroutineNeedsAnOwnerInsteadOf<First>;
};
