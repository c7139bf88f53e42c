#include "game/core/profile/PlayerProfile.h"

#include <gtest/gtest.h>

#include "testing/GameStage.h"

namespace Gavelon {
namespace {

class PlayerProfileTest : public testing::Test, public Owner {
 protected:
  int Questions() const { return stage.Http.Count("GET", "/me"); }
  int Changes() const { return stage.Http.Count("POST", "/profile"); }
  void CutConnection() {
    stage.Services.Add({.Path = "/me", .Times = 5, .Drop = true});
    for (int i = 1; i < 5; ++i) stage.ExpectLog("Error on request");
  }

  Testing::GameStage stage;
};

TEST_F(PlayerProfileTest, RenamesThePlayer) {
  const auto name = stage.GetService<PlayerProfile>().GetPlayerName(),
             picture = stage.GetService<PlayerProfile>().GetUserPhotoUrl();
  EXPECT_EQ(stage.Await(name), "Guest");
  EXPECT_EQ(stage.Await(picture), "default");
  EXPECT_EQ(Questions(), 1);

  stage.Await(stage.GetService<PlayerProfile>().SetPlayerName("Zoë"));
  EXPECT_EQ(stage.Http.Requests.back().Body, R"({"alias":"Zoë","picture":"default","avatarFrame":""})");
  EXPECT_EQ(stage.Await(stage.GetService<PlayerProfile>().GetPlayerName()), "Zoë");
  EXPECT_EQ(Questions(), 2);
}

TEST_F(PlayerProfileTest, ChangesTheCharacterAndNothingElse) {
  const ProfileInfo before = stage.Await(stage.GetService<PlayerProfile>().GetProfile());
  stage.Services.Add({.Path = "/profile", .Status = 503});
  stage.ExpectLog("Error on request");
  stage.Await(stage.GetService<PlayerProfile>().SetPlayerCharacter(before.selectedCharacter));
  EXPECT_EQ(Changes(), 2);
  EXPECT_EQ(stage.Http.Requests.back().Body, ToJson(before));
}

TEST_F(PlayerProfileTest, KeepsANameThatIsChosenWhileTheCharacterIsStillBeingChanged) {
  const std::string chosen = stage.Await(stage.GetService<PlayerProfile>().GetProfile()).selectedCharacter;
  stage.Services.Add({.Path = "/profile", .Times = 2, .Status = 503});
  for (int i = 0; i < 2; ++i) stage.ExpectLog("Error on request");
  const auto character = stage.GetService<PlayerProfile>().SetPlayerCharacter(chosen),
             name = stage.GetService<PlayerProfile>().SetPlayerName("Zoë");
  stage.Await(character);
  stage.Await(name);
  EXPECT_EQ(stage.Await(stage.GetService<PlayerProfile>().GetPlayerName()), "Zoë");
}

TEST_F(PlayerProfileTest, NeverBuildsOnAProfileThatCouldNotBeRead) {
  int failures = 0;
  stage.GetService<PlayerProfile>().OnRequestFailure.Listen(*this, [&] { ++failures; });
  CutConnection();
  EXPECT_EQ(stage.Await(stage.GetService<PlayerProfile>().GetPlayerName()), "");
  EXPECT_EQ(failures, 1);

  CutConnection();
  EXPECT_THROW(stage.Await(stage.GetService<PlayerProfile>().SetPlayerCharacter("char02")), RequestFailureException);
  EXPECT_EQ(Changes(), 0);

  stage.Await(stage.GetService<PlayerProfile>().SetPlayerName("Zoë"));
  CutConnection();
  EXPECT_THROW(stage.Await(stage.GetService<PlayerProfile>().SetPlayerCharacter("char02")), RequestFailureException);
  EXPECT_EQ(Changes(), 1) << "The old name would have come back";
  EXPECT_EQ(stage.Await(stage.GetService<PlayerProfile>().GetPlayerName()), "Zoë");
}

}  // namespace
}  // namespace Gavelon
