#pragma once

#include "engine/core/Event.h"
#include "engine/core/Loop.h"
#include "engine/core/Runtime.h"
#include "engine/core/Task.h"

namespace Engine {

// A mutex for tasks. It serializes operations that must not overlap, such as two saves of one document. Waiting tasks
// acquire it in the order in which they arrived.
//
//   Task<> Editor::Save(std::string id) {
//     Subscription held = co_await saving;     // released at the end of the scope, however the task ends
//     co_await api.Upload(id);
//     CoolDown(std::move(held));               // or hand it on: this task holds it for another second
//   }
//
// Acquiring a free lock doesn't suspend. If the lock is destroyed, the tasks that wait for it get TaskCancelled.
class Lock : public Referable {
 public:
  Lock() = default;
  ~Lock() {
    Expire();
    while (!waiting.IsEmpty()) System<Loop>().nextFrame.PushBack(waiting.Front());
  }

  bool IsTaken() const { return isTaken; }

  auto operator co_await() { return LockWaiter(*this); }

 private:
  class LockWaiter : public Waiter {
   public:
    explicit LockWaiter(Lock& wanted) : lock(wanted) {}
    ~LockWaiter() {
      if (isGranted && lock) lock->Release();  // its task was stopped before it could resume
    }
    bool await_ready() { return !std::exchange(lock->isTaken, true); }
    Subscription await_resume() {
      if (!lock) throw TaskCancelled();
      isGranted = false;
      return Subscription([taken = lock.Get()] { taken->Release(); }, lock);
    }

   private:
    friend class Lock;
    void Wait() override { lock->waiting.PushBack(*this); }

    Ref<Lock> lock;
    bool isGranted = false;
  };

  void Release() {
    isTaken = !waiting.IsEmpty();
    if (!isTaken) return;
    LockWaiter& next = waiting.Front();
    next.isGranted = true;
    System<Loop>().nextFrame.PushBack(next);
  }

  List<LockWaiter> waiting;
  bool isTaken = false;
};

}  // namespace Engine
