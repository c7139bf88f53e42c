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
#include "framework/services/consent/IPrivacyPolicyCustomUrl.h"
#include "framework/services/consent/IUserConsentSolver.h"

// What a game hands to the framework when it starts it: see KvApp::Initialize.

namespace KvKit {

// The game's stored data changes with its versions. Each fixture brings the data from the version before to its own.
class IFixturesProvider {
 public:
  using Fixtures = std::map<int, std::function<void()>>;

  virtual ~IFixturesProvider() = default;
  virtual int TargetVersion() const = 0;  // what the data must reach
  virtual Fixtures GetFixturesByVersion() = 0;
};

struct SaveFile;
struct CloudSaveConflictResult;

// What belongs to a saved game.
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

// What happens around saved games, instead of the framework's own reaction.
struct SaveArchiveEvents {
  std::function<void()> ArchiveStarting;
  std::function<void()> SaveRestoring;
  std::function<void()> SaveRestored;
};

// Whatever is left empty, the game goes without.
struct KvArguments {
  std::string GameFirstScene;  // empty: the second scene that was registered
  std::shared_ptr<IFixturesProvider> GameFixturesProvider;
  std::shared_ptr<IGameSaveManager> GameSaveManager;
  std::shared_ptr<IPlayerAudioConfigProvider> PlayerAudioConfigProvider;
  std::shared_ptr<IUserConsentSolver> UserConsentSolver;
  std::shared_ptr<IPrivacyPolicyCustomUrl> PrivacyPolicyCustomUrl;
  std::shared_ptr<ICloudStorageCustomParams> CloudStorageCustomParams;
  KvKit::SaveArchiveEvents SaveArchiveEvents;
};

}  // namespace KvKit
