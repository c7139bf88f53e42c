#include <gtest/gtest.h>

#include "engine/data/Format.h"
#include "engine/ui/Widgets.h"
#include "framework/core/ui/KvBackKeyManager.h"
#include "game/core/popups/PopupWaitSignal.h"
#include "game/core/popups/screens/BasicPopup.h"
#include "game/core/popups/screens/NoCurrencyPopup.h"
#include "game/core/popups/screens/PopupWait.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

struct SeasonResult {
  int Place;
};

struct Offer {
  int Price;
};

class PopupTest : public testing::Test {
 protected:
  PopupTest() {
    auto& scenes = System<Scenes>();
    scenes.Register("Lobby", [](Object&) {});
    scenes.Register(
        "Season",
        [](Object& root) {
          const auto result = GameServices::GetService<SignalBoard>().Consume<SeasonResult>();
          auto& popup = root.Add<BasicPopup>();
          popup.ShouldHandleBackKey = !result || result->Place < 10;
          popup.okButton = AddButton(AddPopup(root, Format("Place {0}", result ? result->Place : 0)), "Ok", "OK");
        },
        Layer::Popup);
    scenes.Register("Offer", [this](Object& root) { BuildOffer(root); }, Layer::Popup);
    stage.Open("Lobby");
  }

  // Answers with the price of its record. The background comes first, so the popup isn't the scene's first widget.
  void BuildOffer(Object& root) {
    const int price = GameServices::GetService<SignalBoard>().Consume<Offer>()->Price;
    auto& popup = root.Add<BasicPopup>();
    AddBackground(root);
    AddButton(AddPopup(root, "Offer"), "Pay", "Pay").Clicked.Listen(popup, [this, &popup, price] {
      ++payments;
      popup.CloseWith(price);
    });
  }

  bool IsOpen(std::string_view scene) const { return System<Scenes>().IsLoaded(scene); }

  int payments = 0;
  Testing::GameStage stage;
};

TEST_F(PopupTest, ClosesOnceByItsButtonOrTheBackKeyAndResumesItsOpener) {
  for (const bool byKey : {false, true}) {
    const auto season = ShowPopup("Season", SeasonResult{3});
    stage.Pass(0.5);
    EXPECT_TRUE(stage.Has("Place 3"));
    byKey ? stage.PressBack() : stage.Tap("Ok");
    stage.Get<Button>("Ok").Click();
    stage.Pass(0.4);
    EXPECT_TRUE(IsOpen("Season")) << "it is on its way out";
    stage.Pass(0.1);
    ASSERT_TRUE(season.HasSucceeded());
    EXPECT_TRUE(season.Result());
    EXPECT_FALSE(IsOpen("Season"));
  }
}

TEST_F(PopupTest, TwoOfOneKindEachGetTheirRecordAndAnswerTheirOpener) {
  const auto lower = ShowPopup<int>("Offer", Offer{10}), upper = ShowPopup<int>("Offer", Offer{20});
  stage.Pass(1);
  stage.Tap("Pay");
  EXPECT_EQ(stage.Await(upper, 1), 20);
  EXPECT_TRUE(lower.IsRunning());
  stage.Tap("Pay");
  EXPECT_EQ(stage.Await(lower, 1), 10);
}

TEST_F(PopupTest, GivesNothingWhenItIsDismissedOrTakenAway) {
  const auto dismissed = ShowPopup<int>("Offer", Offer{10});
  stage.Pass(1);
  stage.PressBack();
  EXPECT_EQ(stage.Await(dismissed), std::nullopt);

  const auto open = ShowPopup("Season");
  stage.Pass(1);
  const auto beforeTheLoad = ShowPopup("Season");
  System<Scenes>().Load("Lobby");
  const auto afterTheLoad = ShowPopup("Season", SeasonResult{3});
  for (const auto& popup : {open, beforeTheLoad, afterTheLoad}) EXPECT_FALSE(stage.Await(popup));
  EXPECT_FALSE(GameServices::GetService<SignalBoard>().HasPublishedSignal<SeasonResult>());
}

TEST_F(PopupTest, KeepsAnAnswerThatWasGivenBeforeItWasTakenAway) {
  const auto offer = ShowPopup<int>("Offer", Offer{10});
  stage.Pass(1);
  stage.Tap("Pay");
  System<Scenes>().Load("Lobby");
  EXPECT_EQ(stage.Await(offer), 10);
}

TEST_F(PopupTest, AWrongAnswerTypeOrASceneWithoutAPopupIsAnError) {
  const auto offer = ShowPopup<bool>("Offer", Offer{10});
  stage.Pass(1);
  stage.Tap("Pay");
  EXPECT_THROW(stage.Await(offer), std::logic_error);
  EXPECT_THROW(stage.Await(ShowPopup("Lobby")), std::logic_error);
}

TEST_F(PopupTest, IsNotPaidTwiceByADoubleTap) {
  ShowPopup("Offer", Offer{10});
  stage.Pass(1);
  const Vector2 point = stage.Find("Pay")->ScreenBounds().Center();
  int presses = 0;
  const Subscription counting = stage.Get<Button>("Pay").Pressed.Listen([&] { ++presses; });
  for (int i = 0; i < 2; ++i) {
    System<Input>().PointerDown(point);
    System<Input>().PointerUp(point);
    stage.Pass(1.0 / 60);
  }
  EXPECT_EQ(payments, 1);
  EXPECT_FALSE(stage.Find("Pay")->IsInteractable());
  EXPECT_TRUE(stage.Find("Pay")->LooksInteractable()) << "it would turn grey as the popup fades";
  EXPECT_EQ(presses, 1) << "a press is reported even by a button that isn't interactable";
}

// Balances that arrive after the router has replaced the screen may already lack the price of the purchase.
TEST_F(PopupTest, AFailedPurchaseIsExplainedOnItsOwnScreenOnly) {
  stage.Http.Latency = 1;
  const Price price{PriceKind::Gems, 1'000'000};
  ShowPurchaseFailure(price);
  stage.Open("Lobby");
  stage.Pass(2);
  EXPECT_FALSE(stage.Has("Empty pockets"));
  ShowPurchaseFailure(price);
  stage.PassUntilShown("Empty pockets");
}

TEST_F(PopupTest, ATextThatWasBeingTypedIsNotSubmittedOnceItCloses) {
  ShowPopup("Season");
  stage.Pass(1);
  TextInput& name = AddTextInput(*stage.Find("Ok")->GetObject().Parent(), "Name", "");
  bool isSubmitted = false;
  name.Submitted.Listen(name, [&] { isSubmitted = true; });
  stage.Tap("Name");
  stage.PressBack();
  stage.TapAt({10, 10});
  stage.Pass(1);
  EXPECT_FALSE(isSubmitted);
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
  stage.Open("Lobby");
  EXPECT_TRUE(isWaiting()) << "the purchase goes on when the screen changes";
  board.Unpublish<PopupWaitSignal>();
  EXPECT_FALSE(isWaiting());

  board.Publish(PopupWaitSignal{});
  stage.Pass(1.0 / 60);  // it is being loaded
  board.Unpublish<PopupWaitSignal>();
  EXPECT_FALSE(isWaiting());
}

}  // namespace
}  // namespace Gavelon
