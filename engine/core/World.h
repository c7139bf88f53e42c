#pragma once

#include <memory>
#include <vector>

#include "engine/core/Object.h"

namespace Engine {

// Calls the hooks of components in the right order, and carries out destructions. Only Object, Scenes and Runtime use
// it; game code doesn't.
class World {
 public:
  static constexpr bool IsSystem = true;

  void Activate(Object& root);
  void Deactivate(Object& root);
  void SwitchOn(Component& component);
  void SwitchOff(Component& component);

  // Queues a destruction for the end of the frame.
  void DestroyLater(Object& object) { objectsToDestroy.emplace_back(object); }
  void DestroyLater(Component& component) { componentsToDestroy.emplace_back(component); }
  // Runs the Disabled and Destroyed hooks of the whole tree, and then empties all Refs into it.
  void End(Object& root);
  // End, and removal from the scene. The memory is freed at the end of the frame, as the caller may be in the tree.
  void Destroy(std::unique_ptr<Object> root);
  void DestroyChild(Object& object);

  // The steps of a frame.
  void RunStarted();
  void RunUpdate() { RunEach(updating, &Component::Update); }
  void RunLateUpdate() { RunEach(updatingLate, &Component::LateUpdate); }
  void RunDestructions();

 private:
  using Hook = void (Component::*)();

  static void Call(Component& component, Hook hook);
  void RunEach(std::vector<Component*>& components, Hook hook);
  void Create(Component& component);
  bool EndRemaining(Object& root, std::vector<Component*>& ended);
  void End(Component& component);
  static void Expire(const std::vector<Component*>& components, const std::vector<Object*>& objects);
  void DestroyAlone(Component& component);
  void UnlistInactive();

  // A component that is switched off keeps its entry until the end of the frame.
  std::vector<Component*> updating;
  std::vector<Component*> updatingLate;
  std::vector<Ref<Component>> starting;

  std::vector<Ref<Object>> objectsToDestroy;
  std::vector<Ref<Component>> componentsToDestroy;
  std::vector<std::unique_ptr<Object>> deadObjects;
  std::vector<std::unique_ptr<Component>> deadComponents;
  bool hasStale = false;
};

}  // namespace Engine
