#include "framework/services/saves/BackendCloudStorage.h"

#include <gtest/gtest.h>

#include "engine/net/CurlHttp.h"
#include "framework/core/app/KvApp.h"
#include "framework/services/identity/KvAuth.h"
#include "localservices/Loopback.h"
#include "testing/GameStage.h"
#include "vendors/backend/BackendAddress.h"

namespace KvKit {
namespace {

struct ShortRetries final : ICloudStorageCustomParams {
  TimeSpan MaxDownloadRetryTime() const override { return TimeSpan::FromSeconds(2); }
  TimeSpan MaxUploadRetryTime() const override { return {}; }
  TimeSpan MaxOperationRetryTime() const override { return {}; }
};

TEST(BackendCloudStorage, ObeysTheLimitsOfSizeAndRetryTime) {
  Testing::GameStage stage;
  const ShortRetries retries;
  const auto storage = CloudStorageFactory::Create(KvApp::Auth(), &retries);
  const std::string path = "a b/" + KvApp::Auth().GetGameUserId();
  stage.Await(storage->UploadFile(path, "12345", {}));
  EXPECT_EQ(stage.Await(storage->DownloadFile(path, 5)), "12345");
  stage.ExpectLog("The file is larger than 4 bytes");
  EXPECT_THROW(stage.Await(storage->DownloadFile(path, 4)), KvException);

  const auto metadata = stage.Await(storage->ToKvCloudStorageMetadataAsync({.path = path}));
  EXPECT_EQ(metadata.DownloadUrl, stage.Http.Requests.front().Url);
  EXPECT_THROW(stage.Await(storage->ToKvCloudStorageMetadataAsync({.path = "other/" + path})),
               Vendors::FileStorageError);

  stage.Http.Requests.clear();
  stage.Services.Add({.Times = LocalServices::Trouble::Always, .Status = 503});
  stage.ExpectLog("503");
  stage.ExpectLog("503");
  EXPECT_THROW(stage.Await(storage->UploadFile(path, "", {})), KvException);
  EXPECT_THROW(stage.Await(storage->DownloadFile(path, 5)), KvException);
  EXPECT_EQ(stage.Http.Count("PUT", ""), 1);
  EXPECT_EQ(stage.Http.Count("GET", ""), 3);
}

TEST(BackendCloudStorage, TheLargestFileCrossesARealConnection) {
  Testing::Stage stage;
  const LocalServices::Loopback server({}, {.Timeout = 300});
  System<Vendors::BackendAddress>().Url = server.Address();
  auto& http = stage.Runtime().Provide<IHttp, CurlHttp>();
  const auto finish = [&](auto task) {
    for (; task.IsRunning(); stage.Pass(0.001, 0.001)) http.WaitForActivity(100);
    return stage.Await(task);
  };
  const auto auth = KvAuthFactory::Create();
  const auto storage = CloudStorageFactory::Create(*auth, nullptr);
  finish(auth->LoginWithInstallation());

  std::string bytes(100 << 20, '\0');
  bytes.back() = '\xff';
  finish(storage->UploadFile(auth->GetGameUserId(), bytes, {}));
  EXPECT_TRUE(finish(storage->DownloadFile(auth->GetGameUserId(), std::ssize(bytes))) == bytes);
}

}  // namespace
}  // namespace KvKit
