#pragma once

#include "framework/core/app/KvArguments.h"
#include "game/Gavelon.h"

namespace Gavelon {

// What a saved game would hold: the preferences. The rest of a player's progress is on the server.
class GameSaveInformation final : public IGameSaveManager {
 public:
  std::string GetGameInformation() override;  // a line for each preference, without secrets
  std::vector<std::filesystem::path> GetFilesPathsToSave() override;
  // The game saves nothing in the cloud, so there is no conflict: throws.
  Task<CloudSaveConflictResult> ResolveSaveConflict(const SaveFile& local, const SaveFile& remote) override;
};

}  // namespace Gavelon
