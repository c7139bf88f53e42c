#pragma once

#include <string>
#include <type_traits>
#include <utility>
#include <variant>
#include <vector>

#include "framework/KvKit.h"

namespace KvKit {

enum class ParameterType { STRING = 0, DOUBLE = 1 };

// One named value of an event: a text or a number. True is 1, false is 0.
struct AnalyticsParameter {
  AnalyticsParameter(std::string key, std::string value)
      : parameterKey(std::move(key)), parameterValue(std::move(value)) {}
  AnalyticsParameter(std::string key, const char* value)
      : AnalyticsParameter(std::move(key), std::string(value ? value : "null")) {}
  template <class Number>
    requires std::is_arithmetic_v<Number>
  AnalyticsParameter(std::string key, Number value)
      : parameterKey(std::move(key)), parameterValue(static_cast<double>(value)) {}

  // A player's name, picture or the like. The analytics services get the value, and the log shows "***".
  static AnalyticsParameter Personal(std::string key, std::string value) {
    AnalyticsParameter parameter(std::move(key), std::move(value));
    parameter.isPersonal = true;
    return parameter;
  }

  ParameterType Type() const { return static_cast<ParameterType>(parameterValue.index()); }

  std::string parameterKey;
  std::variant<std::string, double> parameterValue;
  bool isPersonal = false;
};

// The framework and the game send their analytics events here. Sending never throws; failures are logged.
class IAnalytics {
 public:
  using Parameters = std::vector<AnalyticsParameter>;
  using Platforms = std::vector<std::string>;  // keys of back ends

  virtual ~IAnalytics() = default;

  virtual void SetUserId(const std::string& userId) = 0;
  virtual void SetScreen(const std::string& screenName) = 0;
  // User properties describe the player, not a single event.
  virtual void SetUserProperty(const std::string& propertyName, const std::string& propertyValue) = 0;
  virtual void SetUserProperty(const std::string& propertyName, const std::string& propertyValue,
                               const Platforms& platforms) = 0;
  virtual void IncrementUserProperty(const std::string& propertyName, int increment) = 0;
  virtual void LogPurchase(const std::string& purchaseID, float currencyAmount, const std::string& currencyCode,
                           bool isValid) = 0;
  virtual void SetDefaultPlatforms(Platforms platforms) = 0;
  virtual void SendEvent(const std::string& eventName, const Parameters& eventParameters) = 0;
  virtual void SendEvent(const std::string& eventName, const Parameters& eventParameters,
                         const Platforms& platforms) = 0;
};

}  // namespace KvKit
