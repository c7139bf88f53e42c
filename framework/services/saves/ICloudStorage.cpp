#include "framework/services/saves/ICloudStorage.h"

#include "engine/data/Format.h"
#include "engine/data/Record.h"

namespace KvKit {

static std::string TextOf(const std::optional<Vendors::CustomMetadata>& metadata) {
  return metadata ? ToJson(*metadata) : "";
}

std::string KvCloudStorageMetadataChange::ToString() const {
  return Format(
      "[KvCloudStorageMetadataChange: contentType={0}, cacheControl={1}, contentEncoding={2}, contentLanguage={3}, "
      "customMetadata={4}]",
      ContentType.value_or(""), CacheControl.value_or(""), ContentEncoding.value_or(""), ContentLanguage.value_or(""),
      TextOf(CustomMetadata));
}

std::string KvCloudStorageMetadata::ToString() const {
  return Format(
      "[KvCloudStorageMetadata: name={0}, contentType={1}, downloadUrl={2}, sizeBytes={3}, customMetadata={4}]", Name,
      ContentType, DownloadUrl, SizeBytes, TextOf(CustomMetadata));
}

}  // namespace KvKit
