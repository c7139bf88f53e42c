#pragma once

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/Object.h"
#include "engine/core/Scenes.h"
#include "framework/core/ui/KvObjectPool.h"

namespace KvKit {

// A template whose instances are kept and used again.
struct KvInstanceManagerConfigEntry {
  const Template* Template;
  int max = 0;   // PrewarmPool() fills up to this many; it is no limit
  int init = 0;  // made at the start
};

struct KvInstanceManagerConfig {
  std::string name;
  std::vector<KvInstanceManagerConfigEntry> entries;
};

// Makes and destroys objects from templates, as Instantiate() and Object::Destroy() do, but keeps the instances of the
// templates that a configuration lists and hands them out again.
//
//   auto& instances = System<KvInstanceManager>();
//   RewardCard* card = instances.InstantiateAs<RewardCard>(rewardCardTemplate, &list);
//   instances.Destroy(*card);
class KvInstanceManager {
 public:
  static constexpr bool IsSystem = true;

  void Initialize(std::vector<KvInstanceManagerConfig> pooled);
  void Initialize() { Initialize(std::move(configs)); }  // again, after Shutdown()

  // Without a parent, the instance stands in the active scene.
  Object& Instantiate(const Template& what, Object* parent = nullptr);
  Object& Instantiate(const Template& what, Vector3 position, float rotation, Object* parent = nullptr);

  // The component on the new instance's root; nothing, and an error in the log, when it has none.
  template <class T>
  T* InstantiateAs(const Template& what, Object* parent = nullptr) {
    T* component = Instantiate(what, parent).Get<T>();
    if (!component) ReportMissingComponent();
    return component;
  }

  // Stores a pooled instance at once; destroys any other object at the end of the frame, or now.
  void Destroy(Object& object);
  void Destroy(Component& component) { Destroy(component.GetObject()); }
  void DestroyImmediate(Object& object);

  // The object survives scene loads from now on, until DestroyAll().
  void DontDestroyOnLoad(Object& object);
  void DestroyAll();

  // Makes instances ahead of time: as many as the configuration says, or as given.
  void PrewarmPool(const Template& what);
  void PrewarmPool(const Template& what, int numberOfInstances);
  void ClearPool(const Template& what);
  void ClearAllPools();

  // Destroys all that it keeps, and begins anew with the same configuration.
  void Reset();
  void Shutdown();

 private:
  struct Pool {
    KvInstanceManagerConfigEntry config;
    KvObjectPool instances;
  };

  void MakePools(const KvInstanceManagerConfig& config);
  Pool* Find(const Template& what) const;
  bool StoreBack(Object& object);
  static void ReportMissingComponent();

  std::vector<KvInstanceManagerConfig> configs;
  std::vector<std::unique_ptr<Pool>> pools;
  std::vector<Ref<Object>> dontDestroyOnLoadObjects;
};

}  // namespace KvKit
