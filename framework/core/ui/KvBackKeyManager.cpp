#include "framework/core/ui/KvBackKeyManager.h"

#include <utility>

#include "engine/core/Console.h"
#include "engine/core/Runtime.h"
#include "engine/ui/Input.h"

namespace KvKit {

Subscription KvBackKeyManager::Push(Action action, bool shouldPopAutomatically) {
  contextStack.push_back(std::make_shared<Entry>(std::move(action), shouldPopAutomatically));
  return Subscription([stack = Ref<KvBackKeyManager>(*this), entry = contextStack.back()] {
    if (stack) std::erase(stack->contextStack, entry);
  });
}

void KvBackKeyManager::SetDefaultAction(Owner& owner, Action action, bool useIt) {
  ownerOfDefault = owner;
  defaultBackKeyAction = std::move(action);
  useDefaultAction = useIt;
}

void KvBackKeyManager::HandleBackKey() {
  if (contextStack.empty()) {
    LogWarning("KvBackKeyManager: No registered actions");
  } else {
    // Held here, because the action may end its own entry.
    const std::shared_ptr<Entry> top = contextStack.back();
    if (top->shouldPopAutomatically) contextStack.pop_back();
    if (top->action) return top->action();
  }
  if (!ownerOfDefault || !defaultBackKeyAction || !useDefaultAction)
    return LogWarning("KvBackKeyManager: no defaultBackKeyAction registered");
  const Action action = defaultBackKeyAction;  // it may set another one
  action();
}

void KvBackKeyManager::Update() {
  if (isHandlingBackKey && System<Input>().WentDown(Key::Back)) HandleBackKey();
}

}  // namespace KvKit
