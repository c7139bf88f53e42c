#pragma once

#include "engine/core/Event.h"
#include "framework/KvKit.h"

namespace KvKit {

// A play session starts when the app starts, and whenever the player returns after a long absence.
class ISession {
 public:
  virtual ~ISession() = default;

  Event<> SessionStart;
};

}  // namespace KvKit
