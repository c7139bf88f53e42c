#pragma once

#include <memory>

#include "engine/core/Owner.h"
#include "framework/core/app/KvArguments.h"
#include "framework/services/identity/IAuthProvider.h"
#include "framework/services/saves/ICloudStorage.h"

namespace KvKit {

// The cloud storage, in the hosted backend's file storage.
class BackendCloudStorage final : public ICloudStorage, public Owner {
 public:
  static constexpr const char* NO_USER_LOGGED = "There is no user logged in.";
  static constexpr const char* DOWNLOAD_SUCCESSFUL = "Download of the file {0} was successful.";

  // Without custom parameters, the file storage keeps its own retry times.
  BackendCloudStorage(IAuthProvider& auth, std::unique_ptr<Vendors::IFileStorage> files,
                      const ICloudStorageCustomParams* customParams);

  Task<> UploadFile(std::string filePath, std::string uploadData,
                    KvCloudStorageMetadataChange customFileMetadata) override;
  Task<std::string> DownloadFile(std::string filePath, std::int64_t maxAllowedFileSize) override;

  // Fetches the file's download address. Throws a Vendors::FileStorageError if that fails.
  Task<KvCloudStorageMetadata> ToKvCloudStorageMetadataAsync(Vendors::StoredFileMetadata uploadFileMetadata);

 private:
  void RequireUser() const;

  IAuthProvider& authProvider;
  std::unique_ptr<Vendors::IFileStorage> storage;
};

class CloudStorageFactory {
 public:
  static std::unique_ptr<BackendCloudStorage> Create(IAuthProvider& authProvider,
                                                     const ICloudStorageCustomParams* cloudStorageCustomParams);
};

}  // namespace KvKit
