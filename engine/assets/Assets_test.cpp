/*
 * Tests the reading of texts and pictures from a small folder on disk, then what builds on it:
 * images that load, downloaded pictures and remote content. Loads and downloads advance only when
 * a test calls runtime.Frame, so the tests decide what happens before and after each result. The
 * fixture writes its files anew for every test and removes them afterwards.
 */
#include "engine/assets/Assets.h"

#include <fstream>
#include <gtest/gtest.h>
#include <turbojpeg.h>

#include "engine/assets/PictureFile.h"
#include "engine/assets/RemoteContent.h"
#include "engine/core/Console.h"
#include "engine/core/Scenes.h"
#include "engine/core/Waits.h"
#include "engine/drawing/Drawings.h"
#include "engine/net/InProcessHttp.h"
#include "engine/ui/Image.h"

namespace Engine {
namespace {

class AssetsTest : public testing::Test {
 protected:
  AssetsTest() {
    System<Console>().quiet = true;
    // Lies beside assets/, so the paths with ".." below would reach a real file if they were
    // followed.
    Write("secret.txt", "secret");
    Write("assets/Texts/Deep/b.txt", "b");
    Write("assets/Texts/a.json", "{}");
    // Serves two tests: TextsIn must leave it out, and ReadPicture must cope with a picture that
    // can't be decoded.
    Write("assets/Texts/c.png", "no picture");
    Write("assets/Faces/small.png", EncodePng({.Width = 2, .Height = 1, .Rgba = {1, 2, 3, 255, 4, 5, 6, 255}}));
  }
  ~AssetsTest() { std::filesystem::remove_all(folder); }

  void Write(const std::string& path, const std::string& bytes) {
    std::filesystem::create_directories((folder / path).parent_path());
    std::ofstream(folder / path, std::ios::binary) << bytes;
  }

