#include "game/core/persistence/GameSaveInformation.h"

#include <stdexcept>

#include "framework/core/persistence/KvPlayerPrefs.h"
#include "game/core/constants/PlayerPrefsConstants.h"

namespace Gavelon {

// The description is made for display, and the stored match holds the reservation that admits to the player's seat.
static std::string ShownValue(const KvUserPrefs& preference) {
  return preference.id == PlayerPrefsConstants::CURRENT_AUCTION ? "***" : preference.data;
}

std::string GameSaveInformation::GetGameInformation() {
  std::string text;
  for (const KvUserPrefs& preference : KvPlayerPrefs::GetAllUserPrefs())
    text += Format("[ {0}, {1} ]\n", preference.id, ShownValue(preference));
  return text;
}

std::vector<std::filesystem::path> GameSaveInformation::GetFilesPathsToSave() {
  return {LibraryDatabase::Instance().DBPath()};
}

Task<CloudSaveConflictResult> GameSaveInformation::ResolveSaveConflict(const SaveFile&, const SaveFile&) {
  throw std::logic_error("The game has no rule for conflicts between saved games");
}

}  // namespace Gavelon
