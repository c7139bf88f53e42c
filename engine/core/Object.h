#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Vector.h"

namespace Engine {

// The visual offset that animations apply to an object and its descendants. Layout ignores it, so an animation can't
// leave a widget in the wrong place. An object with zero opacity is not drawn and takes no taps.
struct Pose {
  Vector2 Offset;
  Vector2 Scale{1, 1};
  float Rotation = 0;
  float Opacity = 1;
  Color Flash{1, 1, 1, 0};  // blended over the object's own colours; its alpha is the strength
};

// A node of a scene: it has a name, a transform, children and components. Its parent owns it; all other code holds a
// Ref to it.
//
// - An object is active when SetActive is on for it and for all of its ancestors, and its scene is open.
// - The objects of a scene or a template stay inactive until all of them are built. Then every `Created` hook runs,
//   and then every `Enabled` hook.
// - Destroy takes effect at the end of the frame. Until then, the object and its children work as before.
class Object final : public Owner {
 public:
  explicit Object(std::string itsName) : Name(std::move(itsName)) {}
  ~Object();

  std::string Name;

  // The transform, relative to the parent.
  Vector3 Position;
  float Rotation = 0;  // in degrees, in the plane of the screen
  Vector3 Scale{1, 1, 1};
  Pose Motion;

  bool IsSelfActive() const { return isOn; }
  bool IsActive() const { return isActive; }
  void SetActive(bool active);

  Object* Parent() const { return parent; }
  bool IsWithin(const Object& other) const;  // whether `other` is this object or an ancestor
  const std::vector<std::unique_ptr<Object>>& Children() const { return children; }
  Object& AddChild(std::string name);
  Object* FindChild(std::string_view name) const;  // at any depth; direct children are checked first
  void SetParent(Object& newParent);               // becomes the last child, and keeps its local transform
  int SiblingIndex() const;
  void SetSiblingIndex(int index);  // -1 makes it the last child, which is drawn on top

  // Adds a component. On an active object `Created` and `Enabled` run inside the call.
  template <std::derived_from<Component> C, class... Arguments>
  C& Add(Arguments&&... arguments) {
    auto made = std::make_unique<C>(std::forward<Arguments>(arguments)...);
    C& result = *made;
    Component& component = result;  // C may hide the base class's members with its own
    component.updates = !std::is_same_v<decltype(&C::Update), void (Component::*)()>;
    component.updatesLate = !std::is_same_v<decltype(&C::LateUpdate), void (Component::*)()>;
    Attach(std::move(made));
    return result;
  }

  // The first component of a class or an interface, or null. GetInChildren also searches the descendants (parents
  // before children), and GetInParents the ancestors.
  template <class C>
  C* Get() const {
    for (auto& component : components)
      if (auto* found = dynamic_cast<C*>(component.get())) return found;
    return nullptr;
  }
  template <class C>
  C* GetInChildren() const {
    if (C* own = Get<C>()) return own;
    for (auto& child : children)
      if (C* found = child->GetInChildren<C>()) return found;
    return nullptr;
  }
  template <class C>
  C* GetInParents() const {
    for (const Object* object = this; object; object = object->parent)
      if (C* found = object->Get<C>()) return found;
    return nullptr;
  }
  template <class C>
  void CollectInChildren(std::vector<C*>& found) const {
    for (auto& component : components)
      if (auto* match = dynamic_cast<C*>(component.get())) found.push_back(match);
    for (auto& child : children) child->CollectInChildren(found);
  }

  // The object's widget, or null. An object has at most one; see engine/ui/Widget.h.
  Widget* GetWidget() const { return widget; }

  // Destroy takes effect at the end of the frame. DestroyNow runs the hooks and empties the Refs inside the call.
  // Destroying the root of a scene, with either function, unloads that scene at the end of the frame.
  void Destroy();
  void DestroyNow();
  void DestroyChildren();

 private:
  friend class Component;
  friend class World;
  friend class Scenes;
  friend Object& Instantiate(const struct Template& what, Object* parent);

  void Attach(std::unique_ptr<Component> component);
  Object& Adopt(std::unique_ptr<Object> child);
  std::unique_ptr<Object> Release(Object& child);  // null if it is no longer a child of this object
  void Refresh();  // activates or deactivates the object after it or an ancestor has changed

  Object* parent = nullptr;
  Widget* widget = nullptr;
  std::vector<std::unique_ptr<Object>> children;
  std::vector<std::unique_ptr<Component>> components;
  bool isOn = true;
  bool isActive = false;
  bool isClosed = false;  // being built or destroyed, so it cannot be activated
  bool hasEnded = false;
};

}  // namespace Engine
