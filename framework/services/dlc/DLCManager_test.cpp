/*
 * Runs DLCManager from request to cached bundle against a server that the fixture plays. Publish
 * decides what that server offers, Respond answers the requests, and the stage supplies the time
 * and the data folder. A test publishes content, fetches it, and reads the text inside the bundle,
 * the files left in the cache, or the recorded reports. Respond reads `metadata` and `bytes` at
 * each request, so changing either one after Publish can imitate a bad server. The last test
 * leaves the fixture and uses real sockets.
 */
#include "framework/services/dlc/DLCManager.h"

#include <algorithm>
#include <gtest/gtest.h>

#include "engine/data/Files.h"
#include "engine/data/Record.h"
#include "engine/net/CurlHttp.h"
#include "engine/net/InProcessHttp.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/web/WebRequests.h"
#include "framework/services/identity/IAuthProvider.h"
#include "localservices/Loopback.h"
#include "testing/RecordedAnalytics.h"
#include "testing/Stage.h"
#include "vendors/backend/BackendAddress.h"

namespace KvKit {
namespace {

namespace fs = std::filesystem;

void StartFramework(Testing::Stage& stage, const std::function<void()>& betweenFrames = [] {}) {
  System<Scenes>().Register("Game", [](Object&) {});
  KvApp::Initialize({.GameFirstScene = "Game"});
  // The comma runs `betweenFrames` before each check, which gives a test with real sockets a place
  // to wait for them.
  stage.PassUntil([&] { return betweenFrames(), System<Scenes>().IsLoaded("Game"); }, 60);
}

// The content "city" in the variant ".hd", on a server of the test's own. The local services sign guests in.
class DLCTest : public testing::Test {
 protected:
  DLCTest() {
    Publish("first", "a1");
    Start();
  }

  void Start() {
    // Goes in before the framework starts, so that requests made during start-up reach Respond as
    // well.
    http = &stage.Runtime().Provide<IHttp, InProcessHttp>([this](const HttpRequest& call) { return Respond(call); });
    StartFramework(stage);
    // A manager of the test's own, so that its reports go to `analytics`.
    dlc = &stage.Runtime().Provide<DLCManager>(analytics);
    http->Requests.clear();
  }

  DelayedResponse Respond(const HttpRequest& request) {
    // An empty answer ends the connection, which the manager sees as status 0.
    if (isServerStopped) return {};
    if (request.Url.contains("/dlc/v1/dlcs/")) {
      // The token is the second header. Until a test sets `rejectedToken`, the empty optional
      // equals no string, so no call is refused.
      if (request.Headers.at(1).Value == rejectedToken) return HttpResponse{.Status = 401};
      return HttpResponse{.Status = 200, .Body = ToJson(metadata)};
    }
    // Only the address in the current metadata has content; the rest, such as signing in, goes to
    // the local services.
    if (request.Url == metadata.url) return HttpResponse{.Status = 200, .Body = bytes};
    return services.Handle(request);
  }

