#pragma once

#include <boost/describe/class.hpp>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Object.h"
#include "engine/core/Scenes.h"
#include "framework/core/ui/KvObjectPool.h"

namespace KvKit {

// A template whose instances are pooled.
struct KvInstanceManagerConfigEntry {
  std::string template_;  // the name of a registered template
  int max = 0;            // PrewarmPool() fills the pool up to this size; the pool may grow beyond it
  int init = 0;           // instances created by Initialize()
};
BOOST_DESCRIBE_STRUCT(KvInstanceManagerConfigEntry, (), (template_, max, init))

// A file in assets/KvInstanceManager/.
struct KvInstanceManagerConfig {
  std::vector<KvInstanceManagerConfigEntry> entries;
};
BOOST_DESCRIBE_STRUCT(KvInstanceManagerConfig, (), (entries))

// Creates and destroys objects from templates, like Instantiate() and Object::Destroy(), but pools the instances of the
// templates that a configuration lists.
//
//   auto& instances = System<KvInstanceManager>();
//   RewardCard* card = instances.InstantiateAs<RewardCard>(rewardCardTemplate, &list);
//   instances.Destroy(*card);
//
// To pool a template, Register it where its feature registers its scenes, and list it in assets/KvInstanceManager/:
//
//   {"entries": [{"template": "RewardCard", "init": 4, "max": 12}]}
class KvInstanceManager {
 public:
  static constexpr bool IsSystem = true;

  // Lets a configuration refer to the template by its name. Call it before Initialize().
  void Register(const Template& what) { templates.push_back(&what); }
  // Reads the configurations and creates their pools. KvApp calls it at every launch.
  void Initialize();

  // Without a parent, the instance goes into the active scene.
  Object& Instantiate(const Template& what, Object* parent = nullptr);
  Object& Instantiate(const Template& what, Vector3 position, float rotation, Object* parent = nullptr);

  // Returns the component on the new instance's root. If there is none, logs an error and returns null.
  template <class T>
  T* InstantiateAs(const Template& what, Object* parent = nullptr) {
    T* component = Instantiate(what, parent).Get<T>();
    if (!component) ReportMissingComponent();
    return component;
  }

  // A pooled instance returns to its pool at once. Any other object is destroyed at the end of the frame, or
  // immediately.
  void Destroy(Object& object);
  void Destroy(Component& component) { Destroy(component.GetObject()); }
  void DestroyImmediate(Object& object);

  // The object survives scene loads from now on, until DestroyAll().
  void DontDestroyOnLoad(Object& object);
  void DestroyAll();

  // Creates instances ahead of time, up to the configuration's `max` or the given number.
  void PrewarmPool(const Template& what);
  void PrewarmPool(const Template& what, int numberOfInstances);
  void ClearPool(const Template& what);
  void ClearAllPools();

  // Destroys all pooled and kept objects, then initializes again.
  void Reset();
  void Shutdown();

 private:
  struct Pool {
    const Template* source;
    int max;
    KvObjectPool instances;
  };

  void MakePools(const KvInstanceManagerConfig& config);
  const Template* FindTemplate(const std::string& name) const;
  Pool* Find(const Template& what) const;
  bool StoreBack(Object& object);
  static void ReportMissingComponent();

  std::vector<const Template*> templates;
  std::vector<std::unique_ptr<Pool>> pools;
  std::vector<Ref<Object>> dontDestroyOnLoadObjects;
};

}  // namespace KvKit
