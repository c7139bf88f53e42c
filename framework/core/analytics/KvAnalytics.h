#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/Owner.h"
#include "framework/core/analytics/IAnalyticsSystem.h"

namespace KvKit {

// Sends all analytics: events, user properties, the current screen and purchases.
//
//   KvAnalytics::Instance().SendEvent("kv_rating", {{"rating", "later"}});
//
// Each call is forwarded to the back ends listed below, in order. A back end that fails or is missing is logged, and
// the others still get the call. The caller never gets an exception.
//
//   events, user properties    the named platforms, or the default ones; then marketing
//   user id, purchases         all platforms; then marketing. A purchase only when it is valid, and not in debug builds
//   store products             all platforms, on the same conditions as purchases
//   screen, increments, pause  all platforms
class KvAnalytics final : public IAnalytics, public Owner {
 public:
  static constexpr bool IsSystem = true;

  static constexpr const char* FACEBOOK_ANALYTICS_PLATFORM = "Facebook";
  static constexpr const char* BACKEND_ANALYTICS_PLATFORM = "Backend";
  static constexpr const char* ATTRIBUTION_ANALYTICS_PLATFORM = "Attribution";

  static KvAnalytics& Instance();

  KvAnalytics();

  void SendEvent(const std::string& eventName, const Parameters& eventParameters = {}) override;
  void SendEvent(const std::string& eventName, const Parameters& eventParameters, const Platforms& platforms) override;
  void SetUserProperty(const std::string& propertyName, const std::string& propertyValue) override;
  void SetUserProperty(const std::string& propertyName, const std::string& propertyValue,
                       const Platforms& platforms) override;
  void IncrementUserProperty(const std::string& propertyName, int increment) override;
  void SetUserId(const std::string& userId) override;
  void SetScreen(const std::string& screenName) override;
  void LogPurchase(const std::string& purchaseID, float currencyAmount, const std::string& currencyCode,
                   bool isValid = true) override;
  void LogPurchase(bool isValid, const Vendors::StoreProduct& product, const std::string& transactionId,
                   bool productFromRestore);

  void SetDefaultPlatforms(Platforms platforms) override { defaultPlatforms = std::move(platforms); }
  const Platforms& DefaultPlatforms() const { return defaultPlatforms; }

  // Adds a back end under a new key. Throws std::invalid_argument when the key is taken.
  void AddSystem(std::string key, std::unique_ptr<IAnalyticsSystem> system, bool addToDefault = true);

  // An id that is unique across calls and devices, for transactions, requests and saves.
  static std::string GenerateUniqueString();
  // An event as the log shows it, with one line for each parameter.
  static std::string CreateEventLogString(const std::string& eventName, const Parameters& eventParameters);
  // Whether the log shows the values of parameters and properties. They may be personal data, so a release doesn't.
  static bool PrintsValues();

 private:
  using Call = std::function<void(IAnalyticsSystem&)>;

  struct Platform {
    std::string key;
    std::unique_ptr<IAnalyticsSystem> system;
  };

  void OnApplicationPause(bool pause) const;
  const Platform* Find(const std::string& key) const;
  void Forward(const Platform& platform, const Call& call) const;
  void ForwardToAll(const Call& call) const;
  void ForwardToNamed(const Platforms& keys, const Call& call) const;

  std::vector<Platform> systems;  // in the order of their registration
  Platform marketing;
  Platforms defaultPlatforms;
};

}  // namespace KvKit
