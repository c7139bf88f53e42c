/*
 * Stores and returns one user's files over HTTP. An upload carries its metadata as a JSON object
 * with the file's bytes directly behind it, and PutFile splits the two before saving them
 * together. Both handlers first pass RequireOwnPath, so nothing is read or written under another
 * user's name.
 */
#include <map>

#include "localservices/Features.h"
#include "localservices/storage/StoredFiles.h"

namespace LocalServices {

namespace {

constexpr std::size_t MaxFileSize = 100 << 20;

struct FileMetadata {
  std::string path;
  std::string name;
  std::int64_t size = 0;
  std::optional<std::string> contentType;
  std::optional<std::string> cacheControl;
  std::optional<std::string> contentEncoding;
  std::optional<std::string> contentLanguage;
  std::map<std::string, std::string> customMetadata;
};
BOOST_DESCRIBE_STRUCT(FileMetadata, (),
                      (path, name, size, contentType, cacheControl, contentEncoding, contentLanguage, customMetadata))

std::string NameOf(const std::string& path) { return path.substr(path.rfind('/') + 1); }

// A file is named after its owner.
const std::string& RequireOwnPath(const Call& call) {
  const std::string& path = call.Parameters[0];
  // Only the part after the last slash is compared, so "saves/u1" and "other/u1" both belong to
  // u1. A path without a slash is compared whole.
  if (NameOf(path) != call.RequireUser(GameProject).id) throw Refusal(40300, "The file belongs to another user");
  return path;
}

// The try covers the whole function, so missing metadata and a field of the wrong type both end as
// status 400.
FileMetadata ReadMetadata(const JsonDocument& document) try {
  if (!document) throw JsonError("The body doesn't begin with the metadata");
  return FromJson<FileMetadata>(document.Root());
} catch (const JsonError& error) {
  throw Refusal(40000, error.what());
}

// Repeating it stores the same file again.
HttpResponse PutFile(const Call& call) {
  const std::string& path = RequireOwnPath(call);
  const std::string_view body = call.Http.Body;
  // The JSON must end within the first MaxBody bytes. For the body {}old the document's length is
  // 2, and the bytes are "old".
  const JsonDocument document = JsonDocument::AtStartOf(body.substr(0, MaxBody));
  FileMetadata metadata = ReadMetadata(document);
  const std::string_view bytes = body.substr(document.Length());
  // Needed besides the route's limit, which allows for the largest metadata: with short metadata,
  // more than MaxFileSize could be left for the bytes.
  if (bytes.size() > MaxFileSize) throw Refusal(41300, "The file is too large");

  // These three replace whatever the client has sent, so the metadata matches what is stored.
  metadata.path = path;
  metadata.name = NameOf(path);
  metadata.size = std::ssize(bytes);
  call.Files.Save(path, ToJson(metadata), bytes);
  return {.Status = 200, .Body = ToJson(metadata)};
}

HttpResponse GetFile(const Call& call) {
  const std::string& path = RequireOwnPath(call);
  const bool wantsMetadata = call.Query == "metadata";
  auto found = wantsMetadata ? call.Files.FindMetadata(path) : call.Files.FindBytes(path);
  if (!found) throw Refusal(40410, "There is no such file");
  return {.Status = 200,
          .Headers = {{"Content-Type", wantsMetadata ? "application/json" : "application/octet-stream"}},
          .Body = std::move(*found)};
}

}  // namespace

std::vector<Route> StorageRoutes() {
  return {
      {.Method = "PUT",
       .Path = "/storage/{path}",
       .Handler = PutFile,
       .Example = {"/storage/saves%2Fuser", R"({"contentType":"text/plain"}bytes)"},
       .BodyLimit = MaxBody + MaxFileSize},
      {"GET", "/storage/{path}", GetFile, {.Path = "/storage/saves%2Fuser"}},
  };
}

}  // namespace LocalServices
