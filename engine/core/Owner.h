#pragma once

#include <vector>

#include "engine/core/Event.h"
#include "engine/core/List.h"
#include "engine/core/Ref.h"

namespace Engine {

class TaskFrame;

// Owns subscriptions and tasks, and cancels them when it is destroyed, so no code has to unsubscribe by hand. Objects,
// components and services are Owners. Whatever is given to a destroyed object or component is cancelled immediately.
//
// A member coroutine belongs to the Owner that it is called on; see Task.h.
class Owner : public Referable {
 public:
  void Own(Subscription subscription);

  // Cancels all tasks and subscriptions now. The scene does this for objects and components. A service calls it first
  // in its destructor if the local variables of its tasks use the service's members when they are destroyed.
  void CancelAll();

 protected:
  Owner() = default;
  ~Owner() { CancelAll(); }

 private:
  friend class TaskFrame;

  List<TaskFrame> tasks;
  std::vector<Subscription> subscriptions;
};

}  // namespace Engine
