#pragma once

#include <stdexcept>
#include <string>

#include "framework/core/analytics/IAnalytics.h"
#include "framework/services/saves/CloudSaveConflictResult.h"

namespace KvKit {

// The analytics events about cloud saves.
class CloudSaveAnalytics {
 public:
  explicit CloudSaveAnalytics(IAnalytics& analyticsSender) : analytics(analyticsSender) {}

  void LogEnableStatus(bool enabled) {
    analytics.SendEvent("kv_cloud_save_enable_status", {{"status", enabled ? "true" : "false"}});
  }
  void LogUploadSuccess(const std::string& saveId, bool autoTrigger) {
    analytics.SendEvent("kv_cloud_save", {{"cloud_save_id", saveId}, Trigger(autoTrigger)});
  }
  void LogUploadFailed(const std::string& error, bool autoTrigger) {
    analytics.SendEvent("kv_cloud_save_failed", {{"error", error}, Trigger(autoTrigger)});
  }
  void LogRestoreSuccess(const std::string& saveId, bool autoTrigger, CloudSaveConflictResult result) {
    analytics.SendEvent("kv_cloud_restore", {{"cloud_save_id", saveId},
                                             Trigger(autoTrigger),
                                             {"save_chosen", NameOf(result.Solution)},
                                             {"solution_source", result.SolutionByUser ? "user" : "game"}});
  }
  void LogRestoreFailed(const std::string& error, bool autoTrigger) {
    analytics.SendEvent("kv_cloud_restore_failed", {{"error", error}, Trigger(autoTrigger)});
  }

 private:
  static AnalyticsParameter Trigger(bool autoTrigger) { return {"trigger", autoTrigger ? "auto" : "manual"}; }

  static const char* NameOf(CloudSaveConflictSolution solution) {
    switch (solution) {
      case CloudSaveConflictSolution::Cancel:
        return "canceled";
      case CloudSaveConflictSolution::Local:
        return "local";
      case CloudSaveConflictSolution::Remote:
        return "cloud";
      case CloudSaveConflictSolution::Ignore:
        return "equals";
    }
    throw std::out_of_range("solution");
  }

  IAnalytics& analytics;
};

}  // namespace KvKit
