#pragma once

#include <compare>
#include <deque>
#include <functional>
#include <memory>
#include <ranges>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "engine/core/Layer.h"
#include "engine/core/Object.h"
#include "engine/core/Task.h"

namespace Engine {

// A recipe for objects that are built many times, such as the cells of a list. Templates are compared by address, so
// define each one once, as a constant beside its component.
struct Template {
  std::string name;
  std::function<void(Object& root)> build;
};

// Builds the template under the parent, or in the active scene if there is none. All of its `Created` and `Enabled`
// hooks have run when the call returns; `Started` follows before its first frame.
Object& Instantiate(const Template& what, Object* parent = nullptr);

// The position of an open scene among the others. The greater rank is on top.
struct SceneRank {
  Layer layer = Layer::Screen;
  int opening = 0;  // the number of scenes opened so far, this one included

  auto operator<=>(const SceneRank&) const = default;
};

// Registers, opens and closes the scenes of the game. A scene is a name, a function that builds its objects, and a
// layer. The same scene can be open several times.
//
//   scenes.Register("Hud", BuildHud, Layer::Panel);
//   const Ref<Object> hud = co_await scenes.LoadAdditive("Hud");
//   if (hud) hud->Get<Hud>()->Init(match);
//
// - Loads and unloads take effect at the end of the frame, in the order of the calls. A task that awaits a load resumes
//   in the next frame, when every `Started` hook of the scene has run.
// - The scene that `Load` opened last is the active scene. Objects that are created without a parent belong to it.
// - An additive scene belongs to the scene that was active when it was requested. The next `Load` closes it, or cancels
//   it if it hasn't opened yet. To open something over the new scene, await the `Load`, or let that scene request it.
// - A popup or a guide that is requested while the game is held opens afterwards: see Clock::Hold.
// - A persistent scene survives `Load`. Scenes of the device's layer are always persistent.
class Scenes {
 public:
  static constexpr bool IsSystem = true;

  using Build = std::function<void(Object& root)>;
  // Runs just before the scene of one load is built, to hand it its parameters. It doesn't run for a cancelled load.
  using BeforeBuild = std::function<void()>;
  enum class Lifetime { UntilNextLoad, Persistent };

  Scenes();

  void Register(std::string name, Build build, Layer layer = Layer::Screen,
                Lifetime lifetime = Lifetime::UntilNextLoad);
  bool IsRegistered(std::string_view name) const { return Find(name) != nullptr; }
  // The name of a scene by the order of registration, counted from 0. Empty if there are fewer scenes.
  std::string NameAt(size_t index) const { return index < definitions.size() ? definitions[index].name : ""; }

  // Both loads return the root of the new scene. It is empty if the load was cancelled or the scene has closed again.
  // The task fails if the name is unknown or the build function throws.
  //
  // Closes all scenes that aren't persistent, then opens this one as the active scene.
  Task<Ref<Object>> Load(std::string name, BeforeBuild beforeBuild = nullptr);
  // Opens the scene in addition to those that are open.
  Task<Ref<Object>> LoadAdditive(std::string name, BeforeBuild beforeBuild = nullptr);
  // Loads the first registered scene, and closes the persistent scenes too. Every other load of this frame is
  // cancelled, so that none can replace it. Scenes of the device's layer are not affected.
  void Restart() { isRestarting = true; }

  // Closes the scene of this name that opened last. Does nothing if there is none.
  Task<> Unload(std::string name);
  // Closes the scene that contains the object.
  Task<> UnloadSceneOf(Object& inside);

  // The root of the scene of this name that opened last, or null.
  Object* FindRoot(std::string_view name) const;
  bool IsLoaded(std::string_view name) const { return FindRoot(name) != nullptr; }
  bool IsLoadedOrLoading(std::string_view name) const;
  const std::string& ActiveName() const { return active->Name; }
  Object& ActiveRoot() const { return *active; }

  // Raised with the name of a scene, after all of its `Started` hooks have run.
  Event<const std::string&> Loaded;

  // Creates an object in the active scene.
  Object& CreateObject(std::string name);
  // Moves the object out of its scene, so that it survives every load. Kept objects lie below all scenes.
  void Keep(Object& object);

  // The first component of a class, or all of them, among the kept objects and in the open scenes.
  template <class C>
  C* FindFirst() const {
    for (auto& scene : open)
      if (C* found = scene.root->template GetInChildren<C>()) return found;
    return nullptr;
  }
  template <class C>
  std::vector<C*> FindAll() const {
    std::vector<C*> found;
    for (auto& scene : open) scene.root->CollectInChildren(found);
    return found;
  }

  // The roots of the kept objects and of the open scenes, from bottom to top.
  auto Roots() const { return std::views::transform(open, &OpenScene::root); }
  SceneRank RankOf(const Object& inside) const;
  int OpeningCount() const { return openingCount; }

  // Whether taps and the back key reach this layer. They don't while a popup, a system scene or a device scene is about
  // to open over it, nor while a device scene is open over it. An open popup catches taps with its own widgets.
  bool TakesInput(Layer layer) const;

  // Called by the Runtime: at the end of each frame, and at the end of the game.
  void RunChanges();
  void CloseAll();

 private:
  struct Definition {
    std::string name;
    Build build;
    Layer layer;
    bool isPersistent;
  };
  struct OpenScene {
    std::unique_ptr<Object> root;
    SceneRank rank;
    bool isPersistent;
  };
  struct LoadRequest {
    const Definition* scene;
    bool isAdditive;
    BeforeBuild beforeBuild;
    int generation;  // at the time of the request
    Completion<Ref<Object>> done = {};
  };
  struct UnloadRequest {
    std::string name;
    Ref<Object> root;  // used if the name is empty
    Completion<> done = {};
  };
  using Request = std::variant<LoadRequest, UnloadRequest>;

  const Definition* Find(std::string_view name) const;
  Task<Ref<Object>> RequestLoad(const std::string& name, bool isAdditive, BeforeBuild beforeBuild);
  Task<> RequestUnload(UnloadRequest request);
  bool IsCancelled(const LoadRequest& request) const;
  bool MustWait(const Request& request) const;
  bool IsAnyLoading(auto matches) const;
  void RunRequests();
  void RunRestart();
  void Run(const LoadRequest& request);
  void Run(const UnloadRequest& request);
  Object& Open(const LoadRequest& request);
  void MakeActive(Object& root);
  Object& AddRoot(const std::string& name, SceneRank rank = {}, bool isPersistent = false);
  void AddEmptyRoots();
  void Remove(const Object& root);

  std::deque<Definition> definitions;  // requests point into it
  std::vector<OpenScene> open;         // sorted by rank; the first one holds the kept objects
  Object* active = nullptr;            // an empty scene without a name while no other one is active
  std::deque<Request> requests;
  bool isRestarting = false;
  int openingCount = 0;
  int generation = 0;  // the number of times that `Load` has replaced the active scene
};

}  // namespace Engine
