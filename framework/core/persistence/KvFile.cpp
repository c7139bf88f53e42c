#include "framework/core/persistence/KvFile.h"

#include "engine/core/PlatformInfo.h"
#include "engine/core/Runtime.h"
#include "framework/core/logging/BuildConfig.h"

namespace KvKit {

std::filesystem::path KvFile::GetPersistentFilePath(const std::filesystem::path& fileName) {
  const std::filesystem::path folder = System<PlatformInfo>().DataFolder / BuildConfig::Get().StoreString();
  std::filesystem::create_directories(folder);
  return folder / fileName;
}

}  // namespace KvKit
