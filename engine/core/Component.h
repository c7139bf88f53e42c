#pragma once

#include "engine/core/Owner.h"
#include "engine/core/Task.h"

namespace Engine {

class Object;
class Widget;

// A piece of behaviour attached to an object. The function that builds the scene sets its fields; it looks up its
// services in Created.
//
// The engine calls these hooks in this order, never from a constructor. Overrides must be public.
//   Created      once, as soon as its object is active: inside the call that adds or instantiates it
//   Enabled      each time it becomes active
//   Started      once, before its first Update, after every Created of its scene
//   Update       every frame while it is active; LateUpdate follows after all Updates
//   Disabled     each time it becomes inactive, after `whileEnabled` has been cancelled
//   Destroyed    once, if it was created; afterwards its tasks and subscriptions are cancelled (see Owner)
//
// When a tree of objects is destroyed, all of its Disabled hooks run, then all Destroyed hooks, and only then do the
// Refs into the tree become empty. A Destroyed hook can therefore still use the other components of that tree.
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

  // Whether it is enabled and its object is active. Only then is it updated.
  bool IsActive() const { return isOn; }
  void SetEnabled(bool enabled);

  // Destroys this component, but not its object, at the end of the frame.
  void DestroyComponent();

 protected:
  // Tasks and listeners that are cancelled when the component is disabled. Start them in Enabled.
  TaskGroup whileEnabled;

 private:
  friend class Object;
  friend class World;

  // Returns this component if it is a widget; see Object::GetWidget.
  virtual Widget* AsWidget() { return nullptr; }

  Object* object = nullptr;
  bool isEnabled = true;
  bool isOn = false;
  bool wasCreated = false;
  bool wasStarted = false;
  bool hasEnded = false;
  bool updates = false;
  bool updatesLate = false;
  bool isListed = false;  // in the World's update lists
};

}  // namespace Engine
