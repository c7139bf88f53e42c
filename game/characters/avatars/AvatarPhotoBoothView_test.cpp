/*
 * Checks the booth from outside: by the PNG files it leaves, the pictures that AvatarController
 * returns and the requests that reach the server. Pixels are compared where the content matters,
 * and pointers where the question is whether a picture was replaced. InvalidateCachedAvatarImages
 * drops pictures from memory, so that what follows has to come from the files, as in a new run.
 */
#include "game/characters/avatars/AvatarPhotoBoothView.h"

#include <fmt/ranges.h>
#include <gtest/gtest.h>
#include <linux/capability.h>
#include <set>
#include <sys/syscall.h>
#include <unistd.h>

#include "engine/data/Encoding.h"
#include "engine/data/Files.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "game/characters/avatars/screens/AvatarImage.h"
#include "game/core/api/RequestSignals.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

using enum AvatarImageSize;
using Request = AvatarRequestPhotoSignal;
using Names = std::set<std::string>;

constexpr char Bun[] = R"({"slotData":[{"category":7,"partName":"hair-bun"}]})";
constexpr char Mop[] = R"({"slotData":[{"category":7,"partName":"hair-mop"}]})";

// A folder in which nothing can be created or deleted while this object lives, not even by root.
class ReadOnlyFolder {
 public:
  // 0555 takes away the right to write, which creating and deleting files in a folder need.
  explicit ReadOnlyFolder(std::filesystem::path path) : folder(std::move(path)) { Set(0555, false); }
  ~ReadOnlyFolder() { Set(0700, true); }

 private:
  // Root may write whatever the mode says, through the capability CAP_DAC_OVERRIDE, so that is
  // switched off as well. This applies to the calling thread.
  void Set(int mode, bool isRootExempt) const {
    std::filesystem::permissions(folder, std::filesystem::perms(mode));
    __user_cap_header_struct header{.version = _LINUX_CAPABILITY_VERSION_3, .pid = 0};
    __user_cap_data_struct sets[_LINUX_CAPABILITY_U32S_3];
    syscall(SYS_capget, &header, sets);
    constexpr unsigned ignoresModes = 1u << CAP_DAC_OVERRIDE;
    sets[0].effective &= ~ignoresModes;
    // Lowering `effective` leaves `permitted` alone, which is why the capability can be raised
    // again. The mask with `permitted` keeps the bit at 0 for an ordinary user, for whom capset
    // would refuse it.
    if (isRootExempt) sets[0].effective |= sets[0].permitted & ignoresModes;
    syscall(SYS_capset, &header, sets);
  }

  std::filesystem::path folder;
};

struct AvatarPhotosTest : testing::Test {
  AvatarResultPhotosSignal Take(Request request) { return stage.Await(booth.TakePhotos(std::move(request))); }

  // All PNG files in the data folder, relative to the cache.
  Names Files() const {
    Names names;
    // Searches the whole data folder, so a file that escaped from the cache would show up with
    // "../" in its name.
    for (const auto& file : std::filesystem::recursive_directory_iterator(stage.DataFolder()))
      if (file.path().extension() == ".png") names.insert(file.path().lexically_relative(cache));
    return names;
  }

  std::vector<AvatarDocument> RandomAvatars(int count, const std::string& id) {
    // One request for all of them, and so one CharacterRandomizer. The empty sizes give documents
    // without pictures.
    Request request;
    while (count--) request.AddRandom(id, {});
    std::vector<AvatarDocument> documents;
    for (const std::string& json : Take(request).jsons) documents.push_back(AvatarDocument::Parse(json).value());
    return documents;
  }

  Testing::GameStage stage;
  AvatarController& avatars = stage.GetService<AvatarController>();
  AvatarPhotoBoothView& booth = stage.GetService<AvatarPhotoBoothView>();
  std::filesystem::path cache = stage.DataFolder() / "AvatarCache";
};

