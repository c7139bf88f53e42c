#pragma once

#include <optional>
#include <string>

#include "engine/assets/BundleLoader.h"
#include "engine/core/Owner.h"
#include "engine/core/Task.h"
#include "framework/KvKit.h"
#include "framework/services/dlc/DLCAnalytics.h"
#include "framework/services/dlc/DLCMetadata.h"

namespace KvKit {

class DLCManager;

// One fetch of a bundle: first its metadata, then the bundle itself, from the device or by download. IDLCManager::Fetch
// creates it, and it starts with the next posted work.
//
// A download fails when it is slower than the minimum rate, or makes no progress between two checks.
class DLCRequest final : public Owner {
 public:
  static constexpr double MINIMUM_DOWNLOAD_RATE_IN_KBPS = 25;
  static constexpr double MAXIMUM_TIME_WITHOUT_PROGRESS_IN_SECONDS = 10;

  DLCRequest(std::string name, std::string variant, DLCManager& dlc, const DLCAnalytics& analytics);

  const std::string DlcName;
  const std::string DlcVariant;

  // Raised when valid metadata has been found, and the bundle has started to load.
  Event<const DLCMetadata&> FetchedMetadataCallback;

  const std::optional<DLCMetadata>& DlcMetadata() const { return metadata; }
  float Progress() const { return progress; }  // from 0 to 1
  float DownloadedInKb() const { return downloadedInKb; }
  // The result is null when the request has failed. The reason is in the log.
  Task<BundlePtr> Bundle() const { return result.Task(); }

 private:
  friend class DLCManager;

  Task<BundlePtr> Run();
  Task<BundlePtr> FetchLocal();
  Task<BundlePtr> FetchRemote();
  Task<BundleResult> Download();
  void ReadProgress(const HttpProgress& transfer);
  void AbortIfStalled(HttpProgress& transfer);
  void ReplaceCachedVersion();

  DLCManager& dlcManager;
  const DLCAnalytics& dlcAnalytics;
  std::string requestId;
  std::optional<DLCMetadata> metadata;
  float progress = 0;
  float downloadedInKb = 0;
  float lastEvaluatedProgress = -1;
  Completion<BundlePtr> result;
};

}  // namespace KvKit
