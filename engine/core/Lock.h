#pragma once

#include "engine/core/Event.h"
#include "engine/core/Loop.h"
#include "engine/core/Runtime.h"
#include "engine/core/Task.h"

namespace Engine {

// Keeps tasks from doing at the same time what must not overlap, such as two claims of one prize. Whoever comes goes on
// when all who came before have given the lock back.
//
//   Task<> Shop::Claim(std::string id) {
//     Subscription turn = co_await claiming;   // until the end of the scope, however it ends
//     co_await api.Claim(id);
//     CoolDown(std::move(turn));               // or longer: a task that holds it for another second
//   }
//
// One that is free is taken in the same call. Who still waits when the lock itself goes gets TaskCancelled.
class Lock : public Referable {
 public:
  Lock() = default;
  ~Lock() {
    Expire();
    while (!waiting.IsEmpty()) System<Loop>().nextFrame.PushBack(waiting.Front());
  }

  bool IsTaken() const { return isTaken; }

  auto operator co_await() { return Taker(*this); }

 private:
  class Taker : public Waiter {
   public:
    explicit Taker(Lock& wanted) : lock(wanted) {}
    ~Taker() {
      if (hasTurn && lock) lock->GiveBack();  // its task was stopped before it could go on
    }
    bool await_ready() { return !std::exchange(lock->isTaken, true); }
    Subscription await_resume() {
      if (!lock) throw TaskCancelled();
      hasTurn = false;
      return Subscription([taken = lock.Get()] { taken->GiveBack(); }, lock);
    }

   private:
    friend class Lock;
    void Wait() override { lock->waiting.PushBack(*this); }

    Ref<Lock> lock;
    bool hasTurn = false;
  };

  void GiveBack() {
    isTaken = !waiting.IsEmpty();
    if (!isTaken) return;
    Taker& next = waiting.Front();
    next.hasTurn = true;
    System<Loop>().nextFrame.PushBack(next);
  }

  List<Taker> waiting;
  bool isTaken = false;
};

}  // namespace Engine
