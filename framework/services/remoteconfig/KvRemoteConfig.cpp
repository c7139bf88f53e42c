#include "framework/services/remoteconfig/KvRemoteConfig.h"

#include "engine/assets/Assets.h"
#include "engine/core/Console.h"
#include "engine/core/Runtime.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/async/KvTimer.h"
#include "framework/services/remoteconfig/RemoteConfigFallbackStrategy.h"

namespace KvKit {

static constexpr std::string_view Source = "KvRemoteConfig";

static Vendors::IRemoteValues& Backend() { return System<Vendors::IRemoteValues>(); }

KvRemoteConfig* KvRemoteConfig::Instance() {
  return KvApp::IsInitialized() ? dynamic_cast<KvRemoteConfig*>(&KvApp::RemoteConfig()) : nullptr;
}

void KvRemoteConfig::Initialize() {
  KvTimer::RunWithDelay(*this, TIMEOUT_LIMIT, [this] { CompleteInitialization(true); });
  LoadDefaults();
  Backend().SetDefaults(defaultValues);
  Fetch();
}

void KvRemoteConfig::LoadDefaults() {
  if (!defaultValues.empty()) return;  // the app was launched again
  const auto& assets = System<Assets>();
  for (const std::string& path : assets.TextsIn("KvRemoteConfig")) {
    const JsonDocument resource(assets.ReadText(path).value_or(""));
    if (!resource.Root().IsObject())
      KvDebug::LogError(Format("Remote config: {0} is no JSON object. {1}", path, resource.Error()), Source);
    AddDefaults(resource);
  }
}

void KvRemoteConfig::AddDefaults(const JsonDocument& resource) {
  for (const auto& [key, value] : resource.Root().Members()) {
    const auto [added, isNew] =
        defaultValues.try_emplace(std::string(key), ToJson(value, {.Layout = JsonLayout::Quoted}));
    if (!isNew)
      KvDebug::LogError(Format("Remote config: key [{0}] is duplicated in default values!", key), Source);
    else if (KvDebug::IsDebug())
      KvDebug::Log(Format("{0}: {1}", key, added->second), Source);
  }
}

Task<> KvRemoteConfig::Fetch() {
  try {
    co_await Backend().FetchAndActivate();
    Report("kv_fb_remote_fetch_completed", "Fetch completed successfully.");
    ReportAvailable();
  } catch (const TaskCancelled&) {
    KvDebug::LogError("Fetch canceled.", Source);
    analytics.SendEvent("kv_fb_remote_fetch_canceled", {{"message", "Fetch canceled."}});
  } catch (const std::exception& error) {
    KvDebug::LogError(Format("Fetch encountered an error: {0}.", error.what()), Source);
    analytics.SendEvent("kv_fb_remote_fetch_error", {{"message", error.what()}});
  }
  KvDebug::LogInfo("Executing OnCompleteFetch", Source);
  CompleteInitialization(false);
}

void KvRemoteConfig::SetDeveloperMode() {
  Backend().SetMinimumFetchInterval({});
  KvDebug::LogInfo("Backend Remote Config is in developer mode.", Source);
}

void KvRemoteConfig::ApplyFetchedData() {
  KvDebug::LogInfo("Applying fetched data ...", Source);
  const auto [status, reason] = Backend().GetLastFetch();
  if (status == Vendors::FetchStatus::Pending) return KvDebug::LogInfo("Fetch status is pending.", Source);
  if (status == Vendors::FetchStatus::Failure)
    return Report("kv_fb_remote_apply_data_failure", "Fetch failed. Failure reason: " + reason);
  Backend().Activate();
  ReportAvailable();
}

void KvRemoteConfig::ReportAvailable() { Report("kv_fb_remote_apply_data_success", "Remote data is available now."); }

void KvRemoteConfig::Report(const std::string& event, const std::string& message) {
  KvDebug::LogInfo(message, Source);
  analytics.SendEvent(event, {{"message", message}});
}

void KvRemoteConfig::CompleteInitialization(bool timeout) {
  if (initialized) return;
  KvDebug::LogInfo(Format("Fetch Completed. Timeout: {0}.", timeout), Source);
  if (timeout) KvDebug::LogWarning("[KvRemoteConfig] Timeout, move on.", Source);
  SetExperiments();
  initialized = true;
  KvDebug::LogInfo("Initialized: True", Source);
}

void KvRemoteConfig::SetExperiments() {
  for (int number = 1; number <= MAX_EXPERIMENTS; ++number) {
    const std::string key = Format("experiment_{0}", number);
    const std::string group = GetValue<std::string>(key).value_or("");
    if (!group.empty() && group != "empty") analytics.SetUserProperty(key, group);
  }
}

std::string KvRemoteConfig::GetValue(std::string_view key) const {
  const std::string remote = GetRemoteValue(key);
  if (!remote.empty()) return RemoteConfigFallbackStrategy::Complement(remote, GetShippedValue(key));
  KvDebug::LogInfo(Format("{0} key not found in remote falling back to default", key), Source);
  return GetDefaultValue(key);
}

std::string KvRemoteConfig::GetDefaultValue(std::string_view key) const {
  const std::string shipped = GetShippedValue(key);
  if (shipped.empty()) KvDebug::LogError(Format("{0} key not found in default values!", key), Source);
  return shipped;
}

std::string KvRemoteConfig::GetRemoteValue(std::string_view key) const { return Backend().GetValue(key); }

std::string KvRemoteConfig::GetShippedValue(std::string_view key) const {
  const auto shipped = defaultValues.find(key);
  return shipped == defaultValues.end() ? "" : shipped->second;
}

}  // namespace KvKit