TEST_F(AvatarPhotosTest, ThreeOpponentsGiveNineDifferentFilesOneAFrame) {
  const auto match = booth.TakePhotos(Request().AddRandom("1").AddRandom("2").AddRandom("3"));
  const auto league = booth.TakePhotos(Request().Add("league_7", Bun, {MEDIUM}).Add("league_8", Mop, {}));
  std::vector<std::string> order;
  stage.PassUntil([&] {
    const std::size_t before = order.size();
    for (const std::string& name : Files())
      if (std::ranges::count(order, name) == 0) order.push_back(name);
    // A step may add one file at most, and the second request's file comes after the nine of the
    // first. league_8 asks for no sizes, so it has a result but no file.
    EXPECT_LE(order.size(), before + 1);
    return league.IsFinished();
  });
  EXPECT_EQ(fmt::to_string(fmt::join(order, " ")),
            "1_FULL.png 1_MEDIUM.png 1_ZOOM.png 2_FULL.png 2_MEDIUM.png 2_ZOOM.png 3_FULL.png 3_MEDIUM.png 3_ZOOM.png "
            "league_7_MEDIUM.png");
  Names contents;
  for (const std::string& name : order) contents.insert(ReadFile(cache / name).value());
  EXPECT_EQ(contents.size(), 10u);
  EXPECT_EQ(match.Result().ids, (std::vector<std::string>{"1", "2", "3"}));
  EXPECT_EQ(league.Result().jsons, (std::vector<std::string>{Bun, Mop}));
}

TEST_F(AvatarPhotosTest, NoReadyMadeAvatarRepeatsUntilAllAreUsed) {
  Names seen;
  // There are 30 ready-made avatars. The first 30 draws give each of them once, so the 31st has to
  // be one of those.
  const std::vector<AvatarDocument> drawn = RandomAvatars(31, "1");
  for (const AvatarDocument& avatar : std::span(drawn).first(30)) seen.insert(avatar.ToJson());
  EXPECT_EQ(seen.size(), 30u);
  EXPECT_TRUE(seen.contains(drawn.back().ToJson()));
}

TEST_F(AvatarPhotosTest, NoOpponentLooksLikeThePlayer) {
  const AvatarDocument player = RandomAvatars(1, "myself").front();
  Take(Request().Add("myself", player.ToJson()));
  avatars.InvalidateCachedAvatarImages();  // as after a restart
  // With 30 ready-made avatars, 29 draws would nearly always include the player's if nothing
  // compared them. Replacing that one makes 30 draws, so the supply still lasts.
  for (const AvatarDocument& opponent : RandomAvatars(29, "1")) EXPECT_NE(opponent.ToJson(), player.ToJson());
}

TEST_F(AvatarPhotosTest, AnAssembledAvatarFollowsTheProbabilitiesAndThePlayersItems) {
  using enum AvatarSlotCategory;
  stage.LoadConfiguration();
  // 100 puts a hat on every avatar, and 0 rules out facial hair.
  booth.RandomSettings = {.isRandomJson = false, .showProbability = {{Head, 100}, {FacialHair, 0}}};
  const auto hatsOf = [&](const std::string& id) {
    Names hats;
    for (const AvatarDocument& avatar : RandomAvatars(12, id)) {
      hats.insert(avatar.GetPart(Head));
      EXPECT_EQ(avatar.GetPart(FacialHair), "");
      EXPECT_EQ(avatar.GetColor(Hair), avatar.GetColor(FacialHair));
      EXPECT_EQ(avatar.GetColor(Hair), avatar.GetColor(Face));
    }
    return hats;
  };
  // The player's own avatar is assembled from owned items, here a single hat, while opponents get
  // others too.
  EXPECT_EQ(hatsOf("myself"), Names{"head-cap"});
  EXPECT_GT(hatsOf("1").size(), 1u);
}

TEST_F(AvatarPhotosTest, WhatOtherPlayersSendStaysInTheCacheAndGetsAResult) {
  const auto result = Take(Request().Add("league_1", "{").Add("league_2", "").Add("league_/../../x", Bun, {ZOOM}));
  EXPECT_EQ(result.jsons, (std::vector<std::string>{"{", "", Bun}));
  // The slashes of the id are encoded, so it remains one file name inside the cache. The two
  // unreadable texts leave no files.
  EXPECT_EQ(Files(), Names{"league_%2F..%2F..%2Fx_ZOOM.png"});
  avatars.InvalidateCachedAvatarImages();
  EXPECT_TRUE(avatars.GetTexture("league_/../../x", ZOOM));
}

