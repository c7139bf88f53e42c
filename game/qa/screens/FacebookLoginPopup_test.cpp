#include <gtest/gtest.h>

#include "framework/core/app/KvApp.h"
#include "framework/services/login/IKvLogin.h"
#include "game/core/constants/SceneNameConstants.h"
#include "testing/GameStage.h"
#include "vendors/facebook/ScriptedFacebook.h"

namespace Gavelon {
namespace {

TEST(FacebookLoginPopup, ShowsThePlayerAndTheirFriendsAndLogsNoName) {
  Testing::GameStage stage(Testing::StartAt::FirstFrame);
  stage.PlayToLobby();
  auto& facebook = static_cast<Vendors::ScriptedFacebook&>(System<Vendors::IFacebook>());
  for (int i = 0; i < 4; ++i) facebook.Friends.push_back({std::to_string(i), "Friend " + std::to_string(i), ""});
  stage.Open(SceneNameConstants::FacebookLoginTest);
  EXPECT_TRUE(stage.Has("Not logged in"));
  stage.Tap("Login");
  stage.PassUntilShown("Mara Lindqvist");
  stage.PassUntilShown("Tomas Reyl");
  EXPECT_TRUE(stage.Has("Friend 1"));
  EXPECT_FALSE(stage.Has("Friend 2")) << "there are five rows";
  for (const std::string& line : stage.Log()) EXPECT_FALSE(line.contains("Tomas")) << line;

  stage.Open(SceneNameConstants::FacebookLoginTest);
  stage.PassUntilShown("Tomas Reyl");
}

}  // namespace
}  // namespace Gavelon
