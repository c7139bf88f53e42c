#include "framework/services/saves/SaveFile.h"

#include <stdexcept>

#include "engine/core/Clock.h"
#include "engine/core/Runtime.h"
#include "engine/data/Files.h"
#include "engine/data/Sqlite.h"

namespace KvKit {

static std::string ReadWhole(const std::string& path) {
  if (auto database = ReadDatabase(path)) return std::move(*database);
  auto bytes = ReadFile(path);
  if (!bytes) throw std::runtime_error(bytes.error().Text);
  return std::move(*bytes);
}

static void AddFile(SaveFile& save, const std::string& path) {
  if (save.FilesInSave.contains(path)) throw std::invalid_argument("A file is listed twice: " + path);
  std::string bytes = ReadWhole(path);
  save.Header.FilesOrder.push_back(path);
  save.Header.FileSizes.emplace_back(path, static_cast<int>(bytes.size()));
  save.FilesInSave[path] = std::move(bytes);
}

SaveFile SaveFileBuilder::CreateSaveFile(const std::vector<std::filesystem::path>& filesPaths, int gameFixture,
                                         int libraryFixture, std::string gameInformation, std::string saveId) {
  if (filesPaths.empty()) throw std::invalid_argument("The list of paths is empty.");
  SaveFile save{.Header = {.GameEngine = "engine",
                           .GameFixtureVersion = gameFixture,
                           .LibraryFixtureVersion = libraryFixture,
                           .GameInformationText = std::move(gameInformation),
                           .CloudSaveID = std::move(saveId),
                           .UtcTimestamp = System<Clock>().UtcNow()}};
  for (const std::filesystem::path& path : filesPaths) AddFile(save, path);
  return save;
}

}  // namespace KvKit
