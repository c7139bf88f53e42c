/*
 * Starts requests for downloadable content and finds its metadata. Fetch hands a request to Run,
 * which waits for its bundle, completes the result and raises the event. FetchMetadata takes the
 * device's file when there is one; otherwise it asks the server and, when no valid metadata comes
 * back, reads the cache. The reading helpers log a problem and return nothing, so a fallback is a
 * plain check for an empty optional. The device's folder and the cache use the same layout for
 * metadata files under different roots.
 */
#include "framework/services/dlc/DLCManager.h"

#include "engine/core/PlatformInfo.h"
#include "engine/core/Waits.h"
#include "engine/data/Encoding.h"
#include "engine/data/Files.h"
#include "framework/core/analytics/KvAnalytics.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/logging/BuildConfig.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/web/ApiCall.h"
#include "framework/core/web/WebRequests.h"
#include "framework/services/identity/IAuthProvider.h"

// In this file, `name` is a content's name followed by its variant.

namespace KvKit {

namespace {

namespace fs = std::filesystem;

constexpr const char* Source = "DLCManager";
constexpr const char* SUCCESS_LOG = "fetched metadata from ({0}) with success: {1}";
// Takes the name first and the place second; SUCCESS_LOG starts with the place.
constexpr const char* ERROR_LOG = "no valid metadata found for {0} in ({1}).";
constexpr int MetadataTimeoutSeconds = 20;

bool HasMetadataFile(const fs::path& root, const std::string& name) {
  // Makes an unreadable path count as a missing file, where the other overload would throw.
  std::error_code ignored;
  return fs::is_regular_file(MetadataFile(root, name), ignored);
}

std::optional<DLCMetadata> ReadMetadataFile(const fs::path& root, const std::string& name) {
  return DLCMetadata::Parse(ReadFile(MetadataFile(root, name)).value_or(""));
}

std::optional<DLCMetadata> Logged(std::optional<DLCMetadata> metadata, const std::string& name,
                                  const std::string& place) {
  if (metadata)
    KvDebug::Log(Format(SUCCESS_LOG, place, metadata->ToString()), Source);
  else
    KvDebug::LogError(Format(ERROR_LOG, name, place), Source);
  return metadata;
}

std::string MetadataPathAndQuery(const std::string& name) {
  // Encoding keeps the name one segment of the path: "../a b?" becomes "..%2Fa%20b%3F".
  return "/dlc/v1/dlcs/" + PercentEncode(name) + "/download?store=" + BuildConfig::Get().StoreString() +
         "&scale-suffix=default";
}

// The content API takes these two headers only, without the base headers of CallApi.
HttpRequest MetadataRequest(const std::string& name, const std::string& token) {
  return {
      .Url = WebRequests::GenerateKvServerUrl(MetadataPathAndQuery(name), BuildConfig::Get().isServerDevEnvironment),
      .Headers = {{"X-Corvane-Bundle-Id", System<PlatformInfo>().BundleId}, {"x-corvane-game-user-id-token", token}},
      .Timeout = MetadataTimeoutSeconds};
}

const std::string& ErrorOrBody(const HttpResponse& response) {
  return response.Error.empty() ? response.Body : response.Error;
}

std::optional<DLCMetadata> ReadResponse(const HttpResponse& response, const std::string& name) {
  if (response.IsNetworkError() || response.IsHttpError()) {
    KvDebug::LogError(Format("Failed fetching metadata of dlc [{0}] with error: {1} {2}\n {3}", name, response.Status,
                             ErrorOrBody(response), MetadataPathAndQuery(name)),
                      Source);
    return std::nullopt;
  }
  if (const auto metadata = DLCMetadata::Parse(response.Body)) return Logged(metadata, name, "server");
  if (response.Status == 200)
    KvDebug::LogError(Format("Server returned success (200 OK) but no valid metadata of dlc [{0}] was found: {1}", name,
                             response.Body),
                      Source);
  KvDebug::Log("Getting metadata from cache.", Source);
  return std::nullopt;
}

}  // namespace

std::shared_ptr<DLCRequest> DLCManager::Fetch(std::string dlcName, std::string variant) {
  auto request = std::make_shared<DLCRequest>(std::move(dlcName), std::move(variant), *this, dlcAnalytics);
  // Run holds its own shared pointer, so the request lives on even if the caller drops the
  // returned one.
  Run(request);
  return request;
}

Task<> DLCManager::Run(std::shared_ptr<DLCRequest> request) {
  co_await RealSeconds(0);  // so that the caller can subscribe to the request first
  BundlePtr bundle;
  // A std::exception is logged and leaves `bundle` null, so the result completes and the event is
  // raised for a failed request as well.
  try {
    bundle = co_await request->Run();
  } catch (const std::exception&) {
    LogException(Source, std::current_exception());
  }
  // Completed before the event, so code waiting for this request continues ahead of the event's
  // listeners.
  request->result.Complete(bundle);
  OnFetchAssetBundle(bundle);
}

void DLCManager::DeleteFromCache(const std::string& dlcName, const std::string& variant) {
  const auto cached = FetchFromCache(dlcName, variant);
  if (!cached) return;
  // The bundle goes first because the metadata file is what leads to it; in the other order, a
  // stop between the two steps would leave a bundle that this method can't find.
  RemoveCachedBundle({cached->dlc_name, cached->content_id});
  cached->DeleteFromDataPath();
}

void DLCManager::SetLocalPath(fs::path folder) {
  if (BuildConfig::Get().DebugBuild())
    localPath = std::move(folder);
  else
    KvDebug::LogWarning("Cant set dlc local path on release builds!", Source);
}

bool DLCManager::IsDLCOnDisk(const std::string& dlcName, const std::string& variant) const {
  return HasMetadataFile(localPath, dlcName + variant);
}

Task<std::optional<DLCMetadata>> DLCManager::FetchMetadata(std::string dlcName, std::string variant) {
  // The file's presence decides, not its validity: broken metadata on the device ends in nothing,
  // without a try at the server.
  if (IsDLCOnDisk(dlcName, variant)) co_return FetchLocal(dlcName + variant);
  co_return co_await FetchFromServer(dlcName, variant);
}

std::optional<DLCMetadata> DLCManager::FetchLocal(const std::string& name) const {
  auto metadata = ReadMetadataFile(localPath, name);
  // The url must name a file inside the folder; "../city" leads out of it and discards the
  // metadata.
  if (metadata && FileInside(localPath, metadata->url).empty()) metadata.reset();
  return Logged(metadata, name, localPath == Assets::FindFolder() ? "Streaming Assets" : localPath.string());
}

std::optional<DLCMetadata> DLCManager::FetchFromCache(const std::string& dlcName, const std::string& variant) {
  const fs::path& root = System<PlatformInfo>().DataFolder;
  const std::string name = dlcName + variant;
  // Nothing cached is normal and stays silent; a file that is there but invalid is logged as an
  // error.
  if (!HasMetadataFile(root, name)) return std::nullopt;
  return Logged(ReadMetadataFile(root, name), name, root.string());
}

Task<std::optional<DLCMetadata>> DLCManager::FetchFromServer(std::string dlcName, std::string variant) {
  const std::string name = dlcName + variant;
  const HttpRequest request = MetadataRequest(name, co_await GameUserToken());
  // Taken after the token has arrived, so the reported time covers the metadata request alone.
  const double start = System<Clock>().RealTime();
  const HttpResponse response = co_await System<IHttp>().Send(request);
  // Lets the refused token be dropped, so that the next fetch doesn't send it again.
  if (response.Status == 401) System<ApiCallEvents>().Unauthorized(request.Headers);
  // Sent before the response is judged, so failures are reported too.
  dlcAnalytics.LogMetadataDownload(name, KvAnalytics::GenerateUniqueString(), System<Clock>().RealTime() - start,
                                   std::to_string(response.Status), ErrorOrBody(response));
  co_return ReadResponse(response, name).or_else([&] { return FetchFromCache(dlcName, variant); });
}

// Empty before the player has logged in: a guest begins only where the player asks for one.
Task<std::string> DLCManager::GameUserToken() {
  if (KvApp::Auth().GetGameUserId().empty()) co_return "";
  co_return (co_await KvApp::Auth().GetGameIdToken(Providers::Backend)).Token;
}

}  // namespace KvKit
