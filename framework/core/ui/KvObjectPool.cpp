/*
 * Reuses the instances of a template instead of building new ones each time. An instance is made
 * on demand or by prewarming, goes to a user, comes back through StoreInstance and is reset when
 * it is handed out again. The pool tracks the stored instances and those that have never come
 * back. One that is taken out again after being stored is in neither list, so Clear leaves it
 * alone.
 */
#include "framework/core/ui/KvObjectPool.h"

#include "engine/core/Runtime.h"

namespace KvKit {

// Make adds this component after instantiating the template, so these are the values that the
// template gave the object.
void PoolableObject::Created() {
  const Object& object = GetObject();
  defaultPosition = object.Position;
  defaultRotation = object.Rotation;
  defaultScale = object.Scale;
  defaultMotion = object.Motion;
}

void PoolableObject::Recycle(Object& parent) {
  Object& object = GetObject();
  object.SetParent(parent);
  object.Position = defaultPosition;
  object.Rotation = defaultRotation;
  object.Scale = defaultScale;
  object.Motion = defaultMotion;
  // The object becomes active only after the reset, so it is never active in its old place, and
  // OnRecycle listeners find it ready.
  object.SetActive(true);
  isStored = false;
  OnRecycle();
}

void PoolableObject::Store() {
  isStored = true;
  // Listeners run while the object is still active, but IsStored() is already true for them.
  OnStore();
  GetObject().SetActive(false);
  System<Scenes>().Keep(GetObject());
}

PoolableObject& KvObjectPool::Make(Object* parent) {
  Object& object = Engine::Instantiate(source, parent);
  return object.Add<PoolableObject>(source);
}

PoolableObject& KvObjectPool::GetInstance(Object& parent) {
  while (!stored.empty()) {
    const Ref<PoolableObject> instance = stored.front();
    stored.pop_front();
    // An instance may have been destroyed while it was stored. Its empty reference is dropped and
    // the next one is tried.
    if (!instance) continue;
    instance->Recycle(parent);
    return *instance;
  }
  PoolableObject& made = Make(&parent);
  // Forgets instances that their users destroyed, so the list does not grow with every one ever
  // made.
  std::erase_if(neverStored, [](auto& known) { return !known; });
  neverStored.emplace_back(made);
  return made;
}

void KvObjectPool::StoreInstance(PoolableObject& instance) {
  // Storing an instance twice would queue it twice and hand it to two users at once.
  if (instance.IsStored()) return;
  std::erase(neverStored, &instance);
  instance.Store();
  stored.emplace_back(instance);
}

// Tops the pool up: with 3 stored and a count of 5, it makes 2. It calls Make directly, because
// GetInstance would take out the stored ones.
void KvObjectPool::Prewarm(int count) {
  while (Count() < count) StoreInstance(Make(nullptr));
}

void KvObjectPool::Clear() {
  for (auto& instance : stored)
    if (instance) instance->GetObject().Destroy();
  for (auto& instance : neverStored)
    if (instance) instance->GetObject().Destroy();
  stored.clear();
  neverStored.clear();
}

}  // namespace KvKit
