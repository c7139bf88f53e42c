#pragma once

#include "framework/core/app/IKvAppComponent.h"
#include "framework/services/saves/IKvLocalSave.h"
#include "framework/services/saves/ISaveArchive.h"

namespace KvKit {

class KvLocalSave final : public IKvLocalSave, public IKvAppComponent {
 public:
  static constexpr const char* SAVE_FILE_EXTENSION = ".kvsavearchive";

  KvLocalSave(ISaveArchive& archive, std::filesystem::path folder)
      : saveArchive(archive), saveFilesPath(std::move(folder)) {}

  // Lists the folder. A broken archive is logged and skipped.
  void Initialize() override;

  const std::vector<SaveFileInfo>& GetSaveFiles() const override { return saveFiles; }
  SaveFileInfo Save() override;
  void Load(const SaveFileInfo& fileInfo) override;

 private:
  void ListArchive(const std::filesystem::path& file);
  SaveFileInfo AddOrReplace(const SaveFileHeader& header, const std::filesystem::path& file);

  ISaveArchive& saveArchive;
  std::filesystem::path saveFilesPath;
  std::vector<SaveFileInfo> saveFiles;
};

}  // namespace KvKit
