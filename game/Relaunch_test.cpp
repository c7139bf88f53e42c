#include <algorithm>
#include <gtest/gtest.h>

#include "engine/core/AppEvents.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/services/saves/IKvLocalSave.h"
#include "game/auction/room/AuctionConnectionService.h"
#include "game/core/api/GameApiClient.h"
#include "game/core/constants/PlayerPrefsConstants.h"
#include "game/core/popups/PopupWaitSignal.h"
#include "game/core/popups/screens/PopupWait.h"
#include "game/core/router/RouterService.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

// Restoring a save launches the app again within the same process. Nothing of the previous run may act on the new one.
class Relaunch : public testing::Test {
 protected:
  Relaunch() {
    stage.PlayToLobby();
    KvApp::LocalSave().Save();
  }

  static void Restore() { KvApp::LocalSave().Load(KvApp::LocalSave().GetSaveFiles().front()); }

  void PlayThroughRelaunch() {
    stage.PassUntil(KvApp::IsInitialized);
    stage.PlayToLobby();
  }

  Testing::GameStage stage{Testing::StartAt::FirstFrame};
};

TEST_F(Relaunch, ARequestOfThePreviousRunChangesNeitherTheRestoredDataNorTheScreen) {
  stage.Services.Add({.Path = "/ads/rewarded", .Status = 400});
  stage.Http.Latency = 0.5;
  stage.GetService<GameApiClient>().ClaimVideoAdReward();
  Restore();
  PlayThroughRelaunch();
  EXPECT_FALSE(KvPlayerPrefs::HasKey(PlayerPrefsConstants::SHOULD_RETRY_CLAIM_AD_REWARD));
}

TEST_F(Relaunch, TheRoomTheListenersAndThePopupOfThePreviousRunAreGone) {
  std::weak_ptr<AuctionRoom> room;
  stage.GetService<AuctionConnectionService>().ConnectToNewRoom("City01", "", "");
  stage.PassUntil([&] { return !(room = stage.GetService<AuctionConnectionService>().GetConnectedRoom()).expired(); });
  stage.GetService<SignalBoard>().Publish(PopupWaitSignal{});
  stage.Pass(0.5);

  Restore();
  PlayThroughRelaunch();
  EXPECT_TRUE(room.expired());
  EXPECT_FALSE(System<Scenes>().IsLoaded(PopupWaitController::POPUP_SCENE_NAME));
  System<AppEvents>().LowMemory();
  EXPECT_EQ(std::ranges::count_if(stage.Events, [](auto& event) { return event.starts_with("low_memory_alert"); }), 1);
}

TEST_F(Relaunch, NoOtherSceneOfTheSameFrameReplacesTheFirstOne) {
  Restore();
  stage.GetService<RouterService>().OpenRouter(RoutingSource::Disconnected);
  PlayThroughRelaunch();
}

}  // namespace
}  // namespace Gavelon
