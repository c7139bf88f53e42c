#pragma once

#include <string>
#include <vector>

#include "framework/core/analytics/IAnalytics.h"

namespace KvKit {

// A back end of KvAnalytics: it turns what the app tells into the calls of one outside service, and leaves out what
// that service has no use for. It may throw; KvAnalytics logs it.
class IAnalyticsSystem {
 public:
  virtual ~IAnalyticsSystem() = default;

  virtual void Initialize() {}
  virtual void SendEvent(const std::string& eventName, const std::vector<AnalyticsParameter>& parameters) = 0;
  virtual void SetUserProperty(const std::string& propertyName, const std::string& propertyValue) {}
  virtual void IncrementUserProperty(const std::string& propertyName, int increment) {}
  virtual void SetUserId(const std::string& userId) {}
  virtual void SetScreen(const std::string& screenName) {}
  virtual void LogPurchase(const std::string& purchaseID, float currencyAmount, const std::string& currencyCode) {}
};

}  // namespace KvKit
