#pragma once

#include "framework/core/analytics/IAnalyticsSystem.h"

// The back ends of KvAnalytics, and what each service wants. None of them changes a name or a key.

namespace KvKit {

// Facebook's app events. Of two parameters with one key, the later one counts.
class KvAnalyticsFacebook final : public IAnalyticsSystem {
 public:
  void SendEvent(const std::string& eventName, const std::vector<AnalyticsParameter>& parameters) override;
  void LogPurchase(const std::string& purchaseID, float currencyAmount, const std::string& currencyCode) override;
};

// The hosted backend's analytics: the only one that knows screens and user properties.
class KvAnalyticsBackend final : public IAnalyticsSystem {
 public:
  void SendEvent(const std::string& eventName, const std::vector<AnalyticsParameter>& parameters) override;
  void SetUserProperty(const std::string& propertyName, const std::string& propertyValue) override;
  // Sets the property to its running total, which this device remembers.
  void IncrementUserProperty(const std::string& propertyName, int increment) override;
  void SetScreen(const std::string& screenName) override;
};

// Tells which advertisement a player came from, and what became of them. All its values are texts.
class KvAnalyticsAttribution final : public IAnalyticsSystem {
 public:
  void SendEvent(const std::string& eventName, const std::vector<AnalyticsParameter>& parameters) override;
  void LogPurchase(const std::string& purchaseID, float currencyAmount, const std::string& currencyCode) override;
};

class KvAnalyticsMarketing final : public IAnalyticsSystem {
 public:
  void Initialize() override;
  void SendEvent(const std::string& eventName, const std::vector<AnalyticsParameter>& parameters) override;
  void SetUserId(const std::string& userId) override;
  void LogPurchase(const std::string& purchaseID, float currencyAmount, const std::string& currencyCode) override;
};

}  // namespace KvKit