TEST_F(AvatarPhotosTest, ANewPictureReplacesTheOldOneAndZoomMarksACompleteSet) {
  EXPECT_FALSE(avatars.GetTexture("1", ZOOM));
  Take(Request().Add("1", Bun));
  const PicturePtr bun = avatars.GetTexture("1", FULL);
  const auto redrawing = booth.TakePhotos(Request().Add("1", Mop));
  stage.PassUntil([&] { return avatars.GetTexture("1", FULL) != bun; });
  // FULL already shows Mop, so the set is mixed now. The missing ZOOM file makes the next start
  // take the pictures again.
  EXPECT_FALSE(avatars.Exists("1", ZOOM));
  stage.Await(redrawing);
  const PicturePtr mop = avatars.GetTexture("1", FULL);
  EXPECT_TRUE(mop->Rgba != bun->Rgba);
  avatars.InvalidateCachedAvatarImages();
  EXPECT_TRUE(avatars.GetTexture("1", FULL)->Rgba == mop->Rgba);
}

TEST_F(AvatarPhotosTest, AFailedWriteLeavesNoOutdatedFile) {
  stage.Await(booth.EnsureMyselfPhotos());
  EXPECT_TRUE(stage.Await(avatars.Model.SaveAvatarData(Mop)));
  std::filesystem::create_directory(cache / "myself_FULL.png.new");  // blocks the temporary file of WriteFile
  // FULL can't be written now. If the file of the first set stayed, EnsureMyselfPhotos would find
  // all three sizes, and the old avatar would come back once the memory is dropped.
  Take(Request().Add("myself", Mop));
  const PicturePtr mop = avatars.GetMyselfTexture(FULL);

  avatars.InvalidateCachedAvatarImages();
  stage.Await(booth.EnsureMyselfPhotos());
  EXPECT_TRUE(avatars.GetMyselfTexture(FULL)->Rgba == mop->Rgba);
}

TEST_F(AvatarPhotosTest, FilesThatCannotBeDeletedNeverShowTheNextUserThePreviousOne) {
  stage.ChangePlayer([](auto& player) { player.avatar = ToBase64(Bun); });
  stage.Await(booth.EnsureMyselfPhotos());
  const PicturePtr previous = avatars.GetMyselfTexture(FULL);
  stage.ChangePlayer([](auto& player) { player.avatar = ToBase64(Mop); });
  // From here on the previous user's files stay on the disk, so hiding them can't depend on
  // deleting them.
  const ReadOnlyFolder folder(cache);
  stage.GetService<SignalDispatcher>().Dispatch<GameUserChangedSignal>();
  EXPECT_FALSE(avatars.GetMyselfTexture(FULL));
  stage.Await(booth.EnsureMyselfPhotos());
  EXPECT_FALSE(avatars.GetMyselfTexture(FULL)->Rgba == previous->Rgba);
}

TEST_F(AvatarPhotosTest, APrefixAppliesToTheIdAlone) {
  avatars.DeleteCachedFiles("league_");  // there is no folder yet
  Take(Request().Add("myself", Bun, {ZOOM}).Add("league_7", Mop, {ZOOM}));
  const PicturePtr own = avatars.GetMyselfTexture(ZOOM), other = avatars.GetTexture("league_7", ZOOM);
  avatars.InvalidateCachedAvatarImages("league_");
  EXPECT_EQ(avatars.GetMyselfTexture(ZOOM), own);
  EXPECT_NE(avatars.GetTexture("league_7", ZOOM), other);

  // This is the start of the folder's name but of no id, so nothing is deleted.
  avatars.DeleteCachedFiles("AvatarCache");
  avatars.DeleteCachedFiles("league_");
  EXPECT_EQ(Files(), Names{"myself_ZOOM.png"});
  EXPECT_FALSE(avatars.GetTexture("league_7", ZOOM));
  avatars.DeleteCachedFiles();
  EXPECT_FALSE(std::filesystem::exists(cache));
  EXPECT_FALSE(avatars.GetMyselfTexture(ZOOM));
  for (const std::string& line : stage.Log()) EXPECT_FALSE(line.contains("Could not delete"));
}

