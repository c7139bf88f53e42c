#include "framework/services/saves/CloudSaveAnalytics.h"

#include <stdexcept>

namespace KvKit {

static const char* TriggerName(bool autoTrigger) { return autoTrigger ? "auto" : "manual"; }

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

KvCloudSaveEnableStatus::KvCloudSaveEnableStatus(bool enabled) { AddParameter("status", enabled ? "true" : "false"); }

KvCloudSaveUploadSuccessAnalytics::KvCloudSaveUploadSuccessAnalytics(const std::string& saveId, bool autoTrigger) {
  AddParameter("cloud_save_id", saveId);
  AddParameter("trigger", TriggerName(autoTrigger));
}

KvCloudSaveUploadFailedAnalytics::KvCloudSaveUploadFailedAnalytics(const std::string& error, bool autoTrigger) {
  AddParameter("error", error);
  AddParameter("trigger", TriggerName(autoTrigger));
}

KvCloudSaveRestoreSuccessAnalytics::KvCloudSaveRestoreSuccessAnalytics(const std::string& saveId, bool autoTrigger,
                                                                       CloudSaveConflictResult result) {
  AddParameter("cloud_save_id", saveId);
  AddParameter("trigger", TriggerName(autoTrigger));
  AddParameter("save_chosen", NameOf(result.Solution));
  AddParameter("solution_source", result.SolutionByUser ? "user" : "game");
}

KvCloudSaveRestoreFailedAnalytics::KvCloudSaveRestoreFailedAnalytics(const std::string& error, bool autoTrigger) {
  AddParameter("error", error);
  AddParameter("trigger", TriggerName(autoTrigger));
}

}  // namespace KvKit
