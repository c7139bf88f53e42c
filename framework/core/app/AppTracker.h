#pragma once

#include "engine/core/Object.h"
#include "framework/core/analytics/AttributionTracker.h"
#include "framework/core/logging/BuildConfig.h"

namespace KvKit {

// Tells the install-attribution service, from the first scene on, which app this is.
class AppTracker final : public Component {
 public:
  void Started() override { GetObject().Add<AttributionTracker>(BuildConfig::Get().attributionKey); }
};

}  // namespace KvKit
