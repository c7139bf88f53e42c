/*
 * Keeps the tree of objects and their components consistent while it changes. Changes to the
 * active flag, the parent or a component are recorded here first, and the World is then told to
 * switch on or off whatever that affects. Destruction is also handed on: the World destroys
 * children, while a root goes to Scenes, which unloads its scene.
 */
#include "engine/core/Object.h"

#include <algorithm>

#include "engine/core/Runtime.h"
#include "engine/core/Scenes.h"
#include "engine/core/World.h"

namespace Engine {

namespace {

auto Find(const std::vector<std::unique_ptr<Object>>& children, const Object& child) {
  return std::ranges::find(children, &child, &std::unique_ptr<Object>::get);
}

}  // namespace

Object::~Object() = default;

void Object::SetActive(bool active) {
  isOn = active;
  Refresh();
}

void Object::Refresh() {
  // An object that is on under an inactive parent stays inactive, and so does one that is being
  // built or destroyed, whatever SetActive says.
  const bool shouldBeActive = isOn && !isClosed && (!parent || parent->isActive);
  if (shouldBeActive == isActive) return;
  World& world = System<World>();
  shouldBeActive ? world.Activate(*this) : world.Deactivate(*this);
}

Object& Object::AddChild(std::string name) { return Adopt(std::make_unique<Object>(std::move(name))); }

Object& Object::Adopt(std::unique_ptr<Object> child) {
  Object& adopted = *children.emplace_back(std::move(child));
  adopted.parent = this;
  // The parent pointer has to be set first, because Refresh derives the new state from the
  // parent's.
  adopted.Refresh();
  return adopted;
}

std::unique_ptr<Object> Object::Release(Object& child) {
  // Find gives a const iterator; adding its distance to begin() yields the mutable one that the
  // move below needs.
  auto place = children.begin() + (Find(children, child) - children.begin());
  if (place == children.end()) return nullptr;
  std::unique_ptr<Object> released = std::move(*place);
  children.erase(place);
  return released;
}

bool Object::IsWithin(const Object& other) const {
  for (const Object* above = this; above; above = above->Parent())
    if (above == &other) return true;
  return false;
}

Object* Object::FindChild(std::string_view name) const {
  for (auto& child : children)
    if (child->Name == name) return child.get();
  // Only after all direct children have failed to match does the search go deeper, one child's
  // subtree at a time.
  for (auto& child : children)
    if (Object* found = child->FindChild(name)) return found;
  return nullptr;
}

void Object::SetParent(Object& newParent) {
  if (parent == &newParent) return SetSiblingIndex(-1);
  // A destroyed parent can't adopt anything, so the object is destroyed along with it.
  if (newParent.HasExpired()) return Destroy();
  newParent.Adopt(parent->Release(*this));
  // By index, because a hook may add components, and growing the vector would invalidate
  // iterators.
  for (size_t i = 0; i < components.size(); ++i) components[i]->ParentChanged();
}

int Object::SiblingIndex() const {
  return parent ? static_cast<int>(Find(parent->children, *this) - parent->children.begin()) : 0;
}

void Object::SetSiblingIndex(int index) {
  auto& siblings = parent->children;
  auto self = siblings.begin() + SiblingIndex();
  // A negative index or one past the end means the last place.
  const bool isLast = index < 0 || index >= static_cast<int>(siblings.size());
  auto place = isLast ? siblings.end() - 1 : siblings.begin() + index;
  // Rotating shifts only the siblings in between. In A B C D, moving B to index 2 gives A C B D,
  // and moving D to index 1 gives A D B C.
  if (self < place)
    std::rotate(self, self + 1, place + 1);
  else
    std::rotate(place, self, self + 1);
}

void Object::Attach(std::unique_ptr<Component> component) {
  component->object = this;
  if (Widget* own = component->AsWidget()) widget = own;
  // The reference stays valid if the vector grows while hooks run, since the component itself
  // lives on the heap.
  Component& attached = *components.emplace_back(std::move(component));
  if (isActive) System<World>().SwitchOn(attached);
}

void Object::Destroy() {
  if (parent)
    System<World>().DestroyLater(*this);
  else
    System<Scenes>().UnloadSceneOf(*this);
}

void Object::DestroyNow() { parent ? System<World>().DestroyChild(*this) : Destroy(); }

void Object::DestroyChildren() {
  // Destroy is deferred, so the list of children doesn't change during this loop.
  for (auto& child : children) child->Destroy();
}

void Component::SetEnabled(bool enabled) {
  isEnabled = enabled;
  // On an inactive object only the flag changes, and no hook runs.
  if (!object->IsActive()) return;
  World& world = System<World>();
  enabled ? world.SwitchOn(*this) : world.SwitchOff(*this);
}

void Component::DestroyComponent() { System<World>().DestroyLater(*this); }

}  // namespace Engine
