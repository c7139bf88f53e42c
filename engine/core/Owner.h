#pragma once

#include <vector>

#include "engine/core/Event.h"
#include "engine/core/List.h"
#include "engine/core/Ref.h"

namespace Engine {

class TaskFrame;

// What a component or a service has taken out in the world hangs on it and ends with it: its listeners, its timers,
// its loaded pictures and its tasks. Nobody unsubscribes by hand. What a component takes out after that ends at once.
//
// A coroutine belongs to the Owner whose member it is; see Task.h.
class Owner : public Referable {
 public:
  void Own(Subscription subscription);

  // Ends all of it now. Components are ended by their scene; the destructor of a service whose tasks clean up with
  // the service's own members calls this first.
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
