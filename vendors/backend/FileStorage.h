#pragma once

#include <boost/describe/class.hpp>
#include <cstdint>
#include <map>
#include <optional>
#include <stdexcept>
#include <string>

#include "engine/core/Task.h"
#include "engine/data/DateTime.h"

namespace Vendors {

using CustomMetadata = std::map<std::string, std::string>;

// The metadata of a file that is being uploaded. An absent member stays unset.
struct FileMetadataChange {
  std::optional<std::string> contentType;
  std::optional<std::string> cacheControl;
  std::optional<std::string> contentEncoding;
  std::optional<std::string> contentLanguage;
  std::optional<CustomMetadata> customMetadata;
};
BOOST_DESCRIBE_STRUCT(FileMetadataChange, (),
                      (contentType, cacheControl, contentEncoding, contentLanguage, customMetadata))

struct StoredFileMetadata {
  std::string path;
  std::string name;  // the last segment of the path
  std::string contentType;
  std::int64_t size = 0;
  CustomMetadata customMetadata;
};
BOOST_DESCRIBE_STRUCT(StoredFileMetadata, (), (path, name, contentType, size, customMetadata))

struct FileStorageError : std::runtime_error {
  static constexpr int Other = -1;
  static constexpr int NotFound = -13010;
  static constexpr int Cancelled = -13040;

  FileStorageError(int code, const std::string& message) : std::runtime_error(message), Code(code) {}
  int Code;
};

// The hosted backend's file storage. A file belongs to the user whose id is the last segment of its path, such as
// "saves/{user id}", and nobody else can read or write it. Every failure is a FileStorageError.
class IFileStorage {
 public:
  virtual ~IFileStorage() = default;

  // For how long an operation is repeated while the network or the service is down.
  Engine::TimeSpan MaxDownloadRetryTime = Engine::TimeSpan::FromSeconds(20);
  Engine::TimeSpan MaxUploadRetryTime = Engine::TimeSpan::FromSeconds(20);
  Engine::TimeSpan MaxOperationRetryTime = Engine::TimeSpan::FromSeconds(10);

  // Creates or replaces the file.
  virtual Engine::Task<StoredFileMetadata> Upload(std::string path, std::string bytes, FileMetadataChange metadata) = 0;
  // Fails if the file is larger than maxSize.
  virtual Engine::Task<std::string> Download(std::string path, std::int64_t maxSize) = 0;
  virtual Engine::Task<std::string> GetDownloadAddress(std::string path) = 0;
};

}  // namespace Vendors
