#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/core/Task.h"
#include "framework/KvKit.h"
#include "vendors/backend/FileStorage.h"

namespace KvKit {

// The metadata of a file that is being uploaded. An absent member stays unset.
struct KvCloudStorageMetadataChange {
  std::optional<std::string> ContentType;
  std::optional<std::string> CacheControl;
  std::optional<std::string> ContentEncoding;
  std::optional<std::string> ContentLanguage;
  std::optional<Vendors::CustomMetadata> CustomMetadata;

  Vendors::FileMetadataChange ToStorageMetadataChange() const {
    return {ContentType, CacheControl, ContentEncoding, ContentLanguage, CustomMetadata};
  }
  std::string ToString() const;
};

// The metadata of a stored file.
struct KvCloudStorageMetadata {
  std::string Name;
  std::string ContentType;
  std::string DownloadUrl;
  std::int64_t SizeBytes = 0;
  std::optional<Vendors::CustomMetadata> CustomMetadata;

  std::string ToString() const;
};

// The signed-in game user's files in the cloud. The last segment of a path must be the user's id.
//
// A failure is logged, and the task throws a KvException. Its status is FILE_NOT_FOUND when a download finds no file,
// and ERROR_OPERATION for every failed upload.
class ICloudStorage {
 public:
  virtual ~ICloudStorage() = default;

  virtual Task<> UploadFile(std::string filePath, std::string uploadData,
                            KvCloudStorageMetadataChange customFileMetadata) = 0;
  virtual Task<std::string> DownloadFile(std::string filePath, std::int64_t maxAllowedFileSize) = 0;
};

}  // namespace KvKit
