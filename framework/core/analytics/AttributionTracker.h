#pragma once

#include <string>
#include <utility>

#include "engine/core/Component.h"
#include "engine/core/PlatformInfo.h"
#include "engine/core/Runtime.h"
#include "framework/KvKit.h"
#include "vendors/analytics/AnalyticsSink.h"

namespace KvKit {

struct AttributionSettings {
  std::string AttributionKey;  // the developer's key
  std::string IosAppId;        // the service doesn't need this one on Android,
  std::string GcmNumber;       // nor the number of the push sender
  bool isDebug = false;
};

// Starts the install-attribution service when the component is created. The app ignores the service's conversion data.
class AttributionTracker final : public Component {
 public:
  explicit AttributionTracker(AttributionSettings settings) : Settings(std::move(settings)) {}

  const AttributionSettings Settings;

  void Created() override {
    auto& service = System<Vendors::AnalyticsSinks>().Attribution;
    service.IsDebug = Settings.isDebug;
    service.Key = Settings.AttributionKey;
    service.AppId = System<PlatformInfo>().BundleId;
  }
};

}  // namespace KvKit
