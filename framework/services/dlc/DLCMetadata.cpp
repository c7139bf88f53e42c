#include "framework/services/dlc/DLCMetadata.h"

#include "engine/core/PlatformInfo.h"
#include "engine/core/Runtime.h"
#include "engine/data/Files.h"
#include "engine/data/Parse.h"
#include "engine/data/Record.h"
#include "framework/core/logging/BuildConfig.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/utils/Paths.h"

namespace KvKit {

namespace {

constexpr const char* METADATA_EXTENSION = ".json";

bool IsHash128(std::string_view text) {
  return !text.empty() && text.size() <= 32 && text.find_first_not_of("0123456789abcdefABCDEF") == std::string::npos;
}

std::filesystem::path CacheFile(const DLCMetadata& metadata) {
  return MetadataFile(System<PlatformInfo>().DataFolder, metadata.dlc_name);
}

}  // namespace

std::optional<DLCMetadata> DLCMetadata::Parse(std::string_view json) try {
  auto metadata = FromJson<DLCMetadata>(json);
  return metadata.IsValid() ? std::optional(std::move(metadata)) : std::nullopt;
} catch (const JsonError&) {
  return std::nullopt;
}

bool DLCMetadata::IsValid() const {
  return !dlc_name.empty() && !CacheFile(*this).empty() && !url.empty() && !content_type.empty() &&
         IsHash128(content_id) && dlc_size > 0 && raw_size > 0 && Checksum() && !integrity_algorithm.empty();
}

std::optional<std::uint32_t> DLCMetadata::Checksum() const { return Engine::Parse<std::uint32_t>(integrity); }

std::string DLCMetadata::ToString() const {
  return Format(
      "[{0}: dlc_name={1}, url={2}, content_type={3}, content_id={4}, dlc_size={5}, raw_size={6}, integrity={7}, "
      "integrity_algorithm={8}]",
      "DLCMetadata", dlc_name, url, content_type, content_id, dlc_size, raw_size, integrity, integrity_algorithm);
}

void DLCMetadata::PersistInDataPath() const {
  if (const auto written = WriteFile(CacheFile(*this), ToJson(*this)); !written)
    KvDebug::LogError(written.error().Text, "DLCMetadata");
}

void DLCMetadata::DeleteFromDataPath() const {
  std::error_code ignored;
  std::filesystem::remove(CacheFile(*this), ignored);
}

std::filesystem::path MetadataFile(const std::filesystem::path& root, const std::string& name) {
  return FileInside(root / BuildConfig::Get().StoreString(), name + METADATA_EXTENSION);
}

std::filesystem::path FileInside(const std::filesystem::path& folder, const std::string& relativePath) {
  const std::filesystem::path file = (folder / relativePath).lexically_normal();
  // The system ends a path at a null character, and would open another file than the one that was checked.
  return !relativePath.contains('\0') && IsUnderDirectory(file, folder) ? file : std::filesystem::path();
}

}  // namespace KvKit
