#include "framework/services/saves/KvSaveArchive.h"

#include <algorithm>
#include <stdexcept>

#include "framework/core/analytics/KvAnalytics.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/core/persistence/LibraryDatabase.h"
#include "framework/services/saves/ReplaceFiles.h"

namespace KvKit {

using Paths = std::vector<std::filesystem::path>;

// A game may name one of the library's files too.
static void AppendMissing(Paths& all, const Paths& more) {
  for (const std::filesystem::path& path : more)
    if (std::ranges::count(all, path.lexically_normal()) == 0) all.push_back(path.lexically_normal());
}

std::string KvSaveArchive::GetCurrentSaveId() {
  std::string id = KvPlayerPrefs::GetOrDefault(CURRENT_SAVE_ID, "");
  if (id.empty()) {
    id = KvAnalytics::GenerateUniqueString();
    KvPlayerPrefs::Set(CURRENT_SAVE_ID, id);
  }
  return id;
}

bool KvSaveArchive::CheckCompatibility(const SaveFileHeader& saveFileHeader) const {
  return saveFileHeader.GameFixtureVersion <= fixtureVersionsProvider.GameFixtureVersion() &&
         saveFileHeader.LibraryFixtureVersion <= FixtureManager::KvFixtureVersion();
}

void KvSaveArchive::RestoreSave(const SaveFile& saveFile) {
  if (!CheckCompatibility(saveFile.Header)) throw std::runtime_error("Save file not compatible.");
  const std::string ownId = GetCurrentSaveId();
  SaveRestoring();
  LibraryDatabase::Close();  // a game's own handler may have kept it open
  const auto replaced = ReplaceFiles(saveFile.FilesInSave);
  KvPlayerPrefs::Set(CURRENT_SAVE_ID, ownId);  // the restored preferences may be those of another installation
  SaveRestored();                              // after a failure too, or the app would stay shut down
  if (!replaced) throw std::runtime_error(replaced.error().Text);
}

SaveFile KvSaveArchive::CreateSave() {
  Paths paths;
  AppendMissing(paths, gameSaveManager.GetFilesPathsToSave());
  AppendMissing(paths, libraryFilePaths);
  ArchiveStarting();
  std::string information = gameSaveManager.GetGameInformation();
  return SaveFileBuilder::CreateSaveFile(paths, fixtureVersionsProvider.GameFixtureVersion(),
                                         FixtureManager::KvFixtureVersion(), std::move(information),
                                         GetCurrentSaveId());
}

}  // namespace KvKit
