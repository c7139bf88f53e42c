#pragma once

#include "engine/core/Owner.h"
#include "engine/core/Task.h"
#include "framework/core/analytics/IAnalyticsSystem.h"

// The back ends of KvAnalytics. None of them changes an event's name or a parameter's key.

namespace KvKit {

// Facebook's app events. When two parameters have the same key, the later one wins.
class KvAnalyticsFacebook final : public IAnalyticsSystem, public Owner {
 public:
  void Initialize() override { ActivateApp(); }
  void SendEvent(const std::string& eventName, const std::vector<AnalyticsParameter>& parameters) override;
  void LogPurchase(const std::string& purchaseID, float currencyAmount, const std::string& currencyCode) override;

 private:
  Task<> ActivateApp();
};

// Has no operations: Facebook's events go through KvAnalyticsFacebook, and its sessions through KvSocial.
class KvFacebook {};

// The hosted backend's analytics. It is the only back end that supports screens and user properties.
class KvAnalyticsBackend final : public IAnalyticsSystem {
 public:
  void Initialize() override;
  void SendEvent(const std::string& eventName, const std::vector<AnalyticsParameter>& parameters) override;
  void SetUserProperty(const std::string& propertyName, const std::string& propertyValue) override;
  // Sets the property to its running total, which is stored on the device.
  void IncrementUserProperty(const std::string& propertyName, int increment) override;
  void SetScreen(const std::string& screenName) override;
};

// Install attribution: links players and their events to the advertisement they came from. All values are sent as text.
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
