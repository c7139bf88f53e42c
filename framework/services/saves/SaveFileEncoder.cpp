#include "framework/services/saves/SaveFileEncoder.h"

#include <algorithm>
#include <cstdint>
#include <set>
#include <stdexcept>

#include "engine/core/PlatformInfo.h"
#include "engine/core/Runtime.h"
#include "engine/data/Record.h"
#include "framework/core/utils/Paths.h"

namespace KvKit {

namespace {

std::filesystem::path FilesRoot() { return std::filesystem::absolute(System<PlatformInfo>().DataFolder); }

// The operating system would cut a path at a zero byte, and so reach another file than the one that was checked.
void RequireUnderRoot(const std::filesystem::path& path) {
  const bool isInside = IsUnderDirectory(path, FilesRoot()) && !IsUnderDirectory(FilesRoot(), path);
  if (!path.is_absolute() || path.native().contains('\0') || !isInside)
    throw std::invalid_argument("All file paths must be under application directory: " + FilesRoot().string());
}

std::uint64_t TotalSize(const SaveFileHeader& header) {
  std::uint64_t total = 0;
  for (const auto& [path, size] : header.FileSizes) total += static_cast<std::uint64_t>(size);
  return total;
}

// Puts the sizes into the order of the files.
void SortSizes(SaveFileHeader& header) {
  const std::map<std::string, int> sizes(header.FileSizes.begin(), header.FileSizes.end());
  header.FileSizes.clear();
  for (const std::string& path : header.FilesOrder) {
    const auto size = sizes.find(path);
    if (size == sizes.end()) throw SaveFormatException("Inconsistent files in lists");
    header.FileSizes.emplace_back(*size);
  }
}

void ChangePaths(SaveFileHeader& header, auto change) {
  for (std::string& path : header.FilesOrder) path = change(path);
  for (auto& [path, size] : header.FileSizes) path = change(path);
}

bool AreListsConsistent(const SaveFile& save) {
  std::multiset<std::string> sized;
  for (const auto& [path, size] : save.Header.FileSizes) sized.insert(path);
  const std::multiset<std::string> ordered(save.Header.FilesOrder.begin(), save.Header.FilesOrder.end());
  return ordered == sized &&
         std::ranges::equal(ordered, save.FilesInSave, {}, {}, [](auto& file) { return file.first; });
}

void Validate(const SaveFile& save) {
  if (save.FilesInSave.empty()) throw std::invalid_argument("Cannot create a save with no files");
  if (save.Header.CloudSaveID.empty()) throw std::invalid_argument("Save file must have a CloudSaveId");
  if (!AreListsConsistent(save)) throw std::invalid_argument("Inconsistent files lists");
  for (const std::string& path : save.Header.FilesOrder) RequireUnderRoot(path);
  if (save.Header.GameEngine.empty()) throw std::invalid_argument("Engine provided is null");
}

void MakeFilePathsRelative(SaveFile& save) {
  const auto relative = [](const std::string& path) { return MakeRelativeTo(path, FilesRoot()).string(); };
  ChangePaths(save.Header, relative);
  for (auto& [path, bytes] : std::exchange(save.FilesInSave, {})) save.FilesInSave[relative(path)] = std::move(bytes);
}

SaveFileHeader ReadHeader(const JsonDocument& document) try {
  if (!document) throw JsonError(document.Error());
  SaveFileHeader header = FromJson<SaveFileHeader>(document.Root());
  if (!document["FilesOrder"]) throw std::invalid_argument("fileHeader.FilesOrder is missing");
  if (!document["FileSizes"]) throw std::invalid_argument("fileHeader.FileSizes is missing");
  return header;
} catch (const JsonError&) {
  throw SaveFormatException("The header is not in a valid json format", std::current_exception());
}

void ValidateSizes(const SaveFileHeader& header) {
  if (header.FilesOrder.size() != header.FileSizes.size())
    throw SaveFormatException("Inconsistent sizes in file lists");
  for (const auto& [path, size] : header.FileSizes)
    if (size < 0) throw SaveFormatException("A file has a negative size");
}

std::string AbsolutePath(const std::string& stored) {
  const std::filesystem::path path = FilesRoot() / stored;  // a rooted path replaces the root
  RequireUnderRoot(path);
  return path.lexically_normal();
}

std::map<std::string, std::string> DecodeFilesInSave(const SaveFileHeader& header, std::string_view bytes) {
  if (TotalSize(header) != bytes.size()) throw std::runtime_error("Save file ended unexpectedly");
  std::map<std::string, std::string> files;
  for (const auto& [path, size] : header.FileSizes) {
    const auto length = static_cast<std::size_t>(size);
    if (!files.emplace(path, bytes.substr(0, length)).second)
      throw std::invalid_argument("A file is listed twice: " + path);
    bytes.remove_prefix(length);
  }
  return files;
}

}  // namespace

std::string SaveFileEncoder::Encode(SaveFile& saveFile) {
  Validate(saveFile);
  saveFile.Header.ArchiveFixtureVersion = ArchiveVersion;
  SortSizes(saveFile.Header);
  MakeFilePathsRelative(saveFile);

  std::string archive = ToJson(saveFile.Header);
  archive.reserve(archive.size() + TotalSize(saveFile.Header));
  for (const std::string& path : saveFile.Header.FilesOrder) archive += saveFile.FilesInSave.at(path);
  return archive;
}

SaveFile SaveFileEncoder::Decode(std::string_view saveFileContents) {
  const JsonDocument document = JsonDocument::AtStartOf(saveFileContents);
  SaveFile save{.Header = ReadHeader(document)};
  ValidateSizes(save.Header);
  SortSizes(save.Header);
  ChangePaths(save.Header, AbsolutePath);
  save.FilesInSave = DecodeFilesInSave(save.Header, saveFileContents.substr(document.Length()));
  return save;
}

}  // namespace KvKit
