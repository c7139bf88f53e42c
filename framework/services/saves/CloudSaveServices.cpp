#include "framework/services/saves/CloudSaveServices.h"

#include <algorithm>

#include "engine/core/Waits.h"
#include "engine/data/Record.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/services/saves/CloudSaveAnalytics.h"
#include "framework/services/saves/SaveFileEncoder.h"

namespace KvKit {

namespace {

using Solution = CloudSaveConflictSolution;

constexpr const char* Source = "CloudSaveServices";

// Ends a sync without a result, but is not reported as a failure.
class SyncDeclined : public KvException {
 public:
  using KvException::KvException;
};

KvException Failure(const std::string& message, std::exception_ptr inner = nullptr) {
  return {message, KvStatusCode::ERROR_OPERATION, std::move(inner)};
}

std::string MissingUserText(std::string_view operation) {
  return Format("Cannot {0} save files without setting user id. Call SetUserId with a valid user id.", operation);
}

KvCloudStorageMetadataChange MetadataOf(const SaveFileHeader& header) {
  return {.CustomMetadata =
              Vendors::CustomMetadata{{CloudSaveServices::GAME_METADATA_NAME, header.GameInformationText.value_or("")},
                                      {CloudSaveServices::HEADER_METADATA_NAME, ToJson(header)}}};
}

SaveFile DecodeRemote(std::string_view archive) try {
  return SaveFileEncoder::Decode(archive);
} catch (const SaveFormatException&) {
  throw Failure("Remote save was not in a valid format", std::current_exception());
}

// A conflict screen that is destroyed with its scene cancels its task.
Task<CloudSaveConflictResult> FailIfCancelled(Task<CloudSaveConflictResult> request) {
  try {
    co_return co_await request;
  } catch (const TaskCancelled&) {
    throw KvException("The conflict was left unresolved", KvStatusCode::OPERATION_CANCELLED);
  }
}

}  // namespace

void CloudSaveServices::EnableServices() {
  if (servicesAreEnabled) return;
  KvCloudSaveEnableStatus(true).Submit();
  servicesAreEnabled = true;
  KvDebug::Log("Services have been enabled", Source);
  StartAutoSave();
}

void CloudSaveServices::DisableServices() {
  if (!servicesAreEnabled) return;
  KvCloudSaveEnableStatus(false).Submit();
  StopAutoSave();
  servicesAreEnabled = false;
  KvDebug::Log("Services have been disabled", Source);
}

void CloudSaveServices::SetUserId(const std::string& gameUserId) {
  userId = gameUserId;
  userId.empty() ? StopAutoSave() : StartAutoSave();
}

void CloudSaveServices::RequireEnabled() const {
  if (!servicesAreEnabled) throw KvException("The cloud saves are disabled", KvStatusCode::OPERATION_CANCELLED);
}

void CloudSaveServices::RequireSameUser(const std::string& owner) const {
  if (userId != owner) throw Failure("The user has changed since the operation began");
}

// ---- auto-save ------------------------------------------------------------------------------------------------------

void CloudSaveServices::EnableAutoSave(int autoSaveIntervalInSeconds) {
  if (IsAutoSaveEnabled()) {
    KvDebug::LogError(Format("Auto-save was already enabled and it was requested to re-enable with {0} seconds",
                             autoSaveIntervalInSeconds),
                      Source);
    DisableAutoSave();
  }
  KvDebug::Log("Enabling auto save", Source);
  autoSaveTimer.reset();  // else EnableServices would start the timer that DisableServices has kept
  EnableServices();
  // Without a pause, an upload that fails at once would be repeated endlessly within one frame.
  autoSaveTimer =
      std::make_shared<KvStopWatch>(*this, std::max(autoSaveIntervalInSeconds, 1), [this] { AutoSave(); }, 1);
  KvDebug::Log("Auto save has been enabled", Source);
  StartAutoSave();
}

void CloudSaveServices::DisableAutoSave() {
  KvDebug::Log("Disabling auto save", Source);
  StopAutoSave();
  autoSaveTimer.reset();
  KvDebug::Log("Auto save has been disabled", Source);
}

void CloudSaveServices::StartAutoSave() {
  if (!IsAutoSaveEnabled() || userId.empty() || autoSavePauses > 0 || autoSaveTimer->IsActive()) return;
  autoSaveTimer->Start();
  KvDebug::Log("Auto save started", Source);
}

void CloudSaveServices::StopAutoSave() {
  if (!IsAutoSaveEnabled() || !autoSaveTimer->IsActive()) return;
  autoSaveTimer->Stop();
  KvDebug::Log("Auto save stopped", Source);
}

// The countdown begins anew when the last upload or sync has ended, however it ends.
Subscription CloudSaveServices::PauseAutoSave() {
  StopAutoSave();
  ++autoSavePauses;
  return Subscription([this] {
    --autoSavePauses;
    StartAutoSave();
  });
}

Task<> CloudSaveServices::AutoSave() {
  try {
    co_await Upload(true);
  } catch (const KvException&) {  // Upload has logged it
  }
}

// ---- upload and download --------------------------------------------------------------------------------------------

Task<SaveFile> CloudSaveServices::Upload(bool autoTrigger) {
  RequireEnabled();
  const Subscription paused = PauseAutoSave();
  try {
    SaveFile save = co_await UploadNewSave(userId);
    KvCloudSaveUploadSuccessAnalytics(save.Header.CloudSaveID, autoTrigger).Submit();
    co_return save;
  } catch (const std::exception& error) {
    KvDebug::LogError(error.what(), Source);
    KvCloudSaveUploadFailedAnalytics(error.what(), autoTrigger).Submit();
    throw Failure(error.what(), std::current_exception());
  }
}

Task<SaveFile> CloudSaveServices::UploadNewSave(std::string owner) {
  if (owner.empty()) throw Failure(MissingUserText("upload"));
  SaveFile save = saveArchive.CreateSave();
  std::string archive = SaveFileEncoder::Encode(save);
  co_await NextFrame();
  const Subscription held = co_await uploading;
  RequireSameUser(owner);
  co_await cloudStorage.UploadFile(SaveFileCloudDirectoryPath() + owner, std::move(archive), MetadataOf(save.Header));
  co_return save;
}

Task<SaveFile> CloudSaveServices::DownloadFromFolder(std::string folderPath) {
  RequireEnabled();
  if (userId.empty()) {
    KvDebug::LogError(MissingUserText("download"), Source);
    throw Failure(MissingUserText("download"));
  }
  KvDebug::Log("Will start downloading save file: " + folderPath + userId, Source);
  co_return DecodeRemote(co_await cloudStorage.DownloadFile(folderPath + userId, MaxDownloadSize));
}

// ---- sync -----------------------------------------------------------------------------------------------------------

// No automatic upload may replace the stored save while the player chooses: one that is under way ends first.
Task<CloudSaveSyncInfo> CloudSaveServices::Sync(bool autoTrigger) {
  const std::string owner = userId;
  co_await Until([this] { return autoSavePauses == 0; });
  const Subscription paused = PauseAutoSave();
  try {
    co_return co_await SyncSaveOf(owner, autoTrigger);
  } catch (const SyncDeclined&) {
    throw;
  } catch (const std::exception& error) {
    KvDebug::LogError(error.what(), Source);
    KvCloudSaveRestoreFailedAnalytics(error.what(), autoTrigger).Submit();
    throw;
  }
}

Task<CloudSaveSyncInfo> CloudSaveServices::SyncSaveOf(std::string owner, bool autoTrigger) {
  std::optional<SaveFile> remote = co_await DownloadIfStored();
  RequireSameUser(owner);
  if (!remote) co_return KeepLocalSave(autoTrigger);

  SaveFile local = saveArchive.CreateSave();
  if (!saveArchive.CheckCompatibility(remote->Header))
    throw SyncDeclined("Remote save is not compatible with this version", KvStatusCode::ERROR_OPERATION);
  const CloudSaveConflictResult result = co_await FailIfCancelled(saveManager.ResolveSaveConflict(local, *remote));
  RequireSameUser(owner);
  co_return co_await Apply(result, std::move(local), std::move(*remote), autoTrigger);
}

Task<std::optional<SaveFile>> CloudSaveServices::DownloadIfStored() {
  try {
    co_return co_await DownloadFromFolder(SaveFileCloudDirectoryPath());
  } catch (const KvException& error) {
    if (error.ErrorCode() != KvStatusCode::FILE_NOT_FOUND) throw;
    co_return std::nullopt;
  }
}

CloudSaveSyncInfo CloudSaveServices::KeepLocalSave(bool autoTrigger) {
  KvDebug::Log("There is no previously save on the remote.", Source);
  CloudSaveSyncInfo info{Solution::Local, saveArchive.CreateSave()};
  KvDebug::Log("Keeping Local Save.", Source);
  KvCloudSaveRestoreSuccessAnalytics(saveArchive.GetCurrentSaveId(), autoTrigger, {.Solution = Solution::Local})
      .Submit();
  return info;
}

Task<CloudSaveSyncInfo> CloudSaveServices::Apply(CloudSaveConflictResult result, SaveFile local, SaveFile remote,
                                                 bool autoTrigger) {
  switch (result.Solution) {
    case Solution::Cancel:
      KvCloudSaveRestoreSuccessAnalytics("", autoTrigger, result).Submit();
      throw SyncDeclined(CANCEL_CONFLICT_RESOLUTION_MESSAGE, KvStatusCode::OPERATION_CANCELLED);
    case Solution::Local:
      local = co_await Upload(autoTrigger);
      KvCloudSaveRestoreSuccessAnalytics(saveArchive.GetCurrentSaveId(), autoTrigger, result).Submit();
      co_return CloudSaveSyncInfo{Solution::Local, std::move(local)};
    case Solution::Remote:
      saveArchive.RestoreSave(remote);
      KvDebug::Log("Save restored successfully", Source);
      KvCloudSaveRestoreSuccessAnalytics(remote.Header.CloudSaveID, autoTrigger, result).Submit();
      co_return CloudSaveSyncInfo{Solution::Remote, std::move(remote)};
    case Solution::Ignore:
      KvCloudSaveRestoreSuccessAnalytics("", autoTrigger, result).Submit();
      co_return CloudSaveSyncInfo{Solution::Ignore, std::move(local)};
  }
  throw std::invalid_argument(Format("{0} is no CloudSaveConflictSolution", std::to_underlying(result.Solution)));
}

}  // namespace KvKit
