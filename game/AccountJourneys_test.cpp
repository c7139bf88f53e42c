#include <gtest/gtest.h>

#include "engine/core/Clock.h"
#include "engine/data/EngineStore.h"
#include "engine/data/Files.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/core/persistence/SQLDatabase.h"
#include "framework/services/login/IKvLogin.h"
#include "game/Gavelon.h"
#include "game/characters/powers/PowerModel.h"
#include "game/characters/roster/CharacterModel.h"
#include "game/core/api/GameApiClient.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/core/profile/PlayerProfile.h"
#include "game/core/router/RouterService.h"
#include "game/pawnshop/haul/HaulController.h"
#include "game/progression/cities/CityProgressionModel.h"
#include "game/progression/milestones/MilestoneProgressionModel.h"
#include "game/store/StoreDao.h"
#include "testing/GameStage.h"
#include "vendors/apple/AppleSignIn.h"
#include "vendors/facebook/ScriptedFacebook.h"

namespace Gavelon {
namespace {

// A guest who has reached the lobby once. Whatever happens to the login then, a later start leads to the lobby again,
// and with the same account unless the player or the identity service has given it up.
class AccountJourney : public testing::Test {
 protected:
  AccountJourney() {
    stage.PlayToLobby();
    account = KvApp::Auth().GetGameUserId();
  }

  // Without a tap: the login screen would offer a new guest.
  std::string AccountInLobby() {
    stage.PassUntil([] { return System<Scenes>().IsLoaded(SceneNameConstants::Lobby); }, 30);
    stage.Pass(0.5);
    return KvApp::Auth().GetGameUserId();
  }

  void LogIn(Providers provider) {
    auto& phone = static_cast<Vendors::ScriptedAppleSignIn&>(System<Vendors::IAppleSignIn>());
    const Completion<Vendors::AppleSignInResult> dialog;
    dialog.Complete(Vendors::AppleSignInResult{.Result = 1, .UserId = "9", .IdToken = "9.token"});
    phone.Version = "17.0";
    phone.NextResult = dialog.Task();
    EXPECT_TRUE(stage.Await(KvApp::Login().Login(provider)).Success);
    stage.Pass(0.2);
  }

  // The loading sequence of the next start can't renew the game user's token.
  void RefuseRenewal(std::string body = R"({"type": "errors/41000"})") {
    EXPECT_TRUE(System<EngineStore>().Flush());  // or push registration is repeated, and asks for the token first
    stage.Services.Add({.Path = "/default/renew", .Status = 410, .Body = std::move(body)});
    ExpectLogs({"Get User token failed", "Error getting the game user token", "Request Failure!"});
  }

  void ExpectLogs(std::initializer_list<const char*> texts) {
    for (const char* text : texts) stage.ExpectLog(text);
  }
  static Vendors::ScriptedFacebook& Facebook() {
    return static_cast<Vendors::ScriptedFacebook&>(System<Vendors::IFacebook>());
  }

