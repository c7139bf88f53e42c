#pragma once

#include "engine/core/Object.h"
#include "framework/core/analytics/AttributionTracker.h"
#include "framework/core/logging/BuildConfig.h"

namespace KvKit {

// Identifies the app to the install-attribution service. It belongs in the first scene.
class AppTracker final : public Component {
 public:
  void Started() override {
    const BuildConfig& build = BuildConfig::Get();
    GetObject().Add<AttributionTracker>(AttributionSettings{build.attributionKey, build.iosAppId, build.gcmNumber});
  }
};

}  // namespace KvKit
