#include "game/startup/screens/GameFlowController.h"

#include <gtest/gtest.h>

#include "engine/core/PlatformInfo.h"
#include "engine/core/Scenes.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/services/identity/IAuthProvider.h"
#include "game/core/constants/AssetConstants.h"
#include "game/core/constants/PlayerPrefsConstants.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/currencies/CurrencyModel.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

class GameFlowTest : public testing::Test {
 protected:
  void OpenRouter(RoutingSource source = RoutingSource::Initialization) {
    GameServices::GetService<RouterService>().OpenRouter(source);
  }
  void PassUntilLobby() {
    stage.PassUntil([] { return System<Scenes>().IsLoaded(SceneNameConstants::Lobby); }, 30);
  }

  Testing::GameStage stage;
};

TEST_F(GameFlowTest, ANewPlayerChoosesToPlayAsAGuestAndArrivesInTheLobby) {
  KvApp::Auth().LogoutGameUser();
  OpenRouter(RoutingSource::Disconnected);
  stage.PassUntilShown("Welcome to the auction");
  stage.Pass(5);
  EXPECT_FALSE(stage.Has("We lost the connection."));
  EXPECT_EQ(stage.Http.Requests.size(), 0u) << "Nothing happens before the player has chosen";
  EXPECT_TRUE(KvPlayerPrefs::Get(PlayerPrefsConstants::USED_SOCIAL_LOGIN_SCREEN, false));

  stage.Tap("PlayAsGuest");
  stage.SkipTutorial();
  EXPECT_FALSE(stage.Has("Welcome to the auction"));
  PassUntilLobby();
  stage.PassUntilShown("Player" + KvApp::Auth().GetGameUserId().substr(0, 4));
  const auto balances = stage.Await(stage.GetService<CurrencyModel>().Get());
  EXPECT_GT(balances->SoftCurrency, 0);
  EXPECT_EQ(stage.Get<Label>("SoftCurrency/Amount").Text(), std::to_string(balances->SoftCurrency));
  EXPECT_EQ(stage.Get<Label>("Energy/Amount").Text(), std::to_string(balances->Energy));
}

TEST_F(GameFlowTest, SaysWhyThePlayerIsBackAndLoadsOnBehindThePopup) {
  stage.Services.Add({.Path = "/me", .Delay = 1});
  OpenRouter(RoutingSource::Disconnected);
  stage.PassUntilShown("Cod.0001:DisconnectedFail - We lost the connection.");
  PassUntilLobby();
  EXPECT_FALSE(stage.Has("We lost the connection."));
}

TEST_F(GameFlowTest, StartsTheMenuMusicUnlessThePlayerReturnsToThePawnShop) {
  for (const RoutingSource source : {RoutingSource::PawnShopScreen, RoutingSource::ResultSend}) {
    OpenRouter(source);
    stage.PassUntil([] { return System<Scenes>().IsLoaded(RouterService::SceneName); });
    PassUntilLobby();
    EXPECT_EQ(KvApp::Audio().IsSoundPlaying(BGMFiles::Lobby), source != RoutingSource::PawnShopScreen);
  }
}

TEST_F(GameFlowTest, WaitsForAServerThatIsDown) {
  stage.Services.Add({.Path = "/me", .Times = 3, .Drop = true});
  for (int i = 0; i < 3; ++i) stage.ExpectLog("Request Failure!");
  OpenRouter();
  stage.PassUntilShown("Cod.0002 - We lost the connection.");
  stage.Pass(0.6);
  stage.Tap("Ok");
  stage.PassUntilShown("Cod.0002 - We lost the connection.");
  PassUntilLobby();
}

TEST_F(GameFlowTest, ComesBackAfterAMaintenance) {
  stage.Services.Add(LocalServices::ParseTrouble("/cratewyn/* maintenance"));
  OpenRouter();
  for (int i = 0; i < 2; ++i) {
    stage.PassUntilShown("We're doing maintenance.");
    stage.Pass(5);
    EXPECT_FALSE(stage.Find("LoadingIndicator"));
    if (i == 1) stage.Services.ClearTrouble();
    stage.Tap("Retry");
  }
  PassUntilLobby();
}

TEST_F(GameFlowTest, LeadsToTheStoreWhenTheGameIsTooOld) {
  stage.Services.Add(LocalServices::ParseTrouble("/cratewyn/* update"));
  OpenRouter();
  stage.PassUntilShown("This version is too old to join the auctions.");
  stage.Pass(5);
  EXPECT_FALSE(System<Scenes>().IsLoaded(SceneNameConstants::Lobby));
  EXPECT_FALSE(stage.Find("LoadingIndicator"));

  auto& device = System<PlatformInfo>();
  device.Kind = Platform::Android;
  stage.PressBack();
  stage.Tap("Update");
  ASSERT_EQ(device.OpenedAddresses.size(), 1u);
  EXPECT_TRUE(device.OpenedAddresses[0].starts_with("https://play.google.com/store/"));
}

TEST_F(GameFlowTest, ARouterThatOpensAnewEndsTheOldLoading) {
  KvPlayerPrefs::Set("ShouldRetryClaimAdReward", true);
  stage.Services.Add({.Path = "/me", .Times = 1, .Delay = 1});
  OpenRouter();
  stage.Pass(0.5);
  OpenRouter(RoutingSource::DebugTool);
  PassUntilLobby();
  stage.Pass(3);
  EXPECT_EQ(stage.Http.Count("POST", "/ads/rewarded"), 1);
  EXPECT_EQ(stage.Http.Count("GET", "/configs"), 1);
}

}  // namespace
}  // namespace Gavelon
