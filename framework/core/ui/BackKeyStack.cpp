/*
 * Runs one action when the back key goes down: the newest on the stack, or the default action if
 * the stack has none to run.
 */
#include "framework/core/ui/BackKeyStack.h"

#include <utility>

#include "engine/core/Console.h"
#include "engine/core/Runtime.h"
#include "engine/ui/Input.h"

namespace KvKit {

Subscription BackKeyStack::Push(Action action, bool shouldPopAutomatically) {
  contextStack.push_back(std::make_shared<Entry>(std::move(action), shouldPopAutomatically));
  // The entry is found by its pointer, so ending the subscription after an automatic pop erases
  // nothing. The check of the reference covers a stack that is already gone.
  return Subscription([stack = Ref<BackKeyStack>(*this), entry = contextStack.back()] {
    if (stack) std::erase(stack->contextStack, entry);
  });
}

void BackKeyStack::SetDefaultAction(Action action, bool useIt) {
  defaultBackKeyAction = std::move(action);
  useDefaultAction = useIt;
}

void BackKeyStack::HandleBackKey() {
  if (contextStack.empty()) {
    LogWarning("KvBackKeyManager: No registered actions");
  } else {
    // Held here, because the action may end its own entry.
    const std::shared_ptr<Entry> top = contextStack.back();
    if (top->shouldPopAutomatically) contextStack.pop_back();
    // An entry with an empty action lets the press through to the default action.
    if (top->action) return top->action();
  }
  if (!defaultBackKeyAction || !useDefaultAction)
    return LogWarning("KvBackKeyManager: no defaultBackKeyAction registered");
  const Action action = defaultBackKeyAction;  // it may set another one
  action();
}

void BackKeyStack::Update() {
  if (isHandlingBackKey && System<Input>().WentDown(Key::Back)) HandleBackKey();
}

}  // namespace KvKit
