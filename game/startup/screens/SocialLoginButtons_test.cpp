#include "game/startup/screens/SocialLoginButtons.h"

#include <algorithm>
#include <gtest/gtest.h>

#include "engine/core/Scenes.h"
#include "framework/core/app/KvApp.h"
#include "framework/services/login/IKvLogin.h"
#include "game/core/constants/SceneNameConstants.h"
#include "testing/GameStage.h"
#include "vendors/apple/AppleSignIn.h"
#include "vendors/facebook/ScriptedFacebook.h"

namespace Gavelon {
namespace {

class LoginScreen : public testing::Test {
 protected:
  LoginScreen() {
    stage.PassUntilShown("Your privacy");
    stage.Pass(0.5);
    stage.Tap("Accept");
  }

  void LogIn(const char* button) {
    stage.PassUntilShown("Welcome to the auction");
    stage.Pass(0.5);
    stage.Tap(button);
  }
  std::string NameInLobby() {
    stage.SkipTutorial();
    stage.PassUntil([] { return System<Scenes>().IsLoaded(SceneNameConstants::Lobby); }, 60);
    stage.Pass(0.5);
    return stage.TextOf("Player/Name");
  }
  long Actions(std::string_view name) const {
    return std::ranges::count_if(
        stage.Events, [&](const std::string& event) { return event.contains(" step_name=" + std::string(name)); });
  }
  static Vendors::ScriptedFacebook& Facebook() {
    return static_cast<Vendors::ScriptedFacebook&>(System<Vendors::IFacebook>());
  }

  Testing::GameStage stage{Testing::StartAt::FirstFrame};
};

TEST_F(LoginScreen, FacebookGivesTheProfileItsNameCutToNineCharacters) {
  Facebook().Player.Name = "Мария Линдквист";
  LogIn("FacebookLoginButton");
  EXPECT_FALSE(stage.Find("PlayAsGuest")->IsInteractable()) << "a login is running";
  EXPECT_EQ(NameInLobby(), "Мария Лин");
  EXPECT_TRUE(KvApp::Login().IsLoggedIntoSocial());
  EXPECT_EQ(Actions("FTUEIntro_TapFacebook"), 1);
  EXPECT_EQ(Actions("FTUEIntro_LogInFacebook"), 1);
  EXPECT_EQ(Actions("FTUEIntro_Play"), 0);
}

TEST_F(LoginScreen, AFailedLoginSaysWhyAndLeavesTheChoice) {
  Facebook().GraphError = "No network";
  for (const char* text : {"Error fetching user data", "Failed to fetch user data"}) stage.ExpectLog(text);
  LogIn("FacebookLoginButton");
  stage.PassUntilShown("We couldn't sign you in.");
  Facebook().GraphError = "";
  Facebook().CancelsDialogs = true;
  LogIn("FacebookLoginButton");
  stage.PassUntilShown("Sign-in was cancelled.");
  Facebook().CancelsDialogs = false;
  Facebook().DialogError = "No network";
  for (int i = 0; i < 2; ++i) stage.ExpectLog("No network");
  LogIn("FacebookLoginButton");
  stage.PassUntilShown("We couldn't sign you in.");
  EXPECT_EQ(Actions("FTUEIntro_LogInFacebook"), 0);
  stage.PlayToLobby();
  EXPECT_TRUE(NameInLobby().starts_with("Player"));
}

TEST_F(LoginScreen, AProfileThatCantBeNamedLeadsThroughTheRouter) {
  stage.Services.Add({.Path = "/profile", .Status = 404});
  for (const char* text : {"This user has no profile yet", "The profile didn't get the account's name"})
    stage.ExpectLog(text);
  LogIn("FacebookLoginButton");
  stage.PassUntilShown("Cod.0001:DisconnectedFail - ");
  EXPECT_EQ(Actions("FTUEIntro_LogInFacebook"), 0);
  NameInLobby();
}

TEST_F(LoginScreen, AMaintenanceThatBeginsMeanwhileIsShown) {
  stage.Services.Add(LocalServices::ParseTrouble("/profile maintenance"));
  LogIn("FacebookLoginButton");
  stage.PassUntilShown("We're doing maintenance.");
  stage.Pass(1);
  EXPECT_TRUE(stage.CanTap("Retry"));
}

class LoginScreenOfAPhoneWithApple : public LoginScreen {
 protected:
  LoginScreenOfAPhoneWithApple() { phone.Version = "17.0"; }
  Vendors::ScriptedAppleSignIn& phone = static_cast<Vendors::ScriptedAppleSignIn&>(System<Vendors::IAppleSignIn>());
};

TEST_F(LoginScreenOfAPhoneWithApple, OffersThatLoginToo) {
  const Completion<Vendors::AppleSignInResult> dialog;
  dialog.Complete(Vendors::AppleSignInResult{.Result = 1, .UserId = "9", .DisplayName = "Juno", .IdToken = "9.token"});
  phone.NextResult = dialog.Task();
  LogIn("AppleLoginButton");
  EXPECT_EQ(NameInLobby(), "Juno");
  EXPECT_TRUE(KvApp::Login().IsLoggedInto(Providers::Apple));
  EXPECT_EQ(Actions("FTUEIntro_TapApple"), 1);
  EXPECT_EQ(Actions("FTUEIntro_LogInApple"), 1);
}

}  // namespace
}  // namespace Gavelon
