#include <gtest/gtest.h>

#include "game/core/constants/SceneNameConstants.h"
#include "game/core/popups/screens/BasicPopup.h"
#include "game/lobby/screens/LobbyController.h"
#include "game/progression/gifts/GiftsModel.h"
#include "game/progression/gifts/screens/GiveGiftsPopup.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

class GiftsTest : public testing::Test {
 protected:
  GiftsTest() {
    stage.LoadConfiguration();
    stage.ChangePlayer([](auto& player) { player.chests.clear(); });
    stage.Open(SceneNameConstants::Lobby);
    stage.Pass(5, 0.05);
  }
  void Assign(std::vector<LocalServices::Gift> gifts) {
    stage.ChangePlayer([&](auto& player) { player.gifts = std::move(gifts); });
  }
  bool IsNotified(std::size_t index) { return stage.StoredPlayer().gifts.at(index).notified; }

  Testing::GameStage stage;
};

TEST_F(GiftsTest, ANewGiftIsReportedAndShownOnce) {
  Assign({{.id = "unknown"}, {.id = "firstPower"}});
  stage.Services.Add({.Path = "/gifts/notify", .Times = 2, .Status = 500});
  stage.AllowLog("retrying");
  stage.ExpectLog("unknown");  // its rewards aren't in the configuration
  const auto step = TriggerGiveGifts(LobbyController::GetInstance());
  stage.PassUntilShown("A gift for you!");
  stage.Pass(5, 0.05);
  EXPECT_EQ(stage.TextOf("calculatorPower/Amount"), "2");
  EXPECT_EQ(stage.TextOf("stopPower/Amount"), "2");
  stage.Tap("Collect");
  stage.Await(step);
  EXPECT_TRUE(IsNotified(0) && IsNotified(1));

  stage.Await(TriggerGiveGifts(LobbyController::GetInstance()));
  EXPECT_FALSE(System<Scenes>().IsLoaded(SceneNameConstants::PopupGiveGifts));
  EXPECT_EQ(stage.Http.Count("POST", "/gifts/notify"), 4);
}

TEST_F(GiftsTest, ThePopupShowsWhatThereIs) {
  const GiftConfig one{"small", {{"hardCurrency", "currency", 5}}};
  const auto popup = ShowPopup(SceneNameConstants::PopupGiveGifts, OnGiveGiftsOpenedSignal{one});
  stage.PassUntilShown("A gift for you!");
  stage.Pass(1);
  EXPECT_EQ(stage.TextOf("hardCurrency/Amount"), "5");
  stage.PressBack();
  stage.Await(popup);
  stage.Await(ShowPopup(SceneNameConstants::PopupGiveGifts));  // without a record it closes by itself
}

TEST_F(GiftsTest, AProfileWithoutGiftsGivesNone) {
  stage.Services.Add({.Path = "/me", .Status = 200, .Body = R"({"profile": {}, "currencies": {}})"});
  stage.ExpectLog("Could not parse storage json");
  EXPECT_TRUE(stage.Await(stage.GetService<GiftsModel>().GetGifts()).empty());
}

}  // namespace
}  // namespace Gavelon
