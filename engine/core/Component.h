#pragma once

#include "engine/core/Owner.h"
#include "engine/core/Task.h"

namespace Engine {

class Object;
class Widget;

// A piece of behaviour on an object of a scene. Its fields are wired by the function that builds the scene; it finds
// its services in Created.
//
// The scene calls these hooks, in this order; overrides stay public. They are never called from a constructor.
//   Created      once, as soon as its object is active: inside the call that adds or instantiates it
//   Enabled      each time it becomes active
//   Started      once, before its first Update: every Created of its scene has run
//   Update       every frame while active; LateUpdate after all of them
//   Disabled     each time it stops being active: what `whileEnabled` holds has ended
//   Destroyed    once, if it was created, when all that goes with it is disabled; then what it owns ends (see Owner)
class Component : public Owner {
 public:
  virtual ~Component() = default;

  virtual void Created() {}
  virtual void Enabled() {}
  virtual void Started() {}
  virtual void Update() {}
  virtual void LateUpdate() {}
  virtual void Disabled() {}
  virtual void Destroyed() {}
  virtual void ParentChanged() {}

  Object& GetObject() const { return *object; }

  // Whether it gets its hooks: its own switch is on, and its object is active in a living scene.
  bool IsActive() const { return isOn; }
  void SetEnabled(bool enabled);

  // Destroys this component alone, at the end of the frame.
  void DestroyComponent();

 protected:
  // Tasks and listeners that end when the component is disabled. Enabled starts them again.
  TaskGroup whileEnabled;

 private:
  friend class Object;
  friend class World;

  // The object's rectangle on the screen, when this is one: see Object::GetWidget.
  virtual Widget* AsWidget() { return nullptr; }

  Object* object = nullptr;
  bool isEnabled = true;
  bool isOn = false;
  bool wasCreated = false;
  bool wasStarted = false;
  bool hasEnded = false;
  bool updates = false;
  bool updatesLate = false;
  bool isListed = false;  // among those that the world updates
};

}  // namespace Engine
