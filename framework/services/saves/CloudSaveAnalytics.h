#pragma once

#include <string>

#include "framework/core/analytics/KvAnalyticsEvent.h"
#include "framework/services/saves/CloudSaveConflictResult.h"

// The analytics events about cloud saves.

namespace KvKit {

struct KvCloudSaveEnableStatus final : KvAnalyticsEvent {
  explicit KvCloudSaveEnableStatus(bool enabled);
  std::string EventName() const override { return "kv_cloud_save_enable_status"; }
};

struct KvCloudSaveUploadSuccessAnalytics final : KvAnalyticsEvent {
  KvCloudSaveUploadSuccessAnalytics(const std::string& saveId, bool autoTrigger);
  std::string EventName() const override { return "kv_cloud_save"; }
};

struct KvCloudSaveUploadFailedAnalytics final : KvAnalyticsEvent {
  KvCloudSaveUploadFailedAnalytics(const std::string& error, bool autoTrigger);
  std::string EventName() const override { return "kv_cloud_save_failed"; }
};

// A sync has ended with a solution, even if that is Cancel.
struct KvCloudSaveRestoreSuccessAnalytics final : KvAnalyticsEvent {
  KvCloudSaveRestoreSuccessAnalytics(const std::string& saveId, bool autoTrigger, CloudSaveConflictResult result);
  std::string EventName() const override { return "kv_cloud_restore"; }
};

struct KvCloudSaveRestoreFailedAnalytics final : KvAnalyticsEvent {
  KvCloudSaveRestoreFailedAnalytics(const std::string& error, bool autoTrigger);
  std::string EventName() const override { return "kv_cloud_restore_failed"; }
};

}  // namespace KvKit
