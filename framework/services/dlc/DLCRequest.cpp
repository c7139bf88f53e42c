#include "framework/services/dlc/DLCRequest.h"

#include <algorithm>

#include "engine/core/Waits.h"
#include "engine/data/Rounding.h"
#include "framework/core/analytics/KvAnalytics.h"
#include "framework/core/async/KvTimer.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/services/dlc/DLCManager.h"

namespace KvKit {

namespace {

constexpr const char* Source = "DLCRequest";
constexpr float BytesPerKb = 1024;

// A tiny bundle gets 0, which is no time-out.
int TimeoutOf(const DLCMetadata& metadata) {
  return RoundHalfToEven(static_cast<double>(metadata.raw_size) / DLCRequest::MINIMUM_DOWNLOAD_RATE_IN_KBPS);
}

}  // namespace

DLCRequest::DLCRequest(std::string name, std::string variant, DLCManager& dlc, const DLCAnalytics& analytics)
    : DlcName(std::move(name)), DlcVariant(std::move(variant)), dlcManager(dlc), dlcAnalytics(analytics) {}

Task<BundlePtr> DLCRequest::Run() {
  requestId = KvAnalytics::GenerateUniqueString();
  const bool isOnDisk = dlcManager.IsDLCOnDisk(DlcName, DlcVariant);
  metadata = co_await dlcManager.FetchMetadata(DlcName, DlcVariant);
  if (!metadata) {
    KvDebug::LogError(Format("Can't find metadata for dlc: {0}{1}", DlcName, DlcVariant), Source);
    co_return nullptr;
  }
  const Task<BundlePtr> bundle = isOnDisk ? FetchLocal() : FetchRemote();
  FetchedMetadataCallback(*metadata);
  co_return co_await bundle;
}

Task<BundlePtr> DLCRequest::FetchLocal() {
  const BundleResult loaded =
      co_await LoadBundle(FileInside(dlcManager.LocalPath(), metadata->url), metadata->Checksum());
  progress = 1;
  downloadedInKb = static_cast<float>(metadata->raw_size);
  if (!loaded.Bundle)
    KvDebug::LogError(Format("Failed loading dlc {0}: {1}", metadata->dlc_name, loaded.Error), Source);
  co_return loaded.Bundle;
}

Task<BundlePtr> DLCRequest::FetchRemote() {
  const double start = System<Clock>().RealTime();
  const BundleResult download = co_await Download();
  if (download.Bundle) {
    lastEvaluatedProgress = progress = 1;
    ReplaceCachedVersion();
  } else {
    dlcAnalytics.LogContentError(DlcName, requestId, download.Error);
    KvDebug::LogError("Failed downloading dlc: " + metadata->dlc_name, Source);
  }
  dlcAnalytics.LogContentDownload(DlcName, metadata->dlc_size, System<Clock>().RealTime() - start,
                                  std::to_string(download.Status), lastEvaluatedProgress);
  co_return download.Bundle;
}

Task<BundleResult> DLCRequest::Download() {
  const auto transfer = std::make_shared<HttpProgress>();
  const HttpRequest request{.Url = metadata->url,
                            .Headers = {{"Content-Type", "application/octet-stream"}},
                            .Timeout = TimeoutOf(*metadata),
                            .Progress = transfer};
  const auto download = DownloadBundle(request, {metadata->dlc_name, metadata->content_id}, *metadata->Checksum());
  const auto watchdog = KvTimer::RunWithDelay(
      *this, MAXIMUM_TIME_WITHOUT_PROGRESS_IN_SECONDS, [this, transfer] { AbortIfStalled(*transfer); },
      KvStopWatch::Endless);
  while (download.IsRunning()) {
    co_await NextFrame();
    ReadProgress(*transfer);
  }
  watchdog->Kill();
  co_return co_await download;
}

// A server that announces no length would otherwise seem to stall.
void DLCRequest::ReadProgress(const HttpProgress& transfer) {
  const float totalInKb = transfer.TotalBytes > 0 ? static_cast<float>(transfer.TotalBytes) / BytesPerKb
                                                  : static_cast<float>(metadata->raw_size);
  downloadedInKb = static_cast<float>(transfer.ReceivedBytes) / BytesPerKb;
  progress = std::min(downloadedInKb / totalInKb, 1.0f);
}

void DLCRequest::AbortIfStalled(HttpProgress& transfer) {
  if (std::exchange(lastEvaluatedProgress, progress) == progress) transfer.IsAborted = true;
}

void DLCRequest::ReplaceCachedVersion() {
  const auto cached = DLCManager::FetchFromCache(DlcName, DlcVariant);
  if (cached && cached->content_id != metadata->content_id) dlcManager.DeleteFromCache(DlcName, DlcVariant);
  metadata->PersistInDataPath();
}

}  // namespace KvKit
