#pragma once

#include "engine/core/Event.h"
#include "framework/KvKit.h"

namespace KvKit {

// A stretch of play: it begins with the start of the app, and again when the player comes back after a long absence.
class ISession {
 public:
  virtual ~ISession() = default;

  Event<> SessionStart;
};

}  // namespace KvKit
