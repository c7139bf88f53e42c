#pragma once

#include <string>
#include <utility>

#include "engine/core/Component.h"
#include "engine/core/Runtime.h"
#include "framework/KvKit.h"
#include "vendors/analytics/AnalyticsSink.h"

namespace KvKit {

// Starts the install-attribution service when the component starts.
class AttributionTracker final : public Component {
 public:
  explicit AttributionTracker(std::string attributionKey) : AttributionKey(std::move(attributionKey)) {}

  void Created() override { System<Vendors::AnalyticsSinks>().Attribution.Key = AttributionKey; }

 private:
  const std::string AttributionKey;
};

}  // namespace KvKit
