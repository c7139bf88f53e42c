/*
 * Turns the outcome of metadata and content downloads into named analytics events and passes them
 * to the sender given at construction. Nothing is stored or combined between calls, so the caller
 * measures the times and the progress.
 */
#pragma once

#include <cstdint>
#include <string>

#include "framework/KvKit.h"
#include "framework/core/analytics/IAnalytics.h"

namespace KvKit {

// The analytics events about downloadable content. Times are in seconds.
class DLCAnalytics {
 public:
  // Keeps a reference, so the sender must outlive this object.
  explicit DLCAnalytics(IAnalytics& analyticsSender) : analytics(analyticsSender) {}

  // DLCManager passes the name followed by the variant, such as city.hd, and a newly generated
  // request id for each download.
  void LogMetadataDownload(const std::string& dlcName, const std::string& dlcRequestId, double downloadTime,
                           const std::string& errorCode, const std::string& httpStatus) const {
    analytics.SendEvent("kv_dlc_metadata_download", {{"dlc_name", dlcName},
                                                     {"dlc_request_id", dlcRequestId},
                                                     {"download_time", downloadTime},
                                                     {"error_code", errorCode},
                                                     {"http_status", httpStatus}});
  }

  void LogContentError(const std::string& dlcName, const std::string& dlcRequestId, const std::string& reason) const {
    analytics.SendEvent("kv_dlc_content_error",
                        {{"dlc_name", dlcName}, {"dlc_request_id", dlcRequestId}, {"reason", reason}});
  }

  // Has no request id. A finished download of content whose metadata gives a size of 77 reports
  // dlc_size=77 and last_progress=1.
  void LogContentDownload(const std::string& dlcName, std::int64_t dlcSize, double downloadTime,
                          const std::string& httpStatus, float lastProgress) const {
    analytics.SendEvent("kv_dlc_content_download", {{"dlc_name", dlcName},
                                                    {"dlc_size", dlcSize},
                                                    {"download_time", downloadTime},
                                                    {"http_status", httpStatus},
                                                    {"last_progress", lastProgress}});
  }

 private:
  IAnalytics& analytics;
};

}  // namespace KvKit
