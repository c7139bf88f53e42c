#pragma once

#include <string>

#include "engine/core/Task.h"
#include "framework/services/saves/CloudSaveConflictResult.h"
#include "framework/services/saves/ICloudSaveUser.h"
#include "framework/services/saves/SaveFile.h"

namespace KvKit {

struct CloudSaveSyncInfo {
  CloudSaveConflictSolution ConflictSolution;
  KvKit::SaveFile SaveFile;  // the one that was kept
};

// Keeps one save of the signed-in game user in the cloud.
//
//   KvApp::CloudSave().EnableServices();
//   co_await KvApp::CloudSave().Sync(false);   // IGameSaveManager::ResolveSaveConflict chooses between the two saves
//   KvApp::CloudSave().EnableAutoSave(300);
//
// Rules:
// - The services are disabled at every start. Until they are enabled, operations fail with OPERATION_CANCELLED.
// - An operation belongs to the user who was signed in when it began. It fails rather than touch another user's save.
// - Every task ends: with its result, or by throwing. Failed uploads and syncs are logged and sent to analytics.
// - `autoTrigger` tells analytics whether the game started the operation, rather than the player.
class ICloudSaveServices : public ICloudSaveUser {
 public:
  virtual std::string SaveFileCloudDirectoryPath() const = 0;
  virtual bool ServicesAreEnabled() const = 0;
  virtual bool IsAutoSaveEnabled() const = 0;
  virtual void EnableServices() = 0;
  virtual void DisableServices() = 0;

  // Enables the services too. The interval counts from the end of the last upload, while a user is signed in.
  virtual void EnableAutoSave(int autoSaveIntervalInSeconds) = 0;
  virtual void DisableAutoSave() = 0;

  // Replaces the stored save with a new one, and returns that with relative paths.
  virtual Task<SaveFile> Upload(bool autoTrigger) = 0;
  // Downloads the stored save, lets the game choose between it and the local state, and applies the choice. If nothing
  // is stored, the result is Local and nothing is uploaded.
  virtual Task<CloudSaveSyncInfo> Sync(bool autoTrigger) = 0;
  // The user's save in a folder of the storage. The path ends in a slash.
  virtual Task<SaveFile> DownloadFromFolder(std::string folderPath) = 0;
};

}  // namespace KvKit
