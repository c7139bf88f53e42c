#include "framework/services/saves/KvLocalSave.h"

#include <algorithm>
#include <set>

#include "engine/data/Files.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/utils/Paths.h"
#include "framework/services/saves/SaveFileEncoder.h"

namespace KvKit {

static SaveFile ReadArchive(const std::filesystem::path& file) {
  const auto bytes = ReadFile(file);
  if (!bytes) throw std::runtime_error(bytes.error().Text);
  return SaveFileEncoder::Decode(*bytes);
}

void KvLocalSave::Initialize() {
  if (!is_directory(saveFilesPath)) return;
  std::set<std::filesystem::path> archives;  // sorted, because the order of a folder is arbitrary
  for (const auto& entry : std::filesystem::directory_iterator(saveFilesPath))
    if (entry.path().extension() == SAVE_FILE_EXTENSION && entry.is_regular_file()) archives.insert(entry.path());
  for (const std::filesystem::path& file : archives) ListArchive(file);
}

void KvLocalSave::ListArchive(const std::filesystem::path& file) try {
  AddOrReplace(ReadArchive(file).Header, file);
} catch (const std::exception& error) {
  KvDebug::LogError(Format("The save {0} is skipped: {1}", file.filename().string(), error.what()), "KvLocalSave");
}

SaveFileInfo KvLocalSave::Save() {
  SaveFile save = saveArchive.CreateSave();
  const auto file = saveFilesPath / (RemoveInvalidFileNameCharacters(save.Header.CloudSaveID) + SAVE_FILE_EXTENSION);
  if (const auto written = WriteFile(file, SaveFileEncoder::Encode(save)); !written)
    throw std::runtime_error(written.error().Text);
  return AddOrReplace(save.Header, file);
}

void KvLocalSave::Load(const SaveFileInfo& fileInfo) {
  if (std::ranges::count(saveFiles, fileInfo) == 0)
    throw std::invalid_argument("FileInfo corresponding file do not exist.");
  saveArchive.RestoreSave(ReadArchive(fileInfo.ArchivePath()));
}

SaveFileInfo KvLocalSave::AddOrReplace(const SaveFileHeader& header, const std::filesystem::path& file) {
  if (!header.GameInformationText) throw std::invalid_argument("gameInformation is missing");
  const SaveFileInfo info(*header.GameInformationText, file);
  const auto listed = std::ranges::find(saveFiles, info);
  return listed == saveFiles.end() ? saveFiles.emplace_back(info) : *listed = info;
}

}  // namespace KvKit
