#pragma once

#include <string>
#include <vector>

#include "framework/core/analytics/IAnalytics.h"
#include "vendors/billing/StoreProduct.h"

namespace KvKit {

// A back end of KvAnalytics. It translates the app's calls into those of one outside service, and ignores the calls
// that this service doesn't support. It may throw; KvAnalytics logs the exception.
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
  virtual void LogStorePurchase(const Vendors::StoreProduct& product, const std::string& transactionId,
                                bool productFromRestore) {}
  virtual void OnApplicationPause(bool pause) {}
};

}  // namespace KvKit
