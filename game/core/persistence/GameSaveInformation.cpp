#include "game/core/persistence/GameSaveInformation.h"

#include <stdexcept>

#include "framework/core/persistence/KvPlayerPrefs.h"

namespace Gavelon {

std::string GameSaveInformation::GetGameInformation() {
  std::string text;
  for (const KvUserPrefs& preference : KvPlayerPrefs::GetAllUserPrefs())
    text += Format("[ {0}, {1} ]\n", preference.id, preference.data);
  return text;
}

std::vector<std::filesystem::path> GameSaveInformation::GetFilesPathsToSave() {
  return {LibraryDatabase::Instance().DBPath()};
}

Task<CloudSaveConflictResult> GameSaveInformation::ResolveSaveConflict(const SaveFile&, const SaveFile&) {
  throw std::logic_error("The game has no rule for conflicts between saved games");
}

}  // namespace Gavelon
