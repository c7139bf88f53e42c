#include "game/core/profile/PlayerProfile.h"

#include <gtest/gtest.h>

#include "game/core/api/GameApiClient.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

class PlayerProfileTest : public testing::Test, public Owner {
 protected:
  PlayerProfileTest() {
    stage.ChangePlayer([](auto& stored) { stored.characters["char2"].level = 1; });
  }
  int Requests() const { return stage.Http.Count("GET", "/me"); }
  int Changes() const { return stage.Http.Count("POST", "/profile"); }
  void CutConnection() {
    stage.Services.Add({.Path = "/me", .Times = 5, .Drop = true});
    for (int i = 1; i < 5; ++i) stage.ExpectLog("Error on request");
  }

  Testing::GameStage stage;
  PlayerProfile& player = stage.GetService<PlayerProfile>();
};

TEST_F(PlayerProfileTest, RenamesThePlayer) {
  const auto name = player.GetPlayerName(), picture = player.GetUserPhotoUrl();
  EXPECT_EQ(stage.Await(name), "Guest");
  EXPECT_EQ(stage.Await(picture), "default");
  EXPECT_EQ(Requests(), 1);

  stage.Await(player.SetPlayerName("Zoë"));
  EXPECT_EQ(stage.Http.Requests.back().Body, R"({"alias":"Zoë","picture":"default","avatarFrame":""})");
  EXPECT_EQ(stage.Await(player.GetPlayerName()), "Zoë");
  EXPECT_EQ(Requests(), 2);
}

TEST_F(PlayerProfileTest, ChangesTheCharacterAndNothingElse) {
  stage.Await(stage.GetService<GameApiClient>().PostProfile({"Zoë", "gold", "https://photos/1.png", "char1"}));
  stage.Services.Add({.Path = "/profile", .Status = 503});
  stage.ExpectLog("Error on request");
  stage.Await(player.SetPlayerCharacter("char2"));
  EXPECT_EQ(Changes(), 3);
  const std::string changed = ToJson(ProfileInfo{"Zoë", "gold", "https://photos/1.png", "char2"});
  EXPECT_EQ(stage.Http.Requests.back().Body, changed);
  EXPECT_EQ(ToJson(stage.Await(player.GetProfile())), changed);
}

TEST_F(PlayerProfileTest, KeepsANameThatIsChosenWhileTheCharacterIsStillBeingChanged) {
  stage.Services.Add({.Path = "/profile", .Times = 2, .Status = 503});
  for (int i = 0; i < 2; ++i) stage.ExpectLog("Error on request");
  const auto character = player.SetPlayerCharacter("char2"), name = player.SetPlayerName("Zoë");
  stage.Await(character);
  stage.Await(name);
  EXPECT_EQ(stage.Await(player.GetPlayerName()), "Zoë");
  EXPECT_EQ(player.CachedProfileInfo().selectedCharacter, "char2");
}

TEST_F(PlayerProfileTest, NeverBuildsOnAProfileThatCouldNotBeRead) {
  int failures = 0;
  player.OnRequestFailure.Listen(*this, [&] { ++failures; });
  CutConnection();
  EXPECT_EQ(stage.Await(player.GetPlayerName()), "");
  EXPECT_EQ(failures, 1);

  CutConnection();
  EXPECT_THROW(stage.Await(player.SetPlayerCharacter("char02")), RequestFailureException);
  EXPECT_EQ(Changes(), 0);

  stage.Await(player.SetPlayerName("Zoë"));
  CutConnection();
  EXPECT_THROW(stage.Await(player.SetPlayerCharacter("char02")), RequestFailureException);
  EXPECT_EQ(Changes(), 1) << "The old name would have come back";
  EXPECT_EQ(stage.Await(player.GetPlayerName()), "Zoë");
}

}  // namespace
}  // namespace Gavelon
