#include "vendors/backend/HttpFileStorage.h"

#include <algorithm>

#include "engine/core/Waits.h"
#include "engine/data/Encoding.h"
#include "engine/data/Format.h"
#include "engine/data/Record.h"
#include "vendors/backend/BackendAddress.h"

namespace Vendors {

using namespace Engine;

namespace {

constexpr int TransferTimeout = 300;  // seconds
constexpr double FirstPause = 0.5;
constexpr double LongestPause = 8;

std::string AddressOf(const std::string& path) {
  return System<BackendAddress>().Url + "/storage/" + PercentEncode(path);
}

// A 401 is among them, because the next attempt has a new token.
bool IsTemporaryFailure(const HttpResponse& response) {
  return response.IsNetworkError() || response.Status == 401 || response.Status == 429 || response.Status >= 500;
}

// The status alone doesn't prove that a file is missing: a proxy can send it too.
FileStorageError ErrorOf(const HttpResponse& response) {
  const JsonDocument error(response.Body);
  const bool isMissing = response.Status == 404 && error["type"].Text() == "errors/40410";
  const std::string reason = response.Error.empty() ? Format("Status {0}", response.Status) : response.Error;
  return {isMissing ? FileStorageError::NotFound : FileStorageError::Other, error["title"].Text(reason)};
}

// A network's login page responds with 200 too, and has stored nothing.
StoredFileMetadata ReadMetadata(std::string_view body, const std::string& path) {
  try {
    if (auto metadata = FromJson<StoredFileMetadata>(body); metadata.path == path) return metadata;
  } catch (const JsonError&) {
  }
  throw FileStorageError(FileStorageError::Other, "The response doesn't describe the file");
}

}  // namespace

Task<StoredFileMetadata> HttpFileStorage::Upload(std::string path, std::string bytes, FileMetadataChange metadata) {
  HttpRequest request{.Method = "PUT",
                      .Url = AddressOf(path),
                      .Headers = {{"Content-Type", "application/octet-stream"}},
                      .Body = ToJson(metadata) + std::move(bytes),
                      .Timeout = TransferTimeout};
  co_return ReadMetadata(co_await SendWithRetries(std::move(request), MaxUploadRetryTime), path);
}

Task<std::string> HttpFileStorage::Download(std::string path, std::int64_t maxSize) {
  std::string bytes =
      co_await SendWithRetries({.Url = AddressOf(path), .Timeout = TransferTimeout}, MaxDownloadRetryTime);
  if (std::cmp_greater(bytes.size(), maxSize))
    throw FileStorageError(FileStorageError::Other, Format("The file is larger than {0} bytes", maxSize));
  co_return bytes;
}

Task<std::string> HttpFileStorage::GetDownloadAddress(std::string path) {
  ReadMetadata(co_await SendWithRetries({.Url = AddressOf(path) + "?metadata", .Timeout = 30}, MaxOperationRetryTime),
               path);
  co_return AddressOf(path);
}

Task<std::string> HttpFileStorage::SendWithRetries(HttpRequest request, TimeSpan retryTime) {
  const double end = System<Clock>().RealTime() + retryTime.TotalSeconds();
  for (double pause = FirstPause;; pause = std::min(2 * pause, LongestPause)) {
    HttpResponse response = co_await Send(request);
    if (response.HasSucceeded()) co_return std::move(response.Body);
    if (!IsTemporaryFailure(response) || System<Clock>().RealTime() + pause > end) throw ErrorOf(response);
    co_await RealSeconds(pause);
  }
}

Task<HttpResponse> HttpFileStorage::Send(HttpRequest request) {
  std::string token;
  try {
    token = co_await idToken.Get();
  } catch (const std::exception& error) {
    throw FileStorageError(FileStorageError::Other, error.what());
  }
  request.Headers.push_back({"X-Corvane-Game-User-Id-Token", token});
  HttpResponse response = co_await System<IHttp>().Send(std::move(request));
  if (response.Status == 401) idToken.Drop(token);
  co_return response;
}

}  // namespace Vendors
