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

// What an animation adds to the look of an object and all below it, for as long as it lasts. Layout knows nothing of
// it, so no animation can leave a widget in a wrong place. What has no opacity is neither drawn nor tapped.
struct Pose {
  Vector2 Offset;
  Vector2 Scale{1, 1};
  float Rotation = 0;
  float Opacity = 1;
  Color Flash{1, 1, 1, 0};  // laid over the colours of the object itself, as strongly as it is opaque
};

// An object of a scene: a name, a place, children and components. Its parent owns it; everybody else holds a Ref.
//
// An object is active when its own switch is on, all its parents are active, and it stands in a scene that is open.
// What a scene or a template builds is inactive until it is complete: then `Created` runs for all of it, then
// `Enabled`. Destruction takes effect at the end of the frame; until then the object and its children work as before.
class Object final : public Owner {
 public:
  explicit Object(std::string itsName) : Name(std::move(itsName)) {}
  ~Object();

  std::string Name;

  // The place relative to the parent.
  Vector3 Position;
  float Rotation = 0;  // degrees about the axis to the viewer
  Vector3 Scale{1, 1, 1};
  Pose Motion;

  bool IsSelfActive() const { return isOn; }
  bool IsActive() const { return isActive; }
  void SetActive(bool active);

  Object* Parent() const { return parent; }
  const std::vector<std::unique_ptr<Object>>& Children() const { return children; }
  Object& AddChild(std::string name);
  Object* FindChild(std::string_view name) const;  // at any depth; its own children come first
  void SetParent(Object& newParent);               // becomes its last child; the place relative to the parent stays
  int SiblingIndex() const;
  void SetSiblingIndex(int index);  // -1: last, drawn over its siblings

  // Adds a component. On an active object `Created` and `Enabled` run inside the call.
  template <std::derived_from<Component> C, class... Arguments>
  C& Add(Arguments&&... arguments) {
    auto made = std::make_unique<C>(std::forward<Arguments>(arguments)...);
    C& result = *made;
    Component& component = result;  // whose members a C may hide behind its own
    component.updates = !std::is_same_v<decltype(&C::Update), void (Component::*)()>;
    component.updatesLate = !std::is_same_v<decltype(&C::LateUpdate), void (Component::*)()>;
    Attach(std::move(made));
    return result;
  }

  // The first component of a class or an interface: on this object, below it (itself included, parents before
  // children), or above it (itself included).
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

  // The one widget of an object that is seen on the screen; see engine/ui/Widget.h.
  Widget* GetWidget() const { return widget; }

  // At the end of the frame; or, for the few who can't wait, with all hooks inside the call. The root of a scene always
  // waits, and takes its scene along.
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
  std::unique_ptr<Object> Release(Object& child);  // nothing when it is no child of this any more
  void Refresh();  // switches hooks on or off after something above or on the object has changed

  Object* parent = nullptr;
  Widget* widget = nullptr;
  std::vector<std::unique_ptr<Object>> children;
  std::vector<std::unique_ptr<Component>> components;
  bool isOn = true;
  bool isActive = false;
  bool isClosed = false;  // it is being built, or it has ended: nothing can activate it
  bool hasEnded = false;
};

}  // namespace Engine
