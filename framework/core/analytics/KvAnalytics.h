#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "framework/core/analytics/IAnalyticsSystem.h"

namespace KvKit {

// The one way to send analytics: events, facts about the player, the current screen, purchases.
//
//   KvAnalytics::Instance().SendEvent("kv_rating", {{"rating", "later"}});
//
// Each call goes to some of the back ends, one after the other. One that fails, or that isn't there, is logged, and the
// others still get theirs: nothing is ever thrown at whoever sends.
//
//   events, user properties    the named platforms, or the default ones; then marketing
//   user id, purchases         all platforms; then marketing. A purchase only when it is valid, and not in debug builds
//   screen, increments         all platforms
class KvAnalytics final : public IAnalytics {
 public:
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

  void SetDefaultPlatforms(Platforms platforms) override { defaultPlatforms = std::move(platforms); }
  const Platforms& DefaultPlatforms() const { return defaultPlatforms; }

  // Adds a back end under a new key. Throws std::invalid_argument when the key is taken.
  void AddSystem(std::string key, std::unique_ptr<IAnalyticsSystem> system, bool addToDefault = true);

  // A text that no other call gives, on any device: for transactions, requests, saves.
  static std::string GenerateUniqueString();

 private:
  using Call = std::function<void(IAnalyticsSystem&)>;

  struct Platform {
    std::string key;
    std::unique_ptr<IAnalyticsSystem> system;
  };

  const Platform* Find(const std::string& key) const;
  void Tell(const Platform& platform, const Call& call) const;
  void TellAll(const Call& call) const;
  void TellNamed(const Platforms& keys, const Call& call) const;

  std::vector<Platform> systems;  // in the order of their registration
  Platform marketing;
  Platforms defaultPlatforms;
};

}  // namespace KvKit
