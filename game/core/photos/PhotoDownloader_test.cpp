#include "game/core/photos/PhotoDownloader.h"

#include <gtest/gtest.h>

#include "engine/assets/PictureFile.h"
#include "engine/net/InProcessHttp.h"
#include "framework/core/logging/KvException.h"
#include "testing/Stage.h"

namespace Gavelon {
namespace {

TEST(PhotoDownloader, FetchesEachPhotoOnceUnlessItFails) {
  Testing::Stage stage;
  HttpResponse response = {.Status = 200, .Body = EncodePng({.Width = 1, .Height = 1, .Rgba = {1, 2, 3, 4}})};
  auto& http = stage.Runtime().Provide<IHttp, InProcessHttp>([&](const HttpRequest&) { return response; });
  PhotoDownloader photos;

  EXPECT_EQ(photos.Get("").Result()->Key, "PlayerPhotos/img_guest");
  const auto first = photos.Get("https://photos/1"), second = photos.Get("https://photos/1");
  stage.Pass(0.1);
  EXPECT_EQ(first.Result()->Rgba[2], 3);
  EXPECT_EQ(first.Result(), second.Result());
  EXPECT_EQ(photos.Get("https://photos/1").Result(), first.Result());
  EXPECT_EQ(http.Requests.size(), 1u);

  response.Status = 503;
  EXPECT_THROW(stage.Await(photos.Get("https://photos/2")), KvException);
  response.Status = 200;
  const auto later = photos.Get("https://photos/2");
  stage.Pass(0.1);
  EXPECT_TRUE(later.HasSucceeded());
}

}  // namespace
}  // namespace Gavelon
