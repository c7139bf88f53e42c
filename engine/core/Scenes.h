#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Object.h"
#include "engine/core/Task.h"

namespace Engine {

// Something that can be built many times: a card of a list, a popup's row. Templates are compared by their address:
// keep each in one place, as a constant beside its component.
struct Template {
  std::string name;
  std::function<void(Object& root)> build;
};

// Builds the template below a parent (none: the active scene). `Created` and `Enabled` of all of it have run when the
// call returns; `Started` follows before its first frame.
Object& Instantiate(const Template& what, Object* parent = nullptr);

// The scenes of the game, by name. A scene is a function that builds it; it is registered once and can be open several
// times. One scene is active: what is created without a parent belongs to it.
//
// Loading and unloading take effect at the end of the frame, in the order of the calls: code after the call runs
// first. Old scenes are gone before a new one is built. A scene counts as loaded when every `Started` in it has run,
// and whoever awaits the load goes on in the next frame.
class Scenes {
 public:
  static constexpr bool IsSystem = true;

  using Build = std::function<void(Object& root)>;

  Scenes();

  void Register(std::string name, Build build);
  bool IsRegistered(std::string_view name) const { return Find(name) != nullptr; }
  // The scene that was registered first, second and so on; an empty name when there are fewer.
  std::string NameAt(size_t index) const { return index < entries.size() ? entries[index].name : ""; }

  // Closes everything that isn't kept, then opens the scene. An unknown name fails the task.
  Task<> Load(std::string name) { return Ask(Change::Kind::OpenAlone, std::move(name)); }
  // Opens the scene over those that are there.
  Task<> LoadAdditive(std::string name) { return Ask(Change::Kind::Open, std::move(name)); }
  // Closes the scene that was opened last under the name; harmless when there is none.
  Task<> Unload(std::string name) { return Ask(Change::Kind::Close, std::move(name)); }
  // Closes the scene that holds the object.
  Task<> UnloadSceneOf(Object& inside);

  bool IsLoaded(std::string_view name) const;
  bool IsLoadedOrLoading(std::string_view name) const;
  const std::string& ActiveName() const;
  Object& ActiveRoot() const;
  std::string NameOf(Object& inside) const;

  // Told after a scene has gone, with its name.
  Event<const std::string&> Unloaded;

  // A new object in the active scene.
  Object& CreateObject(std::string name);
  // The object survives whole loads from now on.
  void Keep(Object& object);

  // The first component of a class, or all of them, in the open scenes and among the kept objects.
  template <class C>
  C* FindFirst() const {
    for (auto& scene : open)
      if (C* found = scene->GetInChildren<C>()) return found;
    return nullptr;
  }
  template <class C>
  std::vector<C*> FindAll() const {
    std::vector<C*> found;
    for (auto& scene : open) scene->CollectInChildren(found);
    return found;
  }

  // The roots to draw, the topmost last.
  const std::vector<std::unique_ptr<Object>>& Roots() const { return open; }

  // The step of a frame, and the end of the game; called by the Runtime.
  void RunChanges();
  void CloseAll();

 private:
  struct Entry {
    std::string name;
    Build build;
  };
  struct Change {
    enum class Kind { Open, OpenAlone, Close } kind;
    std::string name;
    Ref<Object> root;  // instead of a name
    Completion<> done;
  };

  Task<> Ask(Change::Kind kind, std::string name, Ref<Object> root = nullptr);
  const Entry* Find(std::string_view name) const;
  const Object* RootOf(std::string_view name) const;
  void Apply(const Change& change);
  void Open(const Entry& entry, bool alone);
  void Close(const Object& root);
  Object& AddRoot(const std::string& name, size_t place);
  void Remove(const Object& root);

  std::vector<Entry> entries;
  // The roots of the open scenes: first the one of the kept objects, then the active scene, then those opened over it.
  // The first two are always there.
  std::vector<std::unique_ptr<Object>> open;
  std::vector<Change> changes;
};

}  // namespace Engine
