#pragma once

#include <stdexcept>

#include "framework/core/app/KvArguments.h"
#include "framework/services/saves/CloudSaveConflictResult.h"

namespace KvKit {

// Stands in for a game that passes no save manager. Its saves hold only the framework's files.
class NoGameSaveManager final : public IGameSaveManager {
 public:
  static constexpr bool IsSystem = true;

  std::string GetGameInformation() override { return {}; }
  std::vector<std::filesystem::path> GetFilesPathsToSave() override { return {}; }
  Task<CloudSaveConflictResult> ResolveSaveConflict(const SaveFile&, const SaveFile&) override {
    throw std::logic_error("The game has no save manager that could resolve the conflict");
  }
};

}  // namespace KvKit
