#pragma once

#include "engine/core/Owner.h"
#include "engine/core/Task.h"
#include "engine/data/Json.h"
#include "framework/core/analytics/IAnalytics.h"
#include "framework/core/app/IKvAppComponent.h"
#include "framework/core/async/Patience.h"
#include "framework/services/remoteconfig/IRemoteConfig.h"
#include "vendors/backend/RemoteValues.h"

namespace KvKit {

// The remote configuration module. It holds start-up until the first fetch has finished, so that later modules see the
// fetched values, but no longer than TIMEOUT_LIMIT. A fetch that finishes after that still updates the values.
class KvRemoteConfig final : public IRemoteConfig, public IKvAppComponent, public Owner {
 public:
  static constexpr double TIMEOUT_LIMIT = Patience::Limit;
  static constexpr int MAX_EXPERIMENTS = 4;

  // The module of the running app; null until start-up has finished.
  static KvRemoteConfig* Instance();

  explicit KvRemoteConfig(IAnalytics& analyticsSender) : analytics(analyticsSender) {}

  using IRemoteConfig::GetValue;
  std::string GetValue(std::string_view key) const override;
  std::string GetRemoteValue(std::string_view key) const override;
  std::string GetShippedValue(std::string_view key) const override;
  // Like GetShippedValue, but logs an error for a key without a default.
  std::string GetDefaultValue(std::string_view key) const;
  const Vendors::IRemoteValues::Values& DefaultValues() const { return defaultValues; }

  // From now on every fetch sends a request, however recent the last one is.
  void SetDeveloperMode();
  // Activates the values of the last fetch if it has succeeded, and reports its outcome to analytics.
  void ApplyFetchedData();

  void Initialize() override;
  bool Initialized() const override { return initialized; }

 private:
  void LoadDefaults();
  void AddDefaults(const JsonDocument& resource);
  Task<> Fetch();
  void Report(const std::string& event, const std::string& message);
  void ReportAvailable();
  void CompleteInitialization(bool timeout);
  void SetExperiments();

  IAnalytics& analytics;
  Vendors::IRemoteValues::Values defaultValues;
  bool initialized = false;
};

}  // namespace KvKit
