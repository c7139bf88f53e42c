#pragma once

#include <filesystem>
#include <utility>
#include <vector>

#include "engine/core/Owner.h"
#include "framework/core/app/FixtureManager.h"
#include "framework/core/app/IKvAppComponent.h"
#include "framework/services/saves/ISaveArchive.h"

namespace KvKit {

class KvSaveArchive final : public ISaveArchive, public IKvAppComponent, public Owner {
 public:
  static constexpr const char* CURRENT_SAVE_ID = "kv_currentSaveId";

  // Every save holds the library's files, in addition to those that the game names.
  KvSaveArchive(IGameSaveManager& game, FixtureManager fixtures, std::vector<std::filesystem::path> libraryFiles)
      : gameSaveManager(game),
        fixtureVersionsProvider(std::move(fixtures)),
        libraryFilePaths(std::move(libraryFiles)) {}

  std::string GetCurrentSaveId() override;
  bool CheckCompatibility(const SaveFileHeader& saveFileHeader) const override;
  void RestoreSave(const SaveFile& saveFile) override;
  SaveFile CreateSave() override;

 private:
  IGameSaveManager& gameSaveManager;
  FixtureManager fixtureVersionsProvider;
  std::vector<std::filesystem::path> libraryFilePaths;
};

}  // namespace KvKit