  Testing::GameStage stage{Testing::StartAt::FirstFrame};
  std::string account;
};

TEST_F(AccountJourney, OnlyTheIdentityServiceCanForgetAGuest) {
  RefuseRenewal("<html>410 Gone</html>");
  stage.Kill();
  EXPECT_EQ(AccountInLobby(), account);

  RefuseRenewal();
  stage.Kill();
  stage.PassUntilShown("Welcome to the auction");
  stage.PlayToLobby();
  EXPECT_NE(AccountInLobby(), account);
}

TEST_F(AccountJourney, ADamagedUserFileIsSetAsideAndFacebookBringsTheAccountBack) {
  LogIn(Providers::Facebook);
  for (const std::string name : {"Identity/GameUser.json", "Identity/CrossAppUser.json"}) {
    ASSERT_TRUE(WriteFile(stage.DataFolder() / name, R"({"userId": "ab)"));
    stage.ExpectLog(name);
    stage.Kill();
    EXPECT_EQ(AccountInLobby(), account) << name;
    EXPECT_TRUE(KvApp::Auth().GetServerUserId()) << name;
    EXPECT_EQ(ReadFile(stage.DataFolder() / (name + ".damaged")).value_or(""), R"({"userId": "ab)");
  }
}

TEST_F(AccountJourney, AFacebookLoginWithoutUserDataLeavesTheGuest) {
  Facebook().GraphError = "No network";
  ExpectLogs({"Error fetching user data", "Failed to fetch user data"});
  EXPECT_FALSE(stage.Await(KvApp::Login().Login(Providers::Facebook)).Success);
  EXPECT_FALSE(KvApp::Login().IsLoggedIntoSocial());
  stage.Restart();
  EXPECT_EQ(AccountInLobby(), account);
}

TEST_F(AccountJourney, AKillInAnyFrameOfAFacebookLoginKeepsTheAccount) {
  for (int frames = 1; !KvApp::Login().IsLoggedIntoSocial(); ++frames) {
    ASSERT_LT(frames, 30) << "the login never ends";
    KvApp::Login().Login(Providers::Facebook);
    stage.Pass(frames / 60.0);
    stage.Kill();
    ASSERT_EQ(AccountInLobby(), account) << frames;
    ASSERT_NE(KvApp::Login().IsLoggedIntoSocial(), KvApp::Auth().IsAnonymous()) << frames;
  }
}

// On a new phone, for example. The next start finishes the login, or offers it again.
TEST_F(AccountJourney, AKillInAnyFrameOfAFirstFacebookLoginSignsNobodyElseIn) {
  const auto isAsked = [&] { return stage.Find("PlayAsGuest") != nullptr; };
  const auto isSignedIn = [] { return KvApp::IsInitialized() && !KvApp::Auth().GetGameUserId().empty(); };
  LogIn(Providers::Facebook);
  for (int frames = 1;; ++frames) {
    ASSERT_LT(frames, 30) << "the login never ends";
    KvApp::Login().Logout(Providers::Facebook);
    stage.Kill();
    stage.PassUntil(isAsked);
    const auto login = KvApp::Login().Login(Providers::Facebook);
    stage.Pass(frames / 60.0);
    const bool hasEnded = login.IsFinished();
    stage.Kill();
    stage.PassUntil([&] { return isAsked() || isSignedIn(); }, 30);
    EXPECT_EQ(KvApp::Auth().GetGameUserId(), isAsked() ? "" : account) << frames;
    if (hasEnded) break;
  }
  EXPECT_TRUE(isSignedIn());
}

TEST_F(AccountJourney, ALogoutHoldsOverAKill) {
  for (const Providers provider : {Providers::Apple, Providers::Facebook}) {
    LogIn(provider);
    const std::string owned = KvApp::Auth().GetGameUserId();
    stage.Await(KvApp::Login().Logout(provider));
    stage.Kill();
    EXPECT_NE(AccountInLobby(), owned);
    EXPECT_EQ(KvApp::Login().LoggedUser()->UserId, "");
    LogIn(provider);
    EXPECT_EQ(KvApp::Auth().GetGameUserId(), owned);
  }
  KvApp::Login().Logout(Providers::Facebook);  // killed in its first frame, so that there is no new guest yet
  stage.Kill();
  stage.PassUntilShown("Welcome to the auction");
}

TEST_F(AccountJourney, AForgottenFacebookPlayerIsLoggedInAgainOnABadNetworkToo) {
  LogIn(Providers::Facebook);
  RefuseRenewal();
  stage.Services.Add({.Path = "/game-login", .Drop = true});
  ExpectLogs({"Kv Server failure", "Kv Server failure", "Request Failure!"});
  stage.Kill();
  EXPECT_EQ(AccountInLobby(), account);

  // Facebook itself is out of reach, and the game user was forgotten in an earlier run.
  KvApp::Auth().LogoutGameUser();
  stage.Kill();
  Facebook().GraphError = "No network";
  ExpectLogs({"Error fetching user data", "Error fetching friends"});
  EXPECT_EQ(AccountInLobby(), account);
}

TEST_F(AccountJourney, AFacebookPlayerWithoutAProfileOrANameGetsAGuestsName) {
  KvApp::Auth().LogoutGameUser();
  LogIn(Providers::Facebook);
  stage.Kill();
  Facebook().GraphError = "No network";
  ExpectLogs({"Error fetching user data", "This user has no profile yet"});
  const std::string name = "Player" + AccountInLobby().substr(0, 4);
  EXPECT_TRUE(stage.Has(name));
}

TEST_F(AccountJourney, AForgottenPlayerWhoCantBeLoggedInAgainChoosesALogin) {
  stage.Credit("trophies", 400);  // or the login would begin with the tutorial
  LogIn(Providers::Facebook);
  stage.Services.Add({.Path = "/facebook/login", .Status = 401, .Body = R"({"type": "errors/40100"})"});
  RefuseRenewal();
  ExpectLogs({"Kv Server failure", "Kv Server failure"});
  stage.Kill();
  stage.PassUntilShown("Welcome to the auction");
  stage.Pass(0.5);
  stage.Tap("Ok");
  stage.Pass(0.5);
  stage.Tap("FacebookLoginButton");
  EXPECT_EQ(AccountInLobby(), account);

  LogIn(Providers::Apple);  // its token isn't kept
  RefuseRenewal();
  stage.ExpectLog("Persisted User is invalid.");
  stage.Kill();
  stage.PassUntilShown("Welcome to the auction");
  EXPECT_FALSE(KvApp::Login().IsLoggedInto(Providers::Apple));
}

TEST_F(AccountJourney, APlayerWhoIsForgottenInTheLobbyIsLoggedInAgainWhenTheyTapPlay) {
  LogIn(Providers::Facebook);
  RefuseRenewal();
  stage.AllowLog("No user is signed in");
  System<Clock>().Sleep(TimeSpan::FromHours(2));
  stage.Tap("Play");
  stage.PassUntil([&] { return stage.Find("City01/Play") && stage.CanTap("City01/Play"); });
  stage.Tap("City01/Play");
  stage.PassUntil([] { return !System<Scenes>().IsLoaded(SceneNameConstants::Lobby); }, 30);
  EXPECT_EQ(AccountInLobby(), account);
}

// Two players share the device: the first has logged out of Facebook, and a guest has played since.
class TwoPlayers : public AccountJourney {
 protected:
  TwoPlayers() {
    stage.Credit("trophies", 80);
    stage.ChangePlayer([](auto& player) {
      player.characters["char2"].level = player.characters["char3"].level = 1;
      player.profile.selectedCharacter = "char3";
    });
    LogIn(Providers::Facebook);
    stage.Await(KvApp::Login().Logout(Providers::Facebook));
    stage.Kill();
    stage.PlayToLobby();
  }

  MilestoneProgressionModel& Milestones() { return stage.GetService<MilestoneProgressionModel>(); }
  long OwnedCharacters() {
    const auto roster = stage.Await(stage.GetService<CharacterModel>().GetCharacters());
    return std::ranges::count(*roster, 1, &CharacterResponse::level);
  }
  void ExpectOnlyTheFirstPlayersData() {
    EXPECT_EQ(AccountInLobby(), account);
    EXPECT_EQ(stage.Await(Milestones().GetCurrentRank()), 3);
    EXPECT_TRUE(Milestones().IsUnlocked("calculator"));
    EXPECT_FALSE(Milestones().HasNewTrophies());
    EXPECT_EQ(stage.Await(stage.GetService<CityProgressionModel>().GetCurrentCity())->Config->Id, "City02");
    EXPECT_EQ(OwnedCharacters(), 3);
    EXPECT_EQ(stage.GetService<CharacterModel>().GetSelectedCharacter(), "char3");
    EXPECT_EQ(stage.Http.Count("POST", "/ads/rewarded"), 0);
  }
};

TEST_F(TwoPlayers, ALoginDropsWhatTheDeviceHoldsOfTheGuest) {
  EXPECT_EQ(OwnedCharacters(), 1);
  Milestones().SetTrophiesEarned(12);
  KvPlayerPrefs::Set("ShouldRetryClaimAdReward", true);
  KvPlayerPrefs::Set("LAST_SHOWN_CITY_UNLOCK", 3);
  Milestones().SetHasShownUnlock("stop");
  StoreDao(stage.GetService<SQLDatabase>()).SetProductDailyCount("daily-blindbag", 2, System<Clock>().UtcNow());
  LogIn(Providers::Facebook);
  stage.GetService<RouterService>().OpenRouter(RoutingSource::Disconnected);
  stage.PassUntil([] { return !System<Scenes>().IsLoaded(SceneNameConstants::Lobby); });
  ExpectOnlyTheFirstPlayersData();
  EXPECT_FALSE(KvPlayerPrefs::HasKey("LAST_SHOWN_CITY_UNLOCK"));
  EXPECT_FALSE(Milestones().GetHasShownUnlock("stop"));
  EXPECT_FALSE(StoreDao(stage.GetService<SQLDatabase>()).GetProductDailyCount("daily-blindbag"));
}

TEST_F(TwoPlayers, SoDoesALoginWithAKillRightAfterIt) {
  Milestones().SetTrophiesEarned(12);
  stage.Kill();
  AccountInLobby();
  EXPECT_EQ(Milestones().GetNewTrophies(), 12) << "the same user keeps them";
  stage.Await(KvApp::Login().Login(Providers::Facebook));
  stage.Kill();
  ExpectOnlyTheFirstPlayersData();
}

TEST_F(TwoPlayers, TheGuestsCallsAreNotRetriedInTheOthersName) {
  for (const char* path : {"/purchase-power", "/profile"}) {
    stage.Services.Add({.Path = path, .Status = 503});
    stage.ExpectLog("Error on request");
  }
  const auto purchase = stage.GetService<PowerModel>().PurchasePower("stop");
  const auto selection = stage.GetService<CharacterModel>().SelectCharacterAndSync("char1");
  LogIn(Providers::Facebook);
  EXPECT_THROW(stage.Await(selection), RequestFailureException);
  EXPECT_EQ(stage.Await(purchase), PowerPurchaseError::Unknown);
  EXPECT_EQ(stage.StoredPlayer().currencies.stopPower, 3);
  EXPECT_EQ(stage.StoredPlayer().profile.selectedCharacter, "char3");
}

TEST_F(TwoPlayers, TheGuestsWaitingChangesNeverReachTheOthersAccount) {
  stage.Services.Add({.Path = "/profile", .Status = 503, .Delay = 5});
  stage.Services.Add({.Path = "/characters", .Delay = 5});
  stage.Services.Add({.Path = "/ads/rewarded", .Status = 503, .Delay = 5});
  stage.Services.Add({.Path = "/ads/daily-rewarded", .Status = 503, .Delay = 5});
  ExpectLogs({"Error on request", "Error on request", "Error on request", "Another game user has logged in"});
  auto& profile = stage.GetService<PlayerProfile>();
  const auto changes = {profile.SetPlayerCharacter("char1"), profile.SetPlayerCharacter("char1"),
                        profile.SetPlayerName("Guest")};
  stage.GetService<CharacterModel>().InvalidateCachedCharacterList();  // so that the level-up waits for the roster
  const auto levelUp = stage.GetService<CharacterModel>().RequestCharacterLevelUp("char1", 2);
  stage.Services.Add({.Path = "/me", .Delay = 5});
  stage.GetService<CurrencyModel>().InvalidateCache();  // so that the purchase waits for the balances
  const auto slots = stage.GetService<HaulController>().BuyNewSlot(6);
  for (const char* claim : {"{}", " {}"}) EarnedClaims::Note("/ads/daily-rewarded", claim);
  const auto repetition = stage.GetService<GameApiClient>().RepeatClaims();
  const auto claim = stage.GetService<GameApiClient>().TryClaimVideoAdReward();
  stage.Pass(1);
  LogIn(Providers::Facebook);
  stage.ChangePlayer([](auto& player) {
    player.characters["char1"].tokens = player.currencies.hardCurrency = 99;
    player.storage = {{.itemId = "item103", .quantity = 1, .haulQuantity = 1, .state = "WORN"}};
  });
  const std::string before = ToJson(stage.StoredPlayer());

  for (const Task<>& change : changes) EXPECT_THROW(stage.Await(change), RequestFailureException);
  EXPECT_FALSE(stage.Await(levelUp));
  EXPECT_FALSE(stage.Await(slots));
  EXPECT_FALSE(stage.Await(claim));
  stage.Await(repetition);
  EXPECT_EQ(ToJson(stage.StoredPlayer()), before);
  EXPECT_FALSE(KvPlayerPrefs::GetOrDefault("ShouldRetryClaimAdReward", false));
}

TEST_F(TwoPlayers, ACharacterThatNoResponseHasAnnouncedIsThereAfterTheRouter) {
  EXPECT_EQ(OwnedCharacters(), 1);
  stage.ChangePlayer([](auto& player) { player.characters["char2"].level = 1; });
  stage.GetService<RouterService>().OpenRouter(RoutingSource::Disconnected);
  stage.PassUntil([] { return !System<Scenes>().IsLoaded(SceneNameConstants::Lobby); });
  AccountInLobby();
  EXPECT_EQ(OwnedCharacters(), 2);
}

}  // namespace
}  // namespace Gavelon
