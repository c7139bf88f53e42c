#include <gtest/gtest.h>

#include "game/core/constants/SceneNameConstants.h"
#include "game/settings/screens/FakeDoorButton.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

using Lines = std::vector<std::string>;

class FakeDoorTest : public testing::Test {
 protected:
  bool LobbyHasDoor() {
    stage.LoadConfiguration();
    stage.Open(SceneNameConstants::Lobby);
    stage.PassUntil([&] { return stage.Find("Play") && stage.Find("Play")->IsInteractable(); });
    stage.Pass(0.5);
    return stage.Find("Clubs") != nullptr;
  }
  void Answer(std::initializer_list<const char*> buttons) {
    stage.Events.clear();
    stage.Tap("Clubs");
    for (const char* button : buttons) {
      stage.Pass(0.5);
      stage.Tap(button);
    }
    stage.Pass(1);
    EXPECT_FALSE(System<Scenes>().IsLoaded(SceneNameConstants::PopupFakeDoor));
    EXPECT_FALSE(stage.Find("Clubs"));
  }

  Testing::GameStage stage;
};

TEST_F(FakeDoorTest, CountsTheTapAndEachYesAndIsGoneAfterwards) {
  EXPECT_FALSE(LobbyHasDoor()) << "switched off as shipped";
  stage.RemoteValues["FakeDoorRemoteConfig"] = R"({"bidders_clubs": true})";
  EXPECT_TRUE(LobbyHasDoor());
  Answer({"StepOne/Yes", "StepTwo/Yes"});
  EXPECT_EQ(stage.Events, (Lines{"fake_door_clubs", "fake_door_clubs_wanted", "fake_door_clubs_with_friends"}));
  EXPECT_FALSE(LobbyHasDoor());
}

TEST_F(FakeDoorTest, ANoAtTheFirstQuestionIsNotCounted) {
  stage.RemoteValues["FakeDoorRemoteConfig"] = R"({"bidders_clubs": "yes"})";
  EXPECT_TRUE(LobbyHasDoor());
  Answer({"StepOne/No"});
  EXPECT_EQ(stage.Events, Lines{"fake_door_clubs"});
  stage.Kill();
  EXPECT_FALSE(LobbyHasDoor());
}

TEST(FakeDoor, IsSwitchedOnByAnyTextButFalse) {
  const JsonDocument values(R"({"on": [true, "TRUE", "yes"], "off": [false, "False", "", null]})");
  for (const JsonNode value : values["on"].Items()) EXPECT_TRUE(FakeDoor::IsSwitchedOn(value)) << value.Text();
  for (const JsonNode value : values["off"].Items()) EXPECT_FALSE(FakeDoor::IsSwitchedOn(value)) << value.Text();
}

}  // namespace
}  // namespace Gavelon
