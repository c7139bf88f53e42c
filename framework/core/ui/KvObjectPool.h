#pragma once

#include <deque>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/Scenes.h"
#include "framework/KvKit.h"

namespace KvKit {

// The component on every instance of a pooled template. A stored instance is inactive and survives scene loads.
// Recycling it restores the position, rotation, scale and pose that it was created with.
class PoolableObject final : public Component {
 public:
  explicit PoolableObject(const Template& madeFrom) : Source(madeFrom) {}

  const Template& Source;
  Event<> OnRecycle;
  Event<> OnStore;

  void Recycle(Object& parent);
  void Store();
  bool IsStored() const { return isStored; }

  void Created() override;

 private:
  bool isStored = false;
  Vector3 defaultPosition;
  float defaultRotation = 0;
  Vector3 defaultScale;
  Pose defaultMotion;
};

// The pool of one template. The instance that has been stored longest is reused first.
class KvObjectPool {
 public:
  explicit KvObjectPool(const Template& madeFrom) : source(madeFrom) {}

  int Count() const { return static_cast<int>(stored.size()); }

  // Returns a stored instance, or a new one if the pool is empty.
  PoolableObject& GetInstance(Object& parent);
  void StoreInstance(PoolableObject& instance);
  void Prewarm(int count);

  // Destroys the stored instances, and those in use that were never stored.
  void Clear();

 private:
  PoolableObject& Make(Object* parent);

  const Template& source;
  std::deque<Ref<PoolableObject>> stored;
  std::vector<Ref<PoolableObject>> neverStored;
};

}  // namespace KvKit
