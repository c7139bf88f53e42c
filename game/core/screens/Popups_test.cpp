#include <gtest/gtest.h>

#include "engine/assets/RemoteContent.h"
#include "engine/ui/Widgets.h"
#include "framework/core/audio/KvAudio.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "framework/core/ui/KvBackKeyManager.h"
#include "framework/services/localization/Localization.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/scenes/PopupWaitSignal.h"
#include "game/core/screens/BasicPopup.h"
#include "game/core/screens/PopupWait.h"
#include "game/startup/screens/DownloadContentView.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

using Texts = std::vector<std::string>;

struct SeasonResult {
  int Place;
};

class PopupTest : public testing::Test {
 protected:
  PopupTest() {
    auto& scenes = System<Scenes>();
    scenes.Register("Lobby", [](Object&) {});
    scenes.Register("Season", [](Object& root) {
      const auto result = GameServices::GetService<SignalBoard>().Consume<SeasonResult>();
      auto& popup = root.Add<BasicPopup>();
      popup.ShouldHandleBackKey = !result || result->Place < 10;
      popup.okButton = AddButton(AddPopup(root, Format("Place {0}", result ? result->Place : 0)), "Ok", "OK");
    });
    stage.Open("Lobby");
  }

  bool IsOpen(std::string_view scene) const { return System<Scenes>().IsLoaded(scene); }

  Testing::GameStage stage;
};

TEST_F(PopupTest, ClosesOnceByItsButtonOrTheBackKeyAndTellsWhoeverOpenedIt) {
  for (const bool byKey : {false, true}) {
    const Task<> season = ShowPopup("Season", SeasonResult{3});
    stage.Pass(0.5);
    EXPECT_TRUE(stage.Has("Place 3"));
    byKey ? stage.PressBack() : stage.Tap("Ok");
    stage.Get<Button>("Ok").Click();
    stage.Pass(0.4);
    EXPECT_TRUE(IsOpen("Season")) << "it is on its way out";
    stage.Pass(0.1);
    EXPECT_TRUE(season.HasSucceeded());
    EXPECT_FALSE(IsOpen("Season"));
  }
}

TEST_F(PopupTest, KeepsTheBackKeyFromWhatIsBehindIt) {
  bool hasLeftTheLobby = false;
  const Subscription lobby = KvBackKeyManager::Instance().RegisterBackKeyEvent([&] { hasLeftTheLobby = true; });
  ShowPopup("Season", SeasonResult{10});
  stage.Pass(0.5);
  stage.PressBack();
  stage.Pass(1);
  EXPECT_TRUE(IsOpen("Season"));
  EXPECT_FALSE(hasLeftTheLobby);

  System<Scenes>().Unload("Season");
  stage.Pass(0.1);
  stage.PressBack();
  EXPECT_TRUE(hasLeftTheLobby);
}

TEST_F(PopupTest, PleaseWaitIsThereExactlyWhileItsSignalIsOnTheBoard) {
  auto& board = GameServices::GetService<SignalBoard>();
  const auto isWaiting = [&] {
    stage.Pass(0.1);
    return IsOpen(PopupWaitController::POPUP_SCENE_NAME);
  };
  bool hasLeft = false;
  const Subscription lobby = KvBackKeyManager::Instance().RegisterBackKeyEvent([&] { hasLeft = true; });
  board.Unpublish<PopupWaitSignal>();
  EXPECT_FALSE(isWaiting());

  board.Publish(PopupWaitSignal{"StoreWaitDescription"});
  EXPECT_TRUE(isWaiting());
  EXPECT_TRUE(stage.Has("Your purchase is being processed."));
  stage.PressBack();
  EXPECT_FALSE(hasLeft) << "there is nothing to do but wait";
  board.Publish(PopupWaitSignal{"StoreWaitDescription"});
  board.Unpublish<PopupWaitSignal>();
  board.Publish(PopupWaitSignal{"StoreWaitDescription"});
  EXPECT_TRUE(isWaiting());
  board.Unpublish<PopupWaitSignal>();
  EXPECT_FALSE(isWaiting());

  board.Publish(PopupWaitSignal{});
  stage.Pass(1.0 / 60);  // it is being loaded
  board.Unpublish<PopupWaitSignal>();
  EXPECT_FALSE(isWaiting());
}

class DownloadContentTest : public PopupTest {
 protected:
  void Offer(double size) {
    ShowPopup(SceneNameConstants::PopupDownloadContent);
    stage.Pass(0.5);
    System<Scenes>().FindFirst<DownloadContentView>()->StartConfig(size, {"Background/miami", "IMPACT SDF"});
  }

  RemoteContent& content = System<RemoteContent>();
};

TEST_F(DownloadContentTest, TriesAgainAfterAFailureAndGoesOnWhenAllIsThere) {
  bool goesOn = false;
  const Subscription exit =
      stage.GetService<SignalDispatcher>().AddListener<OnExitPopupSignal>([&](auto&) { goesOn = true; });
  content.MissingBytes = 13'107'200;
  content.FailNext(0.37, "The connection was lost");
  Offer(12.5);
  EXPECT_TRUE(stage.Has("12.5 MB"));
  stage.PressBack();
  stage.Tap("Ok");
  EXPECT_FALSE(stage.Find("Ok"));
  stage.PassUntilShown("The download didn't finish.");
  EXPECT_FALSE(stage.Find("Bar"));
  EXPECT_EQ(stage.Events, (Texts{"dlc_accepted",
                                 "dlc_failed package_id=Background/miami,IMPACT SDF download_percent=37 "
                                 "download_time=1 download_message=The connection was lost"}));
  EXPECT_FALSE(goesOn);

  stage.Tap("Ok");
  EXPECT_TRUE(stage.Has("12.5 MB"));
  EXPECT_TRUE(stage.Has("0%"));
  stage.PassUntil([&] { return goesOn; });
  EXPECT_TRUE(stage.Has("100%"));
  EXPECT_EQ(stage.Events.back(), "dlc_successfully_finished");
  stage.Pass(1.1);
  EXPECT_FALSE(IsOpen(SceneNameConstants::PopupDownloadContent));
}

TEST_F(DownloadContentTest, ShowsSizesWithTwoDecimalsAtMost) {
  for (const auto& [size, text] :
       std::map<double, std::string>{{12.5, "12.5 MB"}, {3, "download 3 MB"}, {0.129, "0.13 MB"}}) {
    Offer(size);
    EXPECT_TRUE(stage.Has(text)) << text;
    System<Scenes>().Unload(SceneNameConstants::PopupDownloadContent);
    stage.Pass(0.1);
  }
}

}  // namespace
}  // namespace Gavelon
