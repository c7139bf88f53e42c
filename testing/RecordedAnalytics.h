/*
 * Turns each recorded call into one line of text in call order, so that a test can compare plain
 * strings. Properties, the user id and the screen go through Set and read "name := value"; events,
 * increments and purchases have their own forms. Platforms leave no trace in a report.
 */
#pragma once

#include <string>
#include <vector>

#include "engine/data/Format.h"
#include "framework/core/analytics/IAnalytics.h"

namespace Testing {

// Records all analytics calls as texts: "kv_opened_pp", "kv_rating stars=5", "experiment_2 := B".
class RecordedAnalytics final : public KvKit::IAnalytics {
 public:
  std::vector<std::string> Reports;

  void SetUserId(const std::string& userId) override { Set("user id", userId); }
  void SetScreen(const std::string& screenName) override { Set("screen", screenName); }
  void SetUserProperty(const std::string& name, const std::string& value) override { Set(name, value); }
  void SetUserProperty(const std::string& name, const std::string& value, const Platforms&) override {
    Set(name, value);
  }
  void IncrementUserProperty(const std::string& name, int increment) override {
    Reports.push_back(Engine::Format("{0} += {1}", name, increment));
  }
  void LogPurchase(const std::string& id, float amount, const std::string& currency, bool isValid) override {
    Reports.push_back(Engine::Format("purchase {0} {1} {2} {3}", id, amount, currency, isValid));
  }
  // Adds no report, so Reports holds nothing about platforms.
  void SetDefaultPlatforms(Platforms) override {}
  void SendEvent(const std::string& name, const Parameters& parameters) override {
    std::string report = name;
    // Parameters keep the caller's order: "kv_rating" with stars 5 and then place "menu" gives
    // "kv_rating stars=5 place=menu".
    for (const auto& parameter : parameters)
      report += Engine::Format(
          " {0}={1}", parameter.parameterKey,
          std::visit([](const auto& value) { return Engine::Format("{0}", value); }, parameter.parameterValue));
    Reports.push_back(std::move(report));
  }
  // Forwards to the other overload, so a test sees the same text whether or not platforms are
  // given.
  void SendEvent(const std::string& name, const Parameters& parameters, const Platforms&) override {
    SendEvent(name, parameters);
  }

 private:
  void Set(const std::string& name, const std::string& value) { Reports.push_back(name + " := " + value); }
};

}  // namespace Testing
