#include "framework/services/saves/BackendCloudStorage.h"

#include "engine/core/Waits.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/web/ApiCall.h"
#include "vendors/backend/HttpFileStorage.h"

namespace KvKit {

namespace {

constexpr const char* Source = "BackendCloudStorage";

[[noreturn]] void Fail(const std::string& message, KvStatusCode status = KvStatusCode::ERROR_OPERATION) {
  KvDebug::LogError(message, Source);
  throw KvException(message, status);
}

KvStatusCode StatusOf(const Vendors::FileStorageError& error) {
  if (error.Code == Vendors::FileStorageError::Cancelled) return KvStatusCode::OPERATION_CANCELLED;
  if (error.Code == Vendors::FileStorageError::NotFound) return KvStatusCode::FILE_NOT_FOUND;
  return KvStatusCode::ERROR_OPERATION;
}

Task<std::string> TokenOf(Task<KvAuthResult> request) {
  const KvAuthResult result = co_await request;
  if (!result.Success) throw std::runtime_error(result.Message);
  co_return result.Token;
}

}  // namespace

BackendCloudStorage::BackendCloudStorage(IAuthProvider& auth, std::unique_ptr<Vendors::IFileStorage> files,
                                         const ICloudStorageCustomParams* customParams)
    : authProvider(auth), storage(std::move(files)) {
  if (!customParams) return;
  storage->MaxDownloadRetryTime = customParams->MaxDownloadRetryTime();
  storage->MaxUploadRetryTime = customParams->MaxUploadRetryTime();
  storage->MaxOperationRetryTime = customParams->MaxOperationRetryTime();
}

Task<> BackendCloudStorage::UploadFile(std::string filePath, std::string uploadData,
                                       KvCloudStorageMetadataChange customFileMetadata) {
  RequireUser();
  co_await NextFrame();
  try {
    co_await storage->Upload(filePath, std::move(uploadData), customFileMetadata.ToStorageMetadataChange());
  } catch (const std::exception& error) {
    Fail(Format("Failed to update the file {0} through bytes. Error: {1}", filePath, error.what()));
  }
}

Task<std::string> BackendCloudStorage::DownloadFile(std::string filePath, std::int64_t maxAllowedFileSize) {
  RequireUser();
  try {
    std::string bytes = co_await storage->Download(filePath, maxAllowedFileSize);
    KvDebug::Log(Format(DOWNLOAD_SUCCESSFUL, filePath), Source);
    co_return bytes;
  } catch (const Vendors::FileStorageError& error) {
    Fail(error.what(), StatusOf(error));
  }
}

Task<KvCloudStorageMetadata> BackendCloudStorage::ToKvCloudStorageMetadataAsync(
    Vendors::StoredFileMetadata uploadFileMetadata) {
  KvCloudStorageMetadata metadata{.Name = uploadFileMetadata.name,
                                  .ContentType = uploadFileMetadata.contentType,
                                  .SizeBytes = uploadFileMetadata.size};
  if (!uploadFileMetadata.customMetadata.empty()) metadata.CustomMetadata = uploadFileMetadata.customMetadata;
  metadata.DownloadUrl = co_await storage->GetDownloadAddress(uploadFileMetadata.path);
  co_return metadata;
}

void BackendCloudStorage::RequireUser() const {
  if (authProvider.GetGameUserId().empty()) Fail(NO_USER_LOGGED);
}

std::unique_ptr<BackendCloudStorage> CloudStorageFactory::Create(
    IAuthProvider& authProvider, const ICloudStorageCustomParams* cloudStorageCustomParams) {
  Vendors::IdTokenSource idToken{
      .Get = [&authProvider] { return TokenOf(authProvider.GetGameIdToken(Providers::Backend)); },
      .Drop = [](const std::string& rejected) { System<ApiCallEvents>().Unauthorized({{.Value = rejected}}); }};
  return std::make_unique<BackendCloudStorage>(
      authProvider, std::make_unique<Vendors::HttpFileStorage>(std::move(idToken)), cloudStorageCustomParams);
}

}  // namespace KvKit