  // The process id keeps test processes that run side by side out of each other's files. The
  // folder is declared before `assets`, whose initializer uses it.
  std::filesystem::path folder = testing::TempDir() + "assets_test_" + std::to_string(getpid());
  Runtime runtime;
  Assets& assets = runtime.Provide<Assets>(folder / "assets");
};

TEST_F(AssetsTest, FindsTextsByPathAndNothingOutside) {
  EXPECT_EQ(assets.ReadText("Texts/a"), "{}");
  // Capitals sort before small letters, so "Deep/b" comes before "a".
  EXPECT_EQ(assets.TextsIn("Texts"), (std::vector<std::string>{"Texts/Deep/b", "Texts/a"}));
  for (const char* path :
       {"", "Texts", "Texts/z", "../secret", "Texts/../../secret", "/etc/hostname", "Texts//a", "./Texts/a"})
    EXPECT_EQ(assets.ReadText(path), std::nullopt) << path;
  EXPECT_TRUE(assets.TextsIn("..").empty());
  EXPECT_FALSE(assets.HasPicture("../Faces/small"));
  EXPECT_TRUE(Assets().HasText("Audio/Mixer")) << "The game's own texts aren't found";
}

TEST_F(AssetsTest, EveryKeyHasAPictureButThoseThatAreMissing) {
  // 2 x 1 pixels with 4 bytes each make 8.
  EXPECT_EQ(assets.ReadPicture("Faces/small")->Rgba.size(), 8u);
  EXPECT_TRUE(assets.ReadPicture("Faces/drawn")->Rgba.empty());
  EXPECT_EQ(assets.ReadPicture("Texts/c")->Key, "Texts/c") << "A broken file is drawn from its key as well";
  assets.Missing = {"Events/new"};
  const auto replaced = assets.LoadPicture("Events/new", "Events/default");
  const auto none = assets.LoadPicture("Events/new");
  runtime.Frame(0.1);
  ASSERT_TRUE(replaced.HasSucceeded());
  EXPECT_EQ(replaced.Result()->Key, "Events/default");
  EXPECT_EQ(none.Result(), nullptr);
  // `replaced` still holds this picture, so the load finds it in the cache and finishes without
  // another frame.
  EXPECT_TRUE(assets.LoadPicture("Events/default").HasSucceeded()) << "Somebody shows it: it is there at once";
}

TEST_F(AssetsTest, AnUnknownKeyGivesAPlaceholderOrTheFallback) {
  // Knows one drawing and a placeholder, so "Faces/unknown" has neither a file nor a drawing of
  // its own.
  const DrawingFile files[] = {{"test", "draw faces/drawn faces/placeholder"}};
  runtime.Provide<Drawings>(files);
  const std::pair<std::string, std::string> cases[] = {
      {"Faces/small", "Faces/small"}, {"Faces/drawn", "Faces/drawn"}, {"Faces/unknown", "Faces/default"}};
  for (const auto& [key, loaded] : cases) {
    EXPECT_EQ(assets.HasPicture(key), key == loaded) << key;
    // Holding the picture puts even the placeholder of "Faces/unknown" into the cache. LoadPicture
    // must still choose the fallback, which it does by checking for it before the cache.
    const PicturePtr inUse = assets.ReadPicture(key);
    EXPECT_TRUE(inUse) << key;
    const auto load = assets.LoadPicture(key, "Faces/default");
    runtime.Frame(0.1);
    EXPECT_EQ(load.Result()->Key, loaded);
  }
}

TEST_F(AssetsTest, ImagesShowTheLastRequestedPictureAndReleaseItWhenDestroyed) {
  Image& image = System<Scenes>().CreateObject("image").Add<Image>();
  assets.LoadTime = 1;
  image.Load("Faces/small");
  runtime.Frame(0.5);
  image.Load("Faces/other");
  // The first load is due at 1 second and the second at 1.5. The clock now stands at 1.2, so the
  // first would have arrived if it hadn't been replaced; at 1.7 the second is there.
  runtime.Frame(0.7);
  EXPECT_EQ(image.Style.picture, nullptr) << "The first picture came late";
  runtime.Frame(0.5);
  ASSERT_TRUE(image.Style.picture);
  EXPECT_EQ(image.Style.picture->Key, "Faces/other");

  const std::weak_ptr<const Picture> held = image.Style.picture;
  // Leaves a load pending while its image is destroyed, so the test covers both the release of the
  // shown picture and the end of the task.
  image.Load("Faces/small");
  image.GetObject().Destroy();
  runtime.Frame(0.5);
  EXPECT_TRUE(held.expired());
  // Passes more than LoadTime, so a load that was still running would have had time to finish.
  runtime.Frame(2);
  EXPECT_TRUE(System<Loop>().RunningTasks().empty());
}

// The library allocates the buffer, as it is given a null pointer and a size of 0. The bytes are
// therefore copied into the string before tjFree releases them.
std::string GreyJpeg() {
  // 128 is the middle level of JPEG, which is stored as zero, so the pixel comes back exactly in
  // spite of the lossy format.
  const unsigned char pixel = 128;
  unsigned char* bytes = nullptr;
  unsigned long size = 0;
  const tjhandle writer = tjInitCompress();
  tjCompress2(writer, &pixel, 1, 1, 1, TJPF_GRAY, &bytes, &size, TJSAMP_GRAY, 90, 0);
  std::string file(reinterpret_cast<const char*>(bytes), size);
  tjFree(bytes);
  tjDestroy(writer);
  return file;
}

TEST_F(AssetsTest, DownloadsPicturesAndRefusesOtherData) {
  const std::string small = EncodePng({.Width = 1, .Height = 1, .Rgba = {9, 8, 7, 6}});
  // A well-formed PNG whose 20000 bytes match 5000 x 1 pixels, so it isn't refused for being
  // damaged.
  const std::string bomb = EncodePng({.Width = 5000, .Height = 1, .Rgba = std::vector<std::uint8_t>(20000)});
  runtime.Provide<IHttp, InProcessHttp>([&](const HttpRequest& request) -> DelayedResponse {
    if (request.Url.ends_with("/photo")) return HttpResponse{.Status = 200, .Body = small};
    if (request.Url.ends_with("/jpeg")) return HttpResponse{.Status = 200, .Body = GreyJpeg()};
    if (request.Url.ends_with("/bomb")) return HttpResponse{.Status = 200, .Body = bomb};
    if (request.Url.ends_with("/half")) return HttpResponse{.Status = 200, .Body = small.substr(0, 50)};
    return HttpResponse{.Status = 404};
  });
  const auto photo = DownloadPicture("https://faces/photo");
  const auto grey = DownloadPicture("https://faces/jpeg");
  std::vector<Task<std::expected<PicturePtr, std::string>>> refused;
  for (const char* address : {"https://faces/bomb", "https://faces/half", "https://faces/none"})
    refused.push_back(DownloadPicture(address));
  runtime.Frame(0.1);
  EXPECT_EQ((*photo.Result())->Rgba, (std::vector<std::uint8_t>{9, 8, 7, 6}));
  // The single grey value is spread over red, green and blue, and the pixel gets full opacity.
  EXPECT_EQ((*grey.Result())->Rgba, (std::vector<std::uint8_t>{128, 128, 128, 255}));
  for (auto& task : refused) EXPECT_FALSE(task.Result().has_value());
  // The refusals keep the order of the addresses, so number 2 is the one that was answered with
  // 404.
  EXPECT_EQ(refused[2].Result().error(), "HTTP status 404");
}

TEST_F(AssetsTest, RemoteContentFailsAsScriptedAndWorksTheNextTime) {
  RemoteContent& remote = System<RemoteContent>();
  remote.MissingBytes = 13'107'200;
  // 13,107,200 bytes at this speed take 10 seconds, so each frame of 1 second adds a tenth.
  remote.BytesPerSecond = 1'310'720;
  remote.FailNext(0.37, "The connection was lost");
  const auto size = remote.DownloadSize({"Background/miami"});
  // A frame of no duration is enough for the size to arrive.
  runtime.Frame(0);
  EXPECT_EQ(size.Result(), 13'107'200);

  double seen = 0;
  const auto download = [&] {
    const auto download = remote.Download({"Background/miami"});
    // The limit of 20 frames is twice what a whole download needs, and keeps a download that never
    // ends from hanging the test.
    for (int i = 0; i < 20 && !download->IsDone; ++i) {
      // Noted before each frame, so `seen` ends as the last fraction shown while the download was
      // still running.
      seen = download->Fraction;
      runtime.Frame(1);
    }
    return download;
  };
  const auto failed = download();
  EXPECT_TRUE(failed->IsDone && !failed->HasSucceeded);
  EXPECT_EQ(failed->Error, "The connection was lost");
  // Steps of a tenth would go from 0.3 to 0.4, so 37 shows that the download stopped at the
  // scripted point and showed it before failing.
  EXPECT_EQ(static_cast<int>(seen * 100), 37);
  EXPECT_TRUE(download()->HasSucceeded);
  EXPECT_EQ(remote.MissingBytes, 0);
}

}  // namespace
}  // namespace Engine