  void Publish(const std::string& text, const std::string& version) {
    // The padding makes the bundle a little over 10,000 bytes, enough for a slow download to be
    // watched.
    bytes = AssetBundle({{"name.txt", text}, {"padding", std::string(10'000, '.')}}).Encode();
    // The checksum belongs to the bytes as they are now; a test that edits `bytes` later gets a
    // mismatch.
    metadata = {"city.hd",
                "https://files.test/" + version,
                "bundle",
                version,
                77,
                10,
                std::to_string(AssetBundle::Checksum(bytes)),
                "crc32"};
  }

  void PutOnDevice() {
    // Must come first, because SetLocalPath ignores the folder in a release build.
    System<PlatformInfo>().IsDebugBuild = true;
    dlc->SetLocalPath(device.Path() / "content");
    // The metadata lies under the store's name, the bundle at the url taken as a path from the
    // folder.
    ASSERT_TRUE(WriteFile(device.Path() / "content/google/city.hd.json", ToJson(metadata)));
    ASSERT_TRUE(WriteFile(device.Path() / "content" / metadata.url, bytes));
  }

  std::string TextOf(const std::shared_ptr<DLCRequest>& request) {
    const BundlePtr bundle = stage.Await(request->Bundle());
    return std::string(bundle ? bundle->Read("name.txt").value() : "nothing");
  }
  std::string Fetch() { return TextOf(dlc->Fetch("city", ".hd")); }

  std::vector<fs::path> CachedBundles() const {
    std::vector<fs::path> files;
    std::error_code ignored;
    for (const auto& entry : fs::recursive_directory_iterator(stage.DataFolder() / "Bundles", ignored))
      if (entry.is_regular_file()) files.push_back(entry.path());
    return files;
  }

  // The latest report of this event.
  std::string Reported(std::string_view event) const {
    const auto isIt = [&](const std::string& report) { return report.starts_with(event); };
    const auto found = std::find_if(analytics.Reports.rbegin(), analytics.Reports.rend(), isIt);
    return found == analytics.Reports.rend() ? "" : *found;
  }

  LocalServices::Services services{{.Now = [] { return System<Clock>().UtcNow(); }}};
  DLCMetadata metadata;
  std::string bytes;
  bool isServerStopped = false;
  std::optional<std::string> rejectedToken;
  Testing::RecordedAnalytics analytics;
  Testing::TemporaryFolder device;
  // Declared after the services, the analytics and the folder, so it is destroyed before them; its
  // modules refer to some of these.
  Testing::Stage stage;
  InProcessHttp* http = nullptr;
  DLCManager* dlc = nullptr;
};

TEST_F(DLCTest, DownloadsOnceWithRisingProgressAndThenNeedsNoServer) {
  http->BytesPerSecond = 400;  // slow enough for two checks of the watchdog
  const auto request = dlc->Fetch("city", ".hd");
  std::string order;
  request->FetchedMetadataCallback.Listen(*request, [&](const DLCMetadata& found) { order += found.content_id; });
  request->Bundle().Then([&](auto&) { order += " caller"; });
  const auto listening = dlc->OnFetchAssetBundle.Listen([&] { order += " event"; });
  std::vector<float> progress;
  stage.PassUntil([&] { return progress.push_back(request->Progress()), request->Bundle().IsFinished(); }, 60);
  EXPECT_EQ(TextOf(request), "first");
  EXPECT_EQ(order, "a1 caller event");
  EXPECT_TRUE(std::ranges::is_sorted(progress));
  EXPECT_NEAR(progress[progress.size() / 2], 0.5, 0.1);
  EXPECT_EQ(request->Progress(), 1);
  EXPECT_FLOAT_EQ(request->DownloadedInKb(), static_cast<float>(bytes.size()) / 1024);
  const std::string report = Reported("kv_dlc_content_download");
  // About 10,000 bytes at 400 a second take just over 25 seconds.
  EXPECT_TRUE(report.contains("dlc_name=city dlc_size=77 download_time=25.")) << report;
  EXPECT_TRUE(report.ends_with("http_status=200 last_progress=1")) << report;

  EXPECT_EQ(Fetch(), "first");
  EXPECT_EQ(http->Count("GET", "/a1"), 1);

  stage.Restart();
  Start();
  isServerStopped = true;
  stage.ExpectLog("Failed fetching metadata of dlc [city.hd] with error: 0 ");
  EXPECT_EQ(Fetch(), "first");
  EXPECT_TRUE(Reported("kv_dlc_metadata_download").contains("error_code=0 http_status=The connection ended"));
}

TEST_F(DLCTest, ASlowDownloadOfUnannouncedLengthIsMeasuredByItsMetadata) {
  http->AnnouncesLength = false;
  http->BytesPerSecond = 400;
  const auto request = dlc->Fetch("city", ".hd");
  // After 13 seconds 5,200 bytes have come, about 5.1 KB; against the metadata's raw_size of 10
  // that is 0.51.
  stage.Pass(13, 0.1);
  EXPECT_NEAR(request->Progress(), 0.5, 0.1);
  EXPECT_EQ(TextOf(request), "first");
  EXPECT_EQ(request->Progress(), 1);
}

TEST_F(DLCTest, ANewVersionReplacesTheOldOneOnlyWhenItHasArrived) {
  Fetch();
  Publish("second", "b2");
  // Changed after the checksum was taken, so the download arrives complete but is refused.
  bytes.back() = '!';
  stage.ExpectLog("Failed downloading dlc: city.hd");
  EXPECT_EQ(Fetch(), "nothing");
  EXPECT_TRUE(Reported("kv_dlc_content_error").ends_with("reason=The bundle's checksum is wrong"));
  // The old bundle and its metadata must both survive a failed replacement, since the next
  // fallback needs the pair.
  ASSERT_EQ(CachedBundles().size(), 1);
  EXPECT_EQ(DLCManager::FetchFromCache("city", ".hd").value().content_id, "a1");

  Publish("second", "b2");
  EXPECT_EQ(Fetch(), "second");
  ASSERT_EQ(CachedBundles().size(), 1);
  EXPECT_TRUE(ReadFile(stage.DataFolder() / "google/city.hd.json").value().contains(R"("content_id":"b2")"));

  dlc->DeleteFromCache("city", ".hd");
  EXPECT_TRUE(CachedBundles().empty());
  EXPECT_FALSE(DLCManager::FetchFromCache("city", ".hd"));
}

TEST_F(DLCTest, DownloadsADamagedCacheFileAgain) {
  Fetch();
  bytes.back() = '!';
  ASSERT_TRUE(WriteFile(CachedBundles().at(0), bytes));
  // Restores the bytes that the server sends; only the file in the cache stays damaged.
  Publish("first", "a1");
  EXPECT_EQ(Fetch(), "first");
  EXPECT_EQ(http->Count("GET", "/a1"), 2);
}

TEST_F(DLCTest, AStalledDownloadEndsByItsTimeoutOrAtTheSecondCheck) {
  http->StallsAfter = bytes.size() / 2;
  // With a raw_size of 100 the timeout of 4 seconds ends the download first; with 10 it is the
  // watchdog that aborts it, at 20 seconds.
  for (const auto& [kilobytes, reason, seconds] :
       {std::tuple{100, "No response within 4 seconds", "4."}, {10, AbortedError, "20."}}) {
    metadata.raw_size = kilobytes;
    stage.ExpectLog("Failed downloading dlc: city.hd");
    const auto request = dlc->Fetch("city", ".hd");
    stage.Pass(1);
    System<Clock>().SetUtcNow(System<Clock>().UtcNow() - TimeSpan::FromHours(1));  // durations ignore the date
    EXPECT_EQ(TextOf(request), "nothing");
    EXPECT_TRUE(Reported("kv_dlc_content_error").ends_with(reason));
    EXPECT_TRUE(Reported("kv_dlc_content_download").contains(std::string("download_time=") + seconds))
        << Reported("kv_dlc_content_download");
  }
  EXPECT_TRUE(CachedBundles().empty());
}

TEST_F(DLCTest, FallsBackToTheCacheWhenTheServersMetadataIsInvalid) {
  // Fills the cache with the version that each invalid answer below must fall back to.
  Fetch();
  // Names and ids that contain a path or a zero byte must not become file names. The length 8
  // keeps the zero byte in the string, and 4294967296 is one more than a 32-bit checksum can hold.
  const std::function<void(DLCMetadata&)> faults[] = {
      [](auto& m) { m.dlc_name = ""; },
      [](auto& m) { m.dlc_name = "../EngineStore"; },
      [](auto& m) { m.dlc_name = "/city"; },
      [](auto& m) { m.dlc_name = std::string("Game.db\0", 8); },
      [](auto& m) { m.url = ""; },
      [](auto& m) { m.content_type = ""; },
      [](auto& m) { m.content_id = ""; },
      [](auto& m) { m.content_id = "../b2"; },
      [](auto& m) { m.content_id = std::string(33, 'b'); },
      [](auto& m) { m.dlc_size = 0; },
      [](auto& m) { m.raw_size = -1; },
      [](auto& m) { m.integrity = "-1"; },
      [](auto& m) { m.integrity = "12x"; },
      [](auto& m) { m.integrity = "4294967296"; },
      [](auto& m) { m.integrity_algorithm = ""; },
  };
  for (const auto& fault : faults) {
    // Undoes the fault of the round before.
    Publish("second", "b2");
    fault(metadata);
    stage.ExpectLog("Server returned success (200 OK) but no valid metadata of dlc [city.hd] was found");
    EXPECT_EQ(Fetch(), "first") << ToJson(metadata);
  }
}

TEST_F(DLCTest, SendsTheGameUsersTokenButSignsNobodyIn) {
  Fetch();
  EXPECT_EQ(KvApp::Auth().GetGameUserId(), "");
  stage.Await(KvApp::Auth().LoginWithInstallation());
  TextOf(dlc->Fetch("../a b?"));

  // Signing in sent requests of its own; only the two for metadata are compared.
  std::erase_if(http->Requests, [](const HttpRequest& request) { return !request.Url.contains("/dlc/"); });
  ASSERT_EQ(http->Requests.size(), 2);
  const HttpRequest& first = http->Requests[0];
  EXPECT_EQ(first.Url,
            "https://api-dev.corvane.example/dlc/v1/dlcs/city.hd/download?store=google&scale-suffix=default");
  EXPECT_TRUE(http->Requests[1].Url.contains("/dlcs/..%2Fa%20b%3F/download?"));
  ASSERT_EQ(first.Headers.size(), 2);
  EXPECT_EQ(first.Headers[0].Name, "X-Corvane-Bundle-Id");
  EXPECT_EQ(first.Headers[1].Name, "x-corvane-game-user-id-token");
  EXPECT_EQ(first.Headers[1].Value, "");
  EXPECT_EQ(http->Requests[1].Headers.at(1).Value, stage.Await(KvApp::Auth().GetGameIdToken(Providers::Backend)).Token);
}

TEST_F(DLCTest, DoesNotSendARejectedTokenAgain) {
  stage.Await(KvApp::Auth().LoginWithInstallation());
  Fetch();
  rejectedToken = stage.Await(KvApp::Auth().GetGameIdToken(Providers::Backend)).Token;
  stage.Pass(1);
  Publish("second", "b2");
  stage.ExpectLog("Failed fetching metadata of dlc [city.hd] with error: 401");
  // The refusal falls back to the cached version and drops the token, so the next fetch sends a
  // new one and gets the server's version.
  EXPECT_EQ(Fetch(), "first");
  EXPECT_EQ(Fetch(), "second");
}

TEST_F(DLCTest, ContentOnTheDeviceNeverAsksTheServer) {
  dlc->SetLocalPath(device.Path());
  EXPECT_EQ(dlc->LocalPath(), Assets::FindFolder()) << "A release build keeps its folder";

  metadata.url = "bundles/city";
  PutOnDevice();
  EXPECT_EQ(Fetch(), "first");

  bytes.back() = '!';
  PutOnDevice();
  stage.ExpectLog("checksum is wrong");
  EXPECT_EQ(Fetch(), "nothing");

  Publish("outside", "a1");
  // PutOnDevice does write a file at this address, beside the folder, so it is the path that is
  // refused and not a missing file.
  metadata.url = "../city";
  PutOnDevice();
  stage.ExpectLog("no valid metadata found for city.hd in (");
  stage.ExpectLog("Can't find metadata for dlc: city.hd");
  EXPECT_EQ(Fetch(), "nothing");
  EXPECT_TRUE(http->Requests.empty());
  EXPECT_TRUE(analytics.Reports.empty());
}

TEST(DLCOverSockets, TheSampleOfTheLocalServicesLoadsAgainWhenTheyHaveStopped) {
  // Optional, so that the test can stop the server midway by destroying it.
  std::optional<LocalServices::Loopback> server(std::in_place, LocalServices::Settings{});
  Testing::Stage stage;
  auto& http = stage.Runtime().Provide<IHttp, CurlHttp>();
  // Set before the framework starts, so that nothing is sent to the default addresses.
  System<KvServerAddresses>().Development = System<Vendors::BackendAddress>().Url = server->Address();
  StartFramework(stage, [&] { http.WaitForActivity(50); });
  const Task<> login = KvApp::Auth().LoginWithInstallation();
  stage.PassUntil([&] { return http.WaitForActivity(50), login.HasSucceeded(); });
  const auto fetch = [&](const char* name) {
    const Task<BundlePtr> bundle = KvApp::DLC().Fetch(name)->Bundle();
    stage.PassUntil([&] { return http.WaitForActivity(50), bundle.IsFinished(); });
    return stage.Await(bundle);
  };

  ASSERT_TRUE(fetch("sample"));
  stage.ExpectLog("Failed fetching metadata of dlc [unknown] with error: 404");
  stage.ExpectLog("Can't find metadata for dlc: unknown");
  EXPECT_FALSE(fetch("unknown"));

  server.reset();
  stage.ExpectLog("Failed fetching metadata of dlc [sample] with error: 0");
  // The metadata request fails with status 0, and both the metadata and the bundle come from the
  // cache filled above.
  const BundlePtr cached = fetch("sample");
  ASSERT_TRUE(cached);
  EXPECT_TRUE(cached->Read("Greeting.txt").value().contains("downloaded bundle"));
}

}  // namespace
}  // namespace KvKit
