#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "engine/core/Lock.h"
#include "framework/core/app/KvArguments.h"
#include "framework/core/async/KvTimer.h"
#include "framework/services/saves/ICloudSaveServices.h"
#include "framework/services/saves/ICloudStorage.h"
#include "framework/services/saves/ISaveArchive.h"

namespace KvKit {

class CloudSaveServices final : public ICloudSaveServices, public Owner {
 public:
  static constexpr const char* GAME_METADATA_NAME = "game-metadata";
  static constexpr const char* HEADER_METADATA_NAME = "header";
  static constexpr const char* CANCEL_CONFLICT_RESOLUTION_MESSAGE = "User chose to cancel the conflict resolution";
  static constexpr std::int64_t MaxDownloadSize = 100 << 20;

  CloudSaveServices(IGameSaveManager& game, ICloudStorage& storage, ISaveArchive& archive)
      : saveManager(game), cloudStorage(storage), saveArchive(archive) {}
  ~CloudSaveServices() override {
    autoSaveTimer.reset();  // the end of an upload would start it
    CancelAll();
  }

  std::string SaveFileCloudDirectoryPath() const override { return "cloud-save-engine/"; }
  bool ServicesAreEnabled() const override { return servicesAreEnabled; }
  bool IsAutoSaveEnabled() const override { return servicesAreEnabled && autoSaveTimer; }
  void EnableServices() override;
  void DisableServices() override;
  void SetUserId(const std::string& gameUserId) override;
  void EnableAutoSave(int autoSaveIntervalInSeconds) override;
  void DisableAutoSave() override;

  Task<SaveFile> Upload(bool autoTrigger) override;
  Task<CloudSaveSyncInfo> Sync(bool autoTrigger) override;
  Task<SaveFile> DownloadFromFolder(std::string folderPath) override;

 private:
  void StartAutoSave();
  void StopAutoSave();
  Subscription PauseAutoSave();
  Task<> AutoSave();

  Task<SaveFile> UploadNewSave(std::string owner);

  Task<CloudSaveSyncInfo> SyncSaveOf(std::string owner, bool autoTrigger);
  Task<std::optional<SaveFile>> DownloadIfStored();
  CloudSaveSyncInfo KeepLocalSave(bool autoTrigger);
  Task<CloudSaveSyncInfo> Apply(CloudSaveConflictResult result, SaveFile local, SaveFile remote, bool autoTrigger);

  void RequireEnabled() const;
  void RequireSameUser(const std::string& owner) const;

  IGameSaveManager& saveManager;
  ICloudStorage& cloudStorage;
  ISaveArchive& saveArchive;

  bool servicesAreEnabled = false;
  std::string userId;
  std::shared_ptr<KvStopWatch> autoSaveTimer;
  int autoSavePauses = 0;  // the uploads and syncs in progress
  Lock uploading;          // so that the retry of an older save can't overwrite a newer one
};

}  // namespace KvKit
