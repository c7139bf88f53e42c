/*
 * Keeps the back key actions sorted by scene rank and runs the last one on a press, or the default
 * action if there is none to run. Push places an entry and returns a subscription that removes it;
 * Update passes a press on to HandleBackKey.
 */
#include "framework/core/ui/KvBackKeyManager.h"

#include <algorithm>
#include <utility>

#include "engine/core/Console.h"
#include "engine/core/Runtime.h"
#include "engine/ui/Input.h"
#include "engine/ui/WidgetTree.h"

namespace KvKit {

SceneRank KvBackKeyManager::RankOf(const Component* owner) {
  const Object& object = owner->GetObject();
  return {DepthOf(object).layer, System<Scenes>().RankOf(object).opening};
}

SceneRank KvBackKeyManager::RankWithoutScene() { return {Layer::Panel, System<Scenes>().OpeningCount()}; }

Subscription KvBackKeyManager::Push(Entry added) {
  const auto height = [](const auto& entry) { return std::pair(entry->rank, entry->isLock); };
  const auto entry = std::make_shared<Entry>(std::move(added));
  // The entry goes after those of equal height, so the newest wins, but before a lock of its rank,
  // because false sorts before true: adding B to A, lock gives A, B, lock.
  contextStack.insert(std::ranges::upper_bound(contextStack, height(entry), {}, height), entry);
  return Subscription([stack = Ref<KvBackKeyManager>(*this), entry] {
    if (stack) std::erase(stack->contextStack, entry);
  });
}

void KvBackKeyManager::SetDefaultAction(Owner& owner, Action action, bool useIt) {
  ownerOfDefault = owner;
  defaultBackKeyAction = std::move(action);
  useDefaultAction = useIt;
}

void KvBackKeyManager::HandleBackKey() {
  // Checked before the pop, so an ignored press doesn't use up an action that runs once.
  if (!System<Scenes>().TakesInput(contextStack.empty() ? Layer::Screen : contextStack.back()->rank.layer)) return;
  if (contextStack.empty()) {
    LogWarning("KvBackKeyManager: No registered actions");
  } else {
    // Held here, because the action may end its own entry.
    const std::shared_ptr<Entry> top = contextStack.back();
    if (top->shouldPopAutomatically) contextStack.pop_back();
    if (top->action) return top->action();
  }
  // The owner is held weakly, so the default action stops running once its owner is gone.
  if (!ownerOfDefault || !defaultBackKeyAction || !useDefaultAction)
    return LogWarning("KvBackKeyManager: no defaultBackKeyAction registered");
  const Action action = defaultBackKeyAction;  // it may set another one
  action();
}

void KvBackKeyManager::Update() {
  if (isHandlingBackKey && System<Input>().WentDown(Key::Back)) HandleBackKey();
}

}  // namespace KvKit
