#pragma once

#include <functional>
#include <string_view>
#include <utility>

#include "engine/core/Owner.h"
#include "engine/net/Http.h"
#include "vendors/backend/FileStorage.h"

namespace Vendors {

// The ID token of the signed-in user: see IIdentity.
struct IdTokenSource {
  std::function<Engine::Task<std::string>()> Get;  // throws when there is none
  std::function<void(const std::string& rejected)> Drop;
};

// The file storage over HTTP. localservices/README.md describes the requests.
class HttpFileStorage final : public IFileStorage, public Engine::Owner {
 public:
  explicit HttpFileStorage(IdTokenSource source) : idToken(std::move(source)) {}

  Engine::Task<StoredFileMetadata> Upload(std::string path, std::string bytes, FileMetadataChange metadata) override;
  Engine::Task<std::string> Download(std::string path, std::int64_t maxSize) override;
  Engine::Task<std::string> GetDownloadAddress(std::string path) override;

 private:
  // Returns the body of the response.
  Engine::Task<std::string> SendWithRetries(Engine::HttpRequest request, Engine::TimeSpan retryTime);
  Engine::Task<Engine::HttpResponse> Send(Engine::HttpRequest request);

  IdTokenSource idToken;
};

}  // namespace Vendors
