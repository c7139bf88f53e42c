#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Task.h"
#include "engine/data/DateTime.h"
#include "framework/KvKit.h"

// The arguments that a game passes to KvApp::Initialize.

namespace KvKit {

struct CloudSaveConflictResult;
class IPrivacyPolicyCustomUrl;
class IUserConsentSolver;
struct SaveFile;

// The game's data migrations. Each fixture upgrades the stored data from the previous version to its own.
class IFixturesProvider {
 public:
  using Fixtures = std::map<int, std::function<void()>>;

  virtual ~IFixturesProvider() = default;
  virtual int TargetVersion() const = 0;  // the version to migrate to
  virtual Fixtures GetFixturesByVersion() = 0;
};

// Describes the contents of a saved game, and resolves conflicts between two of them.
class IGameSaveManager {
 public:
  virtual ~IGameSaveManager() = default;
  virtual std::string GetGameInformation() = 0;
  virtual std::vector<std::filesystem::path> GetFilesPathsToSave() = 0;
  virtual Task<CloudSaveConflictResult> ResolveSaveConflict(const SaveFile& local, const SaveFile& remote) = 0;
};

class IPlayerAudioConfigProvider {
 public:
  virtual ~IPlayerAudioConfigProvider() = default;
  virtual bool IsSoundFXEnabled() const = 0;
  virtual bool IsMusicEnabled() const = 0;
};

class ICloudStorageCustomParams {
 public:
  virtual ~ICloudStorageCustomParams() = default;
  virtual TimeSpan MaxDownloadRetryTime() const = 0;
  virtual TimeSpan MaxUploadRetryTime() const = 0;
  virtual TimeSpan MaxOperationRetryTime() const = 0;
};

// Replaces the framework's default handlers for archiving and restoring a saved game.
struct SaveArchiveEvents {
  std::function<void()> ArchiveStarting;
  std::function<void()> SaveRestoring;
  std::function<void()> SaveRestored;
};

// Every field is optional.
struct KvArguments {
  std::string GameFirstScene;              // empty: the second scene that was registered
  std::function<void()> OpenGameDatabase;  // the start waits until this no longer throws
  std::shared_ptr<IFixturesProvider> GameFixturesProvider;
  std::shared_ptr<IGameSaveManager> GameSaveManager;
  std::shared_ptr<IPlayerAudioConfigProvider> PlayerAudioConfigProvider;
  std::shared_ptr<IUserConsentSolver> UserConsentSolver;
  std::shared_ptr<IPrivacyPolicyCustomUrl> PrivacyPolicyCustomUrl;
  std::shared_ptr<ICloudStorageCustomParams> CloudStorageCustomParams;
  KvKit::SaveArchiveEvents SaveArchiveEvents;
};

}  // namespace KvKit
