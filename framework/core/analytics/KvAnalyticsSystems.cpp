/*
 * Translates the framework's analytics calls into records for four outside services: Facebook, the
 * back end, attribution and marketing. Each class overrides the calls that its service uses and
 * writes to its own sink. They differ in how they treat repeated keys and numbers: the back end
 * keeps a repeated key, the others send its last value, and attribution turns numbers into text.
 * Errors are thrown to KvAnalytics, which logs them.
 */
#include "framework/core/analytics/KvAnalyticsSystems.h"

#include <algorithm>
#include <stdexcept>

#include "engine/core/Console.h"
#include "engine/core/Runtime.h"
#include "engine/core/Scenes.h"
#include "engine/data/EngineStore.h"
#include "engine/data/Format.h"
#include "framework/core/Settings.h"
#include "framework/core/analytics/KvAnalytics.h"
#include "vendors/analytics/AnalyticsSink.h"
#include "vendors/facebook/Facebook.h"

namespace KvKit {

namespace {

using Vendors::AnalyticsValues;

Vendors::AnalyticsSinks& Sinks() { return System<Vendors::AnalyticsSinks>(); }

// A repeated key keeps its first position but takes its last value: a=1, b=2, a=3 becomes a=3,
// b=2. The personal mark is ignored, since it concerns only the log.
AnalyticsValues LastOfEachKey(const std::vector<AnalyticsParameter>& parameters) {
  AnalyticsValues values;
  for (const auto& [key, value, isPersonal] : parameters) {
    const auto known = std::ranges::find(values, key, [](auto& entry) { return entry.first; });
    if (known == values.end())
      values.emplace_back(key, value);
    else
      known->second = value;
  }
  return values;
}

}  // namespace

Task<> KvAnalyticsFacebook::ActivateApp() {
  auto& facebook = System<Vendors::IFacebook>();
  // Activation has to wait for the initialization, which is skipped when it was done before.
  if (!facebook.IsInitialized()) co_await facebook.Initialize();
  facebook.ActivateApp();
}

void KvAnalyticsFacebook::SendEvent(const std::string& eventName, const std::vector<AnalyticsParameter>& parameters) {
  Sinks().Facebook.Record("event", eventName, LastOfEachKey(parameters));
}

void KvAnalyticsFacebook::LogPurchase(const std::string& purchaseID, float currencyAmount,
                                      const std::string& currencyCode) {
  // The record holds the amount and currency, but not the purchase id.
  Sinks().Facebook.Record("purchase", "", {{"amount", currencyAmount}, {"currency", currencyCode}});
}

void KvAnalyticsBackend::Initialize() { Sinks().Backend.IsCollecting = true; }

void KvAnalyticsBackend::SendEvent(const std::string& eventName, const std::vector<AnalyticsParameter>& parameters) {
  AnalyticsValues values;
  // Repeated keys are all passed on, in their order.
  for (const auto& [key, value, isPersonal] : parameters) values.emplace_back(key, value);
  Sinks().Backend.Record("event", eventName, std::move(values));
}

void KvAnalyticsBackend::SetUserProperty(const std::string& propertyName, const std::string& propertyValue) {
  // The value is left out of the log where values may not be printed, but the record below always
  // carries it.
  LogInfo("Setting user property " + propertyName + (KvAnalytics::PrintsValues() ? " to " + propertyValue : ""));
  Sinks().Backend.Record("property", propertyName, {{"value", propertyValue}});
}

// The service gets a total, not the increment, so the running sum is kept in the store. With 4
// stored, an increment of 3 stores 7 and sends the text "7". The total is stored first, so the
// next increment builds on it.
void KvAnalyticsBackend::IncrementUserProperty(const std::string& propertyName, int increment) {
  auto& store = System<EngineStore>();
  const std::string key = "user_property_" + propertyName;
  const int total = store.Int(key) + increment;
  store.SetInt(key, total);
  SetUserProperty(propertyName, std::to_string(total));
}

void KvAnalyticsBackend::SetScreen(const std::string& screenName) {
  // The active scene's name is the parameter's key and the screen its value: screen "Shop" in
  // scene "Game" gives Game=Shop.
  SendEvent("screen_view", {{System<Scenes>().ActiveName(), screenName}});
}

void KvAnalyticsAttribution::SendEvent(const std::string& eventName,
                                       const std::vector<AnalyticsParameter>& parameters) {
  AnalyticsValues values = LastOfEachKey(parameters);
  // The text is formatted from the number before the assignment replaces it, so the pointer is
  // still valid when it is read.
  for (auto& [key, value] : values)
    if (const double* number = std::get_if<double>(&value)) value = Format("{0}", *number);
  Sinks().Attribution.Record("event", eventName, std::move(values));
}

void KvAnalyticsAttribution::LogPurchase(const std::string& purchaseID, float currencyAmount,
                                         const std::string& currencyCode) {
  // Thrown before anything is recorded, so a purchase without a currency leaves only a log entry.
  if (currencyCode.empty()) throw std::invalid_argument("The purchase of " + purchaseID + " has no currency");
  SendEvent("af_purchase", {{"af_revenue", Format("{0}", currencyAmount)},
                            {"af_content_type", purchaseID},
                            {"af_content_id", purchaseID},
                            {"af_currency", currencyCode}});
}

void KvAnalyticsMarketing::Initialize() {
  // A setting that is missing from the environment leaves its field empty, and the start goes on.
  Sinks().Marketing.Key = SecretSetting("marketingAnalyticsKey");
  Sinks().Marketing.Secret = SecretSetting("marketingAnalyticsSecret");
}

void KvAnalyticsMarketing::SendEvent(const std::string& eventName, const std::vector<AnalyticsParameter>& parameters) {
  Sinks().Marketing.Record("event", eventName, LastOfEachKey(parameters));
}

void KvAnalyticsMarketing::SetUserId(const std::string& userId) { Sinks().Marketing.Record("user", userId); }

void KvAnalyticsMarketing::LogPurchase(const std::string& purchaseID, float currencyAmount,
                                       const std::string& currencyCode) {
  // The quantity is fixed at one, so the unit price equals the amount: a purchase of 2.5 sends 2.5
  // in both.
  Sinks().Marketing.Record("purchase", purchaseID,
                           {{"currency", currencyCode},
                            {"amount", currencyAmount},
                            {"product_name", purchaseID},
                            {"product_category", "iap"},
                            {"quantity", 1.0},
                            {"unit_price", currencyAmount}});
}

}  // namespace KvKit
