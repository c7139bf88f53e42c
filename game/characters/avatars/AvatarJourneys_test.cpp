// The player's own avatar, from the first frame to the lobby.

#include <gtest/gtest.h>

#include "engine/data/Encoding.h"
#include "engine/data/Files.h"
#include "engine/ui/Image.h"
#include "framework/core/app/KvApp.h"
#include "framework/services/login/IKvLogin.h"
#include "game/characters/avatars/AvatarController.h"
#include "game/characters/avatars/AvatarPhotoBoothView.h"
#include "game/characters/avatars/AvatarViewer.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/router/RouterService.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

namespace fs = std::filesystem;

constexpr char Path[] = "/avatar/customization";

struct AvatarJourney : testing::Test {
  PicturePtr Shown() { return stage.Get<Image>("Avatar").Style.picture; }
  void ExpectStoredAvatarInLobby() {
    const auto stored = AvatarDocument::Parse(FromBase64(stage.StoredPlayer().avatar).value());
    ASSERT_TRUE(stored);
    ASSERT_TRUE(Shown());
    EXPECT_TRUE(Shown()->Rgba == DrawAvatar(*stored, ReferenceCamera(AvatarImageSize::FULL)).Rgba);
  }
  void StartAgain() {
    stage.Kill();
    stage.PlayToLobby();
  }
  void PassThroughRouter() {
    stage.GetService<RouterService>().OpenRouter(RoutingSource::Initialization);
    stage.PassUntil([] { return !System<Scenes>().IsLoaded(SceneNameConstants::Lobby); });
    stage.PlayToLobby();
  }
  long FileCount() const { return fs::exists(cache) ? std::ranges::distance(fs::directory_iterator(cache)) : 0; }
  int Saves() const { return stage.Http.Count("PUT", Path); }

  Testing::GameStage stage{Testing::StartAt::FirstFrame};
  fs::path cache = stage.DataFolder() / "AvatarCache";
};

TEST_F(AvatarJourney, ANewPlayerGetsAnAvatarAndKeepsIt) {
  stage.PlayToLobby();
  ExpectStoredAvatarInLobby();
  EXPECT_EQ(FileCount(), 3);

  const auto drawnAt = fs::last_write_time(cache / "myself_ZOOM.png");
  stage.Restart();
  stage.PlayToLobby();
  ExpectStoredAvatarInLobby();
  EXPECT_EQ(fs::last_write_time(cache / "myself_ZOOM.png"), drawnAt);
  EXPECT_EQ(stage.Http.Count("GET", Path), 1);

  fs::remove_all(cache);
  StartAgain();
  ExpectStoredAvatarInLobby();
  EXPECT_EQ(FileCount(), 3);
  EXPECT_EQ(Saves(), 1);
}

TEST_F(AvatarJourney, AKillBetweenTwoFilesKeepsTheFirstAvatar) {
  for (const char* button : {"Accept", "PlayAsGuest"}) {
    stage.PassUntil([&] { return stage.Find(button); }, 60);
    stage.Pass(0.5);
    stage.Tap(button);
  }
  stage.SkipTutorial();
  stage.PassUntil([&] { return FileCount() == 1; }, 60);
  const std::string first = ReadFile(cache / "myself_FULL.png").value();
  EXPECT_EQ(Saves(), 1);
  StartAgain();
  ExpectStoredAvatarInLobby();
  EXPECT_EQ(FileCount(), 3);
  EXPECT_TRUE(ReadFile(cache / "myself_FULL.png").value() == first);
  EXPECT_EQ(Saves(), 1);
}

TEST_F(AvatarJourney, AKillAfterASaveDoesntKeepTheOldPictures) {
  stage.PlayToLobby();
  stage.Services.Add({.Path = Path, .Delay = 2});
  stage.GetService<AvatarPhotoBoothView>().SaveMyself(R"({"slotData":[{"category":7,"partName":"hair-bun"}]})");
  stage.PassUntil([&] { return Saves() == 2; });
  StartAgain();
  ExpectStoredAvatarInLobby();
  EXPECT_EQ(Saves(), 2);
}

TEST_F(AvatarJourney, ALookThatTheServerRefusesIsNotShownAsSaved) {
  stage.PlayToLobby();
  stage.Services.Add({.Path = Path, .Status = 403, .Body = "{}"});
  for (const char* text : {"[AvatarModel] StatusCode=403", "Could not save avatar data"}) stage.ExpectLog(text);
  stage.Await(
      stage.GetService<AvatarPhotoBoothView>().SaveMyself(R"({"slotData":[{"category":7,"partName":"hair-bun"}]})"));
  StartAgain();
  ExpectStoredAvatarInLobby();
}

TEST_F(AvatarJourney, AFailedLoadDrawsAndSavesNothing) {
  stage.PlayToLobby();
  fs::remove_all(cache);
  stage.Services.Add({.Path = Path, .Times = LocalServices::Trouble::Always, .Status = 500});
  for (int retry = 0; retry < 4; ++retry) stage.ExpectLog("Error on request");  // two in loading, two in the lobby
  StartAgain();
  stage.Pass(3);
  EXPECT_FALSE(Shown());
  EXPECT_EQ(FileCount(), 0);

  stage.Services.ClearTrouble();
  PassThroughRouter();
  ExpectStoredAvatarInLobby();
  EXPECT_EQ(Saves(), 1);
}

TEST_F(AvatarJourney, TheAvatarShowsThoughItsFolderCantBeWritten) {
  ASSERT_TRUE(WriteFile(cache, "a file in the folder's place"));
  stage.PlayToLobby();
  ExpectStoredAvatarInLobby();
}

// The first player has logged out of Facebook, and a guest with another avatar has played since.
struct TwoAvatars : AvatarJourney {
  TwoAvatars() {
    stage.PlayToLobby();
    stage.ChangePlayer([&](auto& player) { player.avatar = firstAvatar; });
    LogIn();
    stage.Await(KvApp::Login().Logout(Providers::Facebook));
    StartAgain();
    ExpectStoredAvatarInLobby();
    stage.Http.Requests.clear();
  }
  void LogIn() { EXPECT_TRUE(stage.Await(KvApp::Login().Login(Providers::Facebook)).Success); }
  void ExpectOnlyTheFirstAvatar() {
    EXPECT_EQ(stage.StoredPlayer().avatar, firstAvatar);
    ExpectStoredAvatarInLobby();
    EXPECT_EQ(Saves(), 0);
  }

  std::string firstAvatar = ToBase64(R"({"slotData":[{"category":7,"partName":"hair-swan"}]})");
};

TEST_F(TwoAvatars, ALoginShowsTheOtherPlayersAvatar) {
  LogIn();
  PassThroughRouter();
  ExpectOnlyTheFirstAvatar();
}

TEST_F(TwoAvatars, SoDoesALoginWithAKillRightAfterIt) {
  LogIn();
  StartAgain();
  ExpectOnlyTheFirstAvatar();
}

TEST_F(TwoAvatars, TheGuestsLackOfAnAvatarIsNotTakenForTheOtherPlayers) {
  stage.ChangePlayer([](auto& player) { player.avatar = ""; });
  fs::remove_all(cache);
  stage.Services.Add({.Path = Path, .Delay = 5});
  stage.Kill();
  stage.PassUntil([&] { return stage.Http.Count("GET", Path) == 1; }, 60);
  LogIn();
  stage.ExpectLog("The game user has changed");
  stage.PlayToLobby();
  ExpectOnlyTheFirstAvatar();
}

}  // namespace
}  // namespace Gavelon
