#include "game/lobby/screens/EditPlayerNamePanel.h"

#include <gtest/gtest.h>

#include "game/core/constants/SceneNameConstants.h"
#include "game/core/profile/PlayerProfile.h"
#include "game/core/profile/ProfileSignals.h"
#include "game/core/router/RouterService.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

using Lines = std::vector<std::string>;

// The name panel over the lobby. The player's name is longer than the field allows.
class NamePanel : public testing::Test {
 protected:
  NamePanel() {
    stage.ChangePlayer([](LocalServices::Player& player) { player.profile.alias = "Annabelle Lee"; });
    auto& dispatcher = stage.GetService<SignalDispatcher>();
    listeners[0] = dispatcher.AddListener<OnUpdatePlayerNameSignal>(
        [this](const auto& signal) { signals.push_back("saved " + signal.PlayerName); });
    listeners[1] = dispatcher.AddListener<PlayerNameChangedSignal>(
        [this](const auto& signal) { signals.push_back("confirmed " + signal.playerName); });
  }

  void Open() {
    stage.LoadConfiguration();
    stage.Open(SceneNameConstants::Lobby);
    ShowPopup(SceneNameConstants::EditPlayerNameUI);
    stage.Pass(0.5);
    postsBefore = stage.Http.Count("POST", "/profile");
  }

  void Confirm() {
    stage.Tap("Confirm");
    stage.Pass(0.7);
  }

  TextInput& Field() const { return stage.Get<TextInput>("NameField"); }
  int Posts() const { return stage.Http.Count("POST", "/profile") - postsBefore; }
  static bool IsOpen() { return System<Scenes>().IsLoaded(SceneNameConstants::EditPlayerNameUI); }

  Testing::GameStage stage;
  Subscription listeners[2];
  Lines signals;
  int postsBefore = 0;
};

TEST_F(NamePanel, SavesANewNameOnceAndTheLobbyShowsItAsWritten) {
  Open();
  Field().SetText("");
  stage.Type("NameField", "<b>Zoë</b> the Great");
  stage.Services.Add({.Path = "/profile", .Delay = 1});
  stage.PressBack();
  stage.PressBack();
  EXPECT_FALSE(stage.Find("Confirm")->IsInteractable());
  stage.Pass(2);
  EXPECT_FALSE(IsOpen());
  EXPECT_EQ(Posts(), 1);
  EXPECT_EQ(stage.StoredPlayer().profile.alias, "<b>Zoë</b>");
  EXPECT_EQ(stage.TextOf("Player/Name"), "<b>Zoë</b>");
  EXPECT_EQ(signals, (Lines{"saved <b>Zoë</b>", "confirmed <b>Zoë</b>"}));
}

TEST_F(NamePanel, TheFirstLetterReplacesTheNameAndBackspaceShortensIt) {
  Open();
  auto& input = System<Input>();
  const auto leaveAndReturn = [&] {
    input.SetFocus(nullptr);
    stage.Tap("NameField");
  };
  leaveAndReturn();
  input.EnterText("\n");  // a screen keyboard's return key
  input.EnterText(" ");
  EXPECT_EQ(Field().Text(), "Annabelle ");
  leaveAndReturn();
  input.EnterText("ゾ");
  leaveAndReturn();
  input.EnterText("エ");
  EXPECT_EQ(Field().Text(), "ゾエ");

  Field().SelectAll();
  input.KeyDown(Key::Backspace);
  input.EnterText("ラ");
  EXPECT_EQ(Field().Text(), "ゾラ");
}

TEST_F(NamePanel, RefusesAnEmptyNameAndSendsNothingForAnUnchangedOne) {
  Open();
  const std::string shown = Field().Text();
  EXPECT_FALSE(stage.Has("Please enter a name."));
  Field().SetText("");
  Confirm();
  EXPECT_TRUE(stage.Has("Please enter a name."));
  EXPECT_EQ(signals, Lines{});

  EXPECT_EQ(Field().Text(), shown) << "so the next confirmation leaves";
  Confirm();
  EXPECT_FALSE(IsOpen());
  EXPECT_EQ(Posts(), 0);
  EXPECT_EQ(signals, Lines{"confirmed Annabelle "});
}

TEST_F(NamePanel, StaysOpenWithTheTypedNameWhenSavingFails) {
  Open();
  Field().SetText("Bo");
  stage.Services.Add({.Path = "/profile", .Status = 500});
  stage.ExpectLog("[EditPlayerNamePanel] StatusCode=500");
  Confirm();
  EXPECT_EQ(Field().Text(), "Bo");
  EXPECT_EQ(signals, Lines{});

  Confirm();
  EXPECT_FALSE(IsOpen());
  EXPECT_EQ(stage.StoredPlayer().profile.alias, "Bo");
}

TEST_F(NamePanel, LetsThePlayerLeaveWhenSavingTakesLong) {
  for (const bool byBackKey : {false, true}) {
    Open();
    Field().SetText(byBackKey ? "Bo" : "Zoe");
    stage.Services.Add({.Path = "/profile", .Delay = 25});
    Confirm();
    stage.Pass(8);
    EXPECT_FALSE(stage.CanTap("Confirm"));
    stage.Pass(2);
    byBackKey ? stage.PressBack() : stage.Tap("Confirm");
    stage.Pass(0.7);
    EXPECT_FALSE(IsOpen());
    stage.Pass(20);
    EXPECT_EQ(Posts(), 1);
    EXPECT_EQ(stage.TextOf("Player/Name"), byBackKey ? "Bo" : "Zoe");
  }
}

TEST_F(NamePanel, AProfileThatCannotBeReadLeadsToTheRouter) {
  for (int retry = 0; retry < 4; ++retry) stage.ExpectLog("Error on request: retrying");
  stage.Services.Add({.Path = "/me", .Times = 5, .Status = 500});
  ShowPopup(SceneNameConstants::EditPlayerNameUI);
  stage.PassUntil([] { return System<Scenes>().IsLoaded(RouterService::SceneName); }, 60);
}

TEST_F(NamePanel, ANameFromElsewhereIsMadeAcceptableToTheServer) {
  stage.Await(stage.GetService<PlayerProfile>().SetPlayerName("Ann\n" + std::string(60, 'e')));
  EXPECT_EQ(stage.StoredPlayer().profile.alias, "Ann " + std::string(36, 'e'));
}

}  // namespace
}  // namespace Gavelon
