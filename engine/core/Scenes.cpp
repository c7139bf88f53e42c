/*
 * Queues requests to open and close scenes, and carries them out when RunChanges is called at the
 * end of a frame. A request goes from the queue through Run to Open or Remove, and its task then
 * completes or fails. `open` stays sorted by rank with the kept objects in front, and `active`
 * points at one of its roots. `generation` tells requests made under the current active scene from
 * those made under an earlier one.
 */
#include "engine/core/Scenes.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "engine/core/Clock.h"
#include "engine/core/Console.h"
#include "engine/core/Runtime.h"
#include "engine/core/World.h"

namespace Engine {

namespace {

template <class AnyObject>
AnyObject& RootAbove(AnyObject& inside) {
  return inside.Parent() ? RootAbove(*inside.Parent()) : inside;
}

bool IsModal(Layer layer) { return layer == Layer::Popup || layer >= Layer::System; }

}  // namespace

Object& Instantiate(const Template& what, Object* parent) {
  Object& host = parent ? *parent : System<Scenes>().ActiveRoot();
  auto made = std::make_unique<Object>(what.name);
  // While the root is closed, hooks don't run as the build function adds components, so it can
  // still set them up. Refresh runs Created and Enabled afterwards.
  made->isClosed = true;
  Object& root = host.Adopt(std::move(made));
  try {
    what.build(root);
  } catch (...) {
    root.DestroyNow();
    throw;
  }
  root.isClosed = false;
  root.Refresh();
  return root;
}

Scenes::Scenes() {
  AddEmptyRoots();
  // Without this, the hooks of objects in these roots wouldn't run. CloseAll leaves it out for
  // that reason.
  for (auto& root : Roots()) root->Refresh();
}

void Scenes::Register(std::string name, Build build, Layer layer, Lifetime lifetime) {
  if (IsRegistered(name)) throw std::logic_error("The scene \"" + name + "\" is registered already");
  const bool isPersistent = lifetime == Lifetime::Persistent || layer == Layer::Device;
  definitions.push_back({std::move(name), std::move(build), layer, isPersistent});
}

const Scenes::Definition* Scenes::Find(std::string_view name) const {
  auto found = std::ranges::find(definitions, name, &Definition::name);
  return found == definitions.end() ? nullptr : &*found;
}

Task<Ref<Object>> Scenes::Load(std::string name, BeforeBuild beforeBuild) {
  return RequestLoad(name, false, std::move(beforeBuild));
}

Task<Ref<Object>> Scenes::LoadAdditive(std::string name, BeforeBuild beforeBuild) {
  return RequestLoad(name, true, std::move(beforeBuild));
}

Task<Ref<Object>> Scenes::RequestLoad(const std::string& name, bool isAdditive, BeforeBuild beforeBuild) {
  const LoadRequest request{Find(name), isAdditive, std::move(beforeBuild), generation};
  if (request.scene)
    requests.emplace_back(request);
  else
    request.done.Fail(std::make_exception_ptr(
        std::invalid_argument("There is no scene \"" + name + "\": nobody has registered one")));
  return request.done.Task();
}

Task<> Scenes::Unload(std::string name) { return RequestUnload({std::move(name), nullptr}); }

Task<> Scenes::UnloadSceneOf(Object& inside) { return RequestUnload({"", RootAbove(inside)}); }

Task<> Scenes::RequestUnload(UnloadRequest request) {
  requests.emplace_back(request);
  return request.done.Task();
}

Object* Scenes::FindRoot(std::string_view name) const {
  if (name.empty()) return nullptr;
  // Skips the kept objects and searches from the top. Scenes of one name share a layer, so the
  // first match is the one that opened last. A scene that is still being built counts as closed
  // and isn't found.
  for (auto& root : Roots() | std::views::drop(1) | std::views::reverse)
    if (root->Name == name && !root->isClosed) return root.get();
  return nullptr;
}

bool Scenes::IsCancelled(const LoadRequest& request) const {
  if (isRestarting && request.scene->layer != Layer::Device) return true;
  // An additive load requested at generation 4 is dropped once a Load has raised the count to 5. A
  // whole load isn't bound to the scene under which it was requested.
  return request.isAdditive && !request.scene->isPersistent && request.generation != generation;
}

bool Scenes::MustWait(const Request& request) const {
  const auto* load = std::get_if<LoadRequest>(&request);
  // A cancelled request doesn't wait for the hold to end; it goes on to Run and completes with
  // null.
  return load && System<Clock>().IsHeld() && !IsCancelled(*load) &&
         (load->scene->layer == Layer::Popup || load->scene->layer == Layer::Guide);
}

bool Scenes::IsAnyLoading(auto matches) const {
  return std::ranges::any_of(requests, [&](const Request& request) {
    const auto* load = std::get_if<LoadRequest>(&request);
    return load && !IsCancelled(*load) && matches(*load->scene);
  });
}

bool Scenes::IsLoadedOrLoading(std::string_view name) const {
  return IsLoaded(name) || IsAnyLoading([&](const Definition& scene) { return scene.name == name; });
}

bool Scenes::TakesInput(Layer layer) const {
  if (layer != Layer::Device && open.back().rank.layer == Layer::Device) return false;
  return !IsAnyLoading([&](const Definition& scene) { return IsModal(scene.layer) && scene.layer >= layer; });
}

SceneRank Scenes::RankOf(const Object& inside) const {
  const Object* root = &RootAbove(inside);
  const auto found = std::ranges::find(open, root, [](const OpenScene& scene) { return scene.root.get(); });
  return found == open.end() ? SceneRank{} : found->rank;
}

Object& Scenes::CreateObject(std::string name) { return ActiveRoot().AddChild(std::move(name)); }

void Scenes::Keep(Object& object) { object.SetParent(*open.front().root); }

void Scenes::RunChanges() {
  RunRequests();
  // The flag is cleared before RunRestart, or IsCancelled would also apply to the Load that is
  // made there.
  if (std::exchange(isRestarting, false)) RunRestart();
}

void Scenes::RunRestart() {
  for (const Definition& scene : definitions)
    if (scene.isPersistent && scene.layer != Layer::Device) Unload(scene.name);
  Load(NameAt(0));
  RunRequests();
}

void Scenes::RunRequests() {
  // Requests that the hooks make meanwhile wait for the next frame.
  for (size_t count = requests.size(); count > 0; --count) {
    // Taken off the queue before it runs, so a scene doesn't count as loading during its own
    // build. A held popup goes to the back, beyond `count`, and is looked at once per pass.
    const Request request = std::move(requests.front());
    requests.pop_front();
    if (MustWait(request))
      requests.push_back(request);
    else
      std::visit([this](const auto& loadOrUnload) { Run(loadOrUnload); }, request);
  }
}

void Scenes::Run(const LoadRequest& request) {
  try {
    request.done.Complete(IsCancelled(request) ? nullptr : &Open(request));
  } catch (...) {
    request.done.Fail(std::current_exception());
  }
}

void Scenes::Run(const UnloadRequest& request) {
  const Object* root = request.name.empty() ? request.root.Get() : FindRoot(request.name);
  // The root of the kept objects can't be unloaded. The request completes in any case, even if
  // there is nothing to close.
  if (root && root != open.front().root.get()) Remove(*root);
  request.done.Complete();
}

Object& Scenes::Open(const LoadRequest& request) {
  const Definition& scene = *request.scene;
  Object& root = AddRoot(scene.name, {scene.layer, ++openingCount}, scene.isPersistent);
  root.isClosed = true;
  // Comes before the build, so that objects and scenes that the build function asks for belong to
  // the new scene.
  if (!request.isAdditive) MakeActive(root);
  try {
    if (request.beforeBuild) request.beforeBuild();
    scene.build(root);
  } catch (...) {
    Remove(root);  // no hook of the half-built scene ever runs
    throw;
  }
  root.isClosed = false;
  root.Refresh();
  System<World>().RunStarted();
  Loaded(scene.name);
  return root;
}

// Objects that the last hooks of the old scenes create belong to the new scene. Scenes that they request don't.
void Scenes::MakeActive(Object& root) {
  active = &root;
  for (size_t i = open.size(); i-- > 0;)
    if (!open[i].isPersistent && open[i].root.get() != active) Remove(*open[i].root);
  // Raised after the old scenes have run their last hooks: an additive load that these request
  // carries the old number and is cancelled, unless its scene is persistent.
  ++generation;
}

Object& Scenes::AddRoot(const std::string& name, SceneRank rank, bool isPersistent) {
  // Equal ranks go behind those already there. The kept root and the empty one both have the
  // default rank, so the kept root, which is added first, stays in front.
  const auto position = std::ranges::upper_bound(open, rank, {}, &OpenScene::rank);
  return *open.insert(position, {std::make_unique<Object>(name), rank, isPersistent})->root;
}

void Scenes::AddEmptyRoots() {
  AddRoot("Kept", {}, true);
  active = &AddRoot("");
}

void Scenes::Remove(const Object& root) {
  const auto position = std::ranges::find(open, &root, [](const OpenScene& scene) { return scene.root.get(); });
  // The scene leaves the list, and a new active root replaces it if needed, before Destroy runs
  // its hooks. They can still create objects, but no longer find the scene.
  std::unique_ptr<Object> removed = std::move(position->root);
  open.erase(position);
  if (active == &root) {
    active = &AddRoot("");
    active->Refresh();
  }
  System<World>().Destroy(std::move(removed));
}

void Scenes::CloseAll() {
  // The scenes stay in the list while their last hooks run, because those may still search it.
  World& world = System<World>();
  for (size_t i = open.size(); i-- > 0;) world.End(*open[i].root);
  auto ended = std::exchange(open, {});
  AddEmptyRoots();  // inactive: objects that are created from now on never run a hook
  for (auto& scene : ended) world.Destroy(std::move(scene.root));
}

}  // namespace Engine
