#include "engine/core/World.h"

#include <algorithm>
#include <boost/core/demangle.hpp>

#include "engine/core/Console.h"

namespace Engine {

namespace {

// Lists the objects of a tree, parents first. Hooks may change the tree, so they are called from such a list.
template <class Test>
void Collect(Object& object, std::vector<Object*>& found, Test test) {
  if (!test(object)) return;
  found.push_back(&object);
  for (auto& child : object.Children()) Collect(*child, found, test);
}

std::vector<Object*> TreeOf(Object& root) {
  std::vector<Object*> objects;
  Collect(root, objects, [](Object&) { return true; });
  return objects;
}

}  // namespace

void World::Call(Component& component, Hook hook) {
  try {
    (component.*hook)();
  } catch (...) {
    LogException(boost::core::demangle(typeid(component).name()), std::current_exception());
  }
}

void World::Activate(Object& root) {
  std::vector<Object*> objects;
  Collect(root, objects,
          [&](Object& object) { return !object.isActive && (&object == &root || (object.isOn && !object.isClosed)); });
  std::vector<Component*> components;
  for (Object* object : objects) {
    object->isActive = true;
    for (auto& component : object->components) components.push_back(component.get());
  }
  for (Component* component : components)
    if (component->object->isActive) Create(*component);
  for (Component* component : components)
    if (component->object->isActive) SwitchOn(*component);
}

void World::Deactivate(Object& root) {
  std::vector<Object*> objects;
  Collect(root, objects, [](Object& object) { return object.isActive; });
  std::vector<Component*> components;
  for (Object* object : objects) {
    object->isActive = false;
    for (auto& component : object->components) components.push_back(component.get());
  }
  for (Component* component : components)
    if (!component->object->isActive) SwitchOff(*component);
}

void World::Create(Component& component) {
  if (std::exchange(component.wasCreated, true)) return;
  Call(component, &Component::Created);
}

void World::SwitchOn(Component& component) {
  Create(component);
  // Created may have switched it off again, or on already.
  if (component.isOn || component.hasEnded || !component.isEnabled || !component.object->isActive) return;
  component.isOn = true;
  if (!std::exchange(component.isListed, true)) {
    if (component.updates) updating.push_back(&component);
    if (component.updatesLate) updatingLate.push_back(&component);
  }
  if (!component.wasStarted) starting.emplace_back(component);
  Call(component, &Component::Enabled);
}

void World::SwitchOff(Component& component) {
  if (!std::exchange(component.isOn, false)) return;
  hasStale = true;
  component.whileEnabled.StopAll();
  Call(component, &Component::Disabled);
}

void World::RunStarted() {
  // A Started hook may create components, which start in the same step.
  for (size_t i = 0; i < starting.size(); ++i) {
    Component* component = starting[i].Get();
    if (!component || !component->isOn || std::exchange(component->wasStarted, true)) continue;
    Call(*component, &Component::Started);
  }
  starting.clear();
}

void World::RunEach(std::vector<Component*>& components, Hook hook) {
  for (size_t i = 0, count = components.size(); i < count; ++i)
    if (components[i]->isOn && components[i]->wasStarted) Call(*components[i], hook);
}

void World::End(Component& component) {
  if (std::exchange(component.hasEnded, true)) return;
  SwitchOff(component);
  if (component.wasCreated) Call(component, &Component::Destroyed);
  component.CancelAll();
}

// Returns whether the tree held anything that had not ended yet.
bool World::EndRemaining(Object& root, std::vector<Component*>& ended) {
  bool foundAny = false;
  for (Object* object : TreeOf(root)) {
    for (size_t i = 0; i < object->components.size() && object->IsWithin(root); ++i) {
      if (object->components[i]->hasEnded) continue;
      End(*ended.emplace_back(object->components[i].get()));
      foundAny = true;
    }
    if (!object->IsWithin(root) || std::exchange(object->hasEnded, true)) continue;
    object->CancelAll();
    foundAny = true;
  }
  return foundAny;
}

void World::End(Object& root) {
  root.isClosed = true;
  if (root.isActive) Deactivate(root);
  // A hook may move an object into the tree, or rescue one by moving it out, so repeat until nothing is left.
  std::vector<Component*> ended;
  while (EndRemaining(root, ended)) continue;
  Expire(ended, TreeOf(root));
}

void World::Expire(const std::vector<Component*>& components, const std::vector<Object*>& objects) {
  for (Component* component : components) component->Expire();
  for (Object* object : objects) object->Expire();
  // A later hook may have started new tasks on those that ended before it.
  for (Component* component : components) component->CancelAll();
  for (Object* object : objects) object->CancelAll();
}

void World::Destroy(std::unique_ptr<Object> root) {
  End(*root);
  deadObjects.push_back(std::move(root));
}

void World::DestroyChild(Object& object) {
  End(object);
  // One of its own hooks may have destroyed it already.
  if (auto released = object.parent->Release(object)) deadObjects.push_back(std::move(released));
}

void World::DestroyAlone(Component& component) {
  End(component);
  Expire({&component}, {});
  Object& object = *component.object;
  if (object.widget == component.AsWidget()) object.widget = nullptr;
  const auto place = std::ranges::find(object.components, &component, &std::unique_ptr<Component>::get);
  deadComponents.push_back(std::move(*place));
  object.components.erase(place);
}

void World::RunDestructions() {
  while (!objectsToDestroy.empty() || !componentsToDestroy.empty()) {
    for (auto& component : std::exchange(componentsToDestroy, {}))
      if (component) DestroyAlone(*component);
    for (auto& object : std::exchange(objectsToDestroy, {}))
      if (object) DestroyChild(*object);
  }
  // Their destructors may request more destructions, which wait for the next call.
  const auto components = std::exchange(deadComponents, {});
  const auto objects = std::exchange(deadObjects, {});
  if (std::exchange(hasStale, false)) UnlistInactive();
}

void World::UnlistInactive() {
  for (auto* list : {&updating, &updatingLate}) {
    std::erase_if(*list, [](Component* component) {
      if (!component->isOn) component->isListed = false;
      return !component->isOn;
    });
  }
}

}  // namespace Engine
