#pragma once

#include "engine/core/Clock.h"
#include "engine/core/Runtime.h"
#include "framework/KvKit.h"

namespace KvKit {

// Where time comes from, for rules that are told it.
class ITimeService {
 public:
  virtual ~ITimeService() = default;
  virtual DateTime UtcNow() const = 0;
};

// The device's clock.
class NativeTimeService final : public ITimeService {
 public:
  static NativeTimeService& Instance() { return System<NativeTimeService>(); }
  DateTime UtcNow() const override { return System<Clock>().UtcNow(); }
};

}  // namespace KvKit
