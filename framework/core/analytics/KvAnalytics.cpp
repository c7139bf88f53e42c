/*
 * Passes analytics calls on to a list of registered platforms and to a separate marketing
 * platform. The public methods wrap a call in a function, choose named platforms or all of them,
 * and hand it to Forward. Forward is the one place where a platform's code runs, and it turns a
 * standard exception into a log entry. Purchases and logged values first pass a check of the
 * build.
 */
#include "framework/core/analytics/KvAnalytics.h"

#include <algorithm>
#include <stdexcept>

#include "engine/core/AppEvents.h"
#include "engine/core/Clock.h"
#include "engine/core/Console.h"
#include "engine/core/PlatformInfo.h"
#include "engine/core/Runtime.h"
#include "engine/data/Format.h"
#include "engine/data/Random.h"
#include "framework/core/analytics/KvAnalyticsSystems.h"
#include "framework/core/logging/BuildConfig.h"
#include "framework/core/logging/KvDebug.h"

namespace KvKit {

namespace {

constexpr std::string_view Source = "KvAnalytics";

bool CountsAsPurchase(bool isValid) { return isValid && !System<PlatformInfo>().IsDebugBuild; }

// A personal value is masked here, even in builds that print values. For example, {"rating",
// "later"} gives "rating: later".
std::string TextOf(const AnalyticsParameter& parameter) {
  if (parameter.isPersonal) return parameter.parameterKey + ": ***";
  const auto value = std::visit([](const auto& known) { return Format("{0}", known); }, parameter.parameterValue);
  return parameter.parameterKey + ": " + value;
}

}  // namespace

KvAnalytics& KvAnalytics::Instance() { return System<KvAnalytics>(); }

// Marketing isn't in the list, so it needs its own Initialize, and no caller can name it as a
// platform.
KvAnalytics::KvAnalytics() : marketing("Marketing", std::make_unique<KvAnalyticsMarketing>()) {
  AddSystem(FACEBOOK_ANALYTICS_PLATFORM, std::make_unique<KvAnalyticsFacebook>());
  AddSystem(BACKEND_ANALYTICS_PLATFORM, std::make_unique<KvAnalyticsBackend>());
  // Attribution isn't a default platform: it gets events that name it, and calls that go to all
  // platforms.
  AddSystem(ATTRIBUTION_ANALYTICS_PLATFORM, std::make_unique<KvAnalyticsAttribution>(), false);
  Forward(marketing, [](auto& system) { system.Initialize(); });
  System<AppEvents>().Paused.Listen(*this, [this] { OnApplicationPause(true); });
  System<AppEvents>().Resumed.Listen(*this, [this] { OnApplicationPause(false); });
}

void KvAnalytics::AddSystem(std::string key, std::unique_ptr<IAnalyticsSystem> system, bool addToDefault) {
  // The check comes before any change, so a taken key leaves both lists as they were.
  if (Find(key)) throw std::invalid_argument("There is an analytics platform " + key + " already");
  if (addToDefault) defaultPlatforms.push_back(key);
  systems.emplace_back(std::move(key), std::move(system));
  // A platform whose Initialize throws is logged but stays registered, and later calls still reach
  // it.
  Forward(systems.back(), [](auto& added) { added.Initialize(); });
}

// The pointer leads into the vector, so don't hold it across AddSystem, which may move the
// entries.
const KvAnalytics::Platform* KvAnalytics::Find(const std::string& key) const {
  const auto found = std::ranges::find(systems, key, &Platform::key);
  return found == systems.end() ? nullptr : &*found;
}

void KvAnalytics::Forward(const Platform& platform, const Call& call) const {
  try {
    call(*platform.system);
  } catch (const std::exception& error) {
    KvDebug::LogError(Format("The analytics platform {0} failed: {1}", platform.key, error.what()), Source);
  }
}

// Marketing is left out here. Callers that want it forward the same call to it themselves.
void KvAnalytics::ForwardToAll(const Call& call) const {
  for (const Platform& platform : systems) Forward(platform, call);
}

void KvAnalytics::ForwardToNamed(const Platforms& keys, const Call& call) const {
  for (const std::string& key : keys) {
    if (const Platform* platform = Find(key))
      Forward(*platform, call);
    else
      KvDebug::LogError(Format("There is no analytics platform {0}", key), Source);
  }
  // Runs once after the named platforms, even when the list of keys is empty or holds only unknown
  // ones.
  Forward(marketing, call);
}

void KvAnalytics::SendEvent(const std::string& eventName, const Parameters& eventParameters) {
  SendEvent(eventName, eventParameters, defaultPlatforms);
}

void KvAnalytics::SendEvent(const std::string& eventName, const Parameters& eventParameters, const Platforms& keys) {
  // Where values may not be printed, the parameters are dropped from the log only, which then
  // shows "[kv_rating:]". The platforms still get them.
  LogInfo(CreateEventLogString(eventName, PrintsValues() ? eventParameters : Parameters{}));
  ForwardToNamed(keys, [&](auto& system) { system.SendEvent(eventName, eventParameters); });
}

void KvAnalytics::SetUserProperty(const std::string& propertyName, const std::string& propertyValue) {
  SetUserProperty(propertyName, propertyValue, defaultPlatforms);
}

void KvAnalytics::SetUserProperty(const std::string& propertyName, const std::string& propertyValue,
                                  const Platforms& keys) {
  ForwardToNamed(keys, [&](auto& system) { system.SetUserProperty(propertyName, propertyValue); });
}

void KvAnalytics::IncrementUserProperty(const std::string& propertyName, int increment) {
  ForwardToAll([&](auto& system) { system.IncrementUserProperty(propertyName, increment); });
}

void KvAnalytics::SetUserId(const std::string& userId) {
  // The function captures references, which is fine because Forward runs it before this method
  // returns.
  const Call call = [&](auto& system) { system.SetUserId(userId); };
  ForwardToAll(call);
  Forward(marketing, call);
}

void KvAnalytics::SetScreen(const std::string& screenName) {
  LogInfo("SetScreen :: " + screenName);
  ForwardToAll([&](auto& system) { system.SetScreen(screenName); });
}

void KvAnalytics::LogPurchase(const std::string& purchaseID, float currencyAmount, const std::string& currencyCode,
                              bool isValid) {
  if (!CountsAsPurchase(isValid)) return;
  const Call call = [&](auto& system) { system.LogPurchase(purchaseID, currencyAmount, currencyCode); };
  ForwardToAll(call);
  Forward(marketing, call);
}

void KvAnalytics::LogPurchase(bool isValid, const Vendors::StoreProduct& product, const std::string& transactionId,
                              bool productFromRestore) {
  if (!CountsAsPurchase(isValid)) return;
  // Unlike the other overload, this one doesn't reach marketing.
  ForwardToAll([&](auto& system) { system.LogStorePurchase(product, transactionId, productFromRestore); });
}

void KvAnalytics::OnApplicationPause(bool pause) const {
  ForwardToAll([&](auto& system) { system.OnApplicationPause(pause); });
}

bool KvAnalytics::PrintsValues() {
  try {
    // When the build configuration can't be read, the build is treated as a release, so values
    // stay out of the log.
    return !BuildConfig::Get().isRelease;
  } catch (const std::exception&) {
    return false;
  }
}

std::string KvAnalytics::CreateEventLogString(const std::string& eventName, const Parameters& eventParameters) {
  std::string text = "[" + eventName + ":";
  for (const auto& parameter : eventParameters) {
    // Comparing addresses finds the first parameter, so the loop must go over references, not
    // copies. Two parameters are separated by one comma, and an event without any gives "[name:]".
    if (&parameter != &eventParameters.front()) text += ",";
    text += "\n    " + TextOf(parameter);
  }
  return text + "]";
}

std::string KvAnalytics::GenerateUniqueString() {
  // The time has a resolution of one second, so the ten random characters tell apart ids made on
  // one device within the same second.
  return System<PlatformInfo>().DeviceId + System<Clock>().LocalNow().Format("MM/dd/yyyy HH:mm:ss") +
         Random().Characters(10);
}

}  // namespace KvKit
