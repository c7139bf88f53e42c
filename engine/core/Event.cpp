/*
 * Runs a subscription's undo callback at most once.
 */
#include "engine/core/Event.h"

#include "engine/core/Console.h"

namespace Engine {

void Subscription::Cancel() noexcept {
  const bool isActive(*this);
  // Emptied before the call, so a callback that cancels this subscription again finds nothing to
  // undo.
  if (auto onCancel = std::exchange(undo, nullptr); isActive) Attempt("Subscription", onCancel);
}

}  // namespace Engine
