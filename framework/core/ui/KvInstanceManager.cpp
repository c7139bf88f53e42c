/*
 * Keeps one object pool for each template that a configuration names, and falls back to plain
 * creation and destruction for all others. Initialize() turns the configuration files into pools,
 * so templates must be registered before it runs. Instantiate() takes an object from the pool of
 * its template, and the destroying methods hand it back through StoreBack(). A pool is found by
 * the template's address, not by its name.
 */
#include "framework/core/ui/KvInstanceManager.h"

#include <algorithm>
#include <utility>

#include "engine/assets/Assets.h"
#include "engine/core/Runtime.h"
#include "engine/data/Record.h"
#include "framework/core/logging/KvDebug.h"

namespace KvKit {

namespace {

constexpr std::string_view Source = "KvInstanceManager";

KvInstanceManagerConfig ReadConfig(const std::string& path) {
  try {
    // A file without text is parsed as an empty string and so ends in the handler below, like
    // malformed JSON. The empty configuration returned there adds no pools, and the remaining
    // files are still read.
    return FromJson<KvInstanceManagerConfig>(std::string_view(System<Assets>().ReadText(path).value_or("")));
  } catch (const JsonError& error) {
    KvDebug::LogError(Format("{0} can't be read: {1}", path, error.what()), Source);
    return {};
  }
}

}  // namespace

// Existing pools are not removed here. A second call without Shutdown() would find the first
// template already pooled and stop reading that file.
void KvInstanceManager::Initialize() {
  const std::vector<std::string> paths = System<Assets>().TextsIn("KvInstanceManager");
  if (paths.empty()) KvDebug::LogWarning("Could not find default config! Will not pool anything", Source);
  for (const std::string& path : paths) {
    KvDebug::Log("initializing pool: " + std::filesystem::path(path).filename().string(), Source);
    MakePools(ReadConfig(path));
  }
}

void KvInstanceManager::MakePools(const KvInstanceManagerConfig& config) {
  for (const auto& entry : config.entries) {
    const Template* what = FindTemplate(entry.template_);
    // An unknown name costs just its own entry; the loop goes on with the next.
    if (!what) continue;
    // After a duplicate template, the rest of this configuration is ignored.
    if (Find(*what)) return;
    // Each pool has its own allocation, so pointers from Find() stay valid when the vector grows.
    pools.push_back(std::make_unique<Pool>(what, entry.max, KvObjectPool(*what)));
    pools.back()->instances.Prewarm(entry.init);
  }
}

// The first template registered under a name wins. Only pointers are stored, so registered
// templates must outlive their use here.
const Template* KvInstanceManager::FindTemplate(const std::string& name) const {
  const auto found = std::ranges::find(templates, name, &Template::name);
  if (found != templates.end()) return *found;
  KvDebug::LogError(Format("Can not pool the template {0}: it is not registered", name), Source);
  return nullptr;
}

KvInstanceManager::Pool* KvInstanceManager::Find(const Template& what) const {
  auto found = std::ranges::find(pools, &what, [](const auto& pool) { return pool->source; });
  return found == pools.end() ? nullptr : found->get();
}

Object& KvInstanceManager::Instantiate(const Template& what, Object* parent) {
  Pool* pool = Find(what);
  if (!pool) return Engine::Instantiate(what, parent);
  // The pool needs a real parent, so the active scene's root stands in for null.
  return pool->instances.GetInstance(parent ? *parent : System<Scenes>().ActiveRoot()).GetObject();
}

Object& KvInstanceManager::Instantiate(const Template& what, Vector3 position, float rotation, Object* parent) {
  Object& object = Instantiate(what, parent);
  object.Position = position;
  object.Rotation = rotation;
  return object;
}

void KvInstanceManager::ReportMissingComponent() {
  KvDebug::LogError("Can not get a component from the specified type", Source);
}

void KvInstanceManager::Destroy(Object& object) {
  if (!StoreBack(object)) object.Destroy();
}

void KvInstanceManager::DestroyImmediate(Object& object) {
  if (!StoreBack(object)) object.DestroyNow();
}

// The PoolableObject component remembers the template an object was made from. Without that
// component, or once its pool is gone, this returns false and the caller destroys the object
// itself.
bool KvInstanceManager::StoreBack(Object& object) {
  PoolableObject* instance = object.Get<PoolableObject>();
  Pool* pool = instance ? Find(instance->Source) : nullptr;
  if (pool) pool->instances.StoreInstance(*instance);
  return pool != nullptr;
}

void KvInstanceManager::DontDestroyOnLoad(Object& object) {
  System<Scenes>().Keep(object);
  // Removes references to dead objects and an earlier entry for this one, so each object is listed
  // once however often it is kept.
  std::erase_if(dontDestroyOnLoadObjects, [&](auto& kept) { return !kept || kept == &object; });
  dontDestroyOnLoadObjects.emplace_back(object);
}

void KvInstanceManager::DestroyAll() {
  // The member is emptied first, so an object that is kept while the others are destroyed lands in
  // the new list and doesn't disturb this loop.
  const auto kept = std::exchange(dontDestroyOnLoadObjects, {});
  // Runs from the newest to the oldest: with three objects, i is 2, 1, 0. The comparison comes
  // before the decrement, so an empty list ends at once without wrapping round.
  for (size_t i = kept.size(); i-- > 0;)
    if (kept[i]) Destroy(*kept[i]);
}

void KvInstanceManager::PrewarmPool(const Template& what) {
  const Pool* pool = Find(what);
  // Without a pool, the 0 doesn't matter: the other overload looks again and logs the error.
  PrewarmPool(what, pool ? pool->max : 0);
}

void KvInstanceManager::PrewarmPool(const Template& what, int numberOfInstances) {
  if (Pool* pool = Find(what))
    pool->instances.Prewarm(numberOfInstances);
  else
    KvDebug::LogError("Can not prewarm a pool that is not defined on the config", Source);
}

void KvInstanceManager::ClearPool(const Template& what) {
  if (Pool* pool = Find(what))
    pool->instances.Clear();
  else
    KvDebug::LogError("Can not clear a pool that is not defined on the config", Source);
}

void KvInstanceManager::ClearAllPools() {
  for (auto& pool : pools) pool->instances.Clear();
}

void KvInstanceManager::Reset() {
  Shutdown();
  Initialize();
}

// Kept objects go first, as pooled ones among them return to their pools and are then cleared with
// the rest. The registered templates stay, which lets Reset() initialize again.
void KvInstanceManager::Shutdown() {
  DestroyAll();
  ClearAllPools();
  pools.clear();
}

}  // namespace KvKit