TEST_F(AvatarPhotosTest, AChangeOfTheUserEndsTheOwnPicturesThatAreUnderWay) {
  const auto request = booth.TakePhotos(Request().Add("myself", Bun).Add("league_7", Mop, {ZOOM}));
  // The own FULL picture exists, and MEDIUM and ZOOM are still to come. The change of user removes
  // the first and skips the other two, while the same request goes on to league_7.
  stage.PassUntil([&] { return avatars.Exists("myself", FULL); });
  stage.GetService<SignalDispatcher>().Dispatch<GameUserChangedSignal>();
  stage.Await(request);
  EXPECT_EQ(Files(), Names{"league_7_ZOOM.png"});
  EXPECT_FALSE(avatars.GetMyselfTexture(FULL));
}

TEST_F(AvatarPhotosTest, AFirstAvatarThatWaitsForTheBoothNeverReachesTheNextUser) {
  Request crowd;
  // At one picture a frame these keep the booth busy for 30 frames, and the first avatar has to
  // wait behind them.
  for (int row = 0; row < 30; ++row) crowd.Add("league_7", Mop, {ZOOM});
  const auto busy = booth.TakePhotos(crowd);
  const auto first = booth.EnsureMyselfPhotos();
  stage.Pass(0.2);  // the server has reported that there is no avatar

  stage.ChangePlayer([](auto& player) { player.avatar = ToBase64(Bun); });
  stage.GetService<SignalDispatcher>().Dispatch<GameUserChangedSignal>();
  ASSERT_TRUE(busy.IsRunning());
  stage.Await(booth.EnsureMyselfPhotos());
  stage.Await(first);

  // The random avatar meant for the previous user must not be saved over Bun, which belongs to the
  // next one.
  EXPECT_EQ(stage.Http.Count("PUT", "/avatar/customization"), 0);
  Take(Request().Add("bun", Bun, {ZOOM}));
  ASSERT_TRUE(avatars.GetMyselfTexture(ZOOM));
  EXPECT_TRUE(avatars.GetMyselfTexture(ZOOM)->Rgba == avatars.GetTexture("bun", ZOOM)->Rgba);
}

TEST_F(AvatarPhotosTest, ImagesShareOneNewAvatarWhileTheBoothServesOthers) {
  System<Scenes>().Register("Mirrors", [](Object& root) {
    AddAvatarImage(root, "Figure", FULL).Sized(200, 300);
    AddAvatarImage(root, "Face", ZOOM).Sized(200, 200);
  });
  const auto picture = [&](const char* name) { return stage.Get<Image>(name).Style.picture; };
  ASSERT_TRUE(WriteFile(cache / "myself_ZOOM.png", "damaged"));
  booth.TakePhotos(Request().Add("league_7", Bun));
  stage.Open("Mirrors");
  stage.PassUntil([&] { return picture("Figure") && picture("Face"); });

  EXPECT_EQ(picture("Face"), avatars.GetMyselfTexture(ZOOM));
  // Both images need pictures at the same time but share one task, so there is one load and one
  // save. Separate tasks could each save a random avatar of their own.
  EXPECT_EQ(stage.Http.Count("GET", "/avatar/customization"), 1);
  EXPECT_EQ(stage.Http.Count("PUT", "/avatar/customization"), 1);
  const std::string saved = FromBase64(stage.StoredPlayer().avatar).value();
  EXPECT_NE(saved, Bun);
  Take(Request().Add("saved", saved, {FULL}));
  EXPECT_TRUE(picture("Figure")->Rgba == avatars.GetTexture("saved", FULL)->Rgba);
}

}  // namespace
}  // namespace Gavelon
