#include "game/pawnshop/counter/screens/PawnShopLobbyUI.h"

#include <algorithm>
#include <gtest/gtest.h>

#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/ui/KvBackKeyManager.h"
#include "game/ads/IAdsService.h"
#include "game/core/constants/AssetConstants.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/pawnshop/shop/TestPawnShop.h"
#include "game/progression/milestones/MilestoneSignals.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

using Lines = TestPawnShop::Lines;

// A stack of five item102 has a list price of 100.
class CounterTest : public testing::Test {
 protected:
  CounterTest() {
    stage.LoadConfiguration();
    shop = &TestPawnShop::Register();
  }

  void Open() {
    stage.Open(SceneNameConstants::PawnShopLobby);
    stage.Pass(1.5);
    shop->Take();
  }
  void Reload() { stage.GetService<SignalDispatcher>().Dispatch<OnPawnShopPawnItemsSignal>(); }
  void Decide(const char* button) {
    stage.Tap("Customer");
    stage.Pass(0.6);
    stage.Tap(button);
  }
  // The bodies and faces at the counter, the first one first: "Happy/c01".
  Lines Figures() const {
    Lines figures;
    for (const auto& customer : System<Scenes>().FindAll<PawnShopCustomerUI>())
      figures.insert(figures.begin(), customer->mainImage->Style.picture->Key.substr(std::size("Customers/") - 1));
    return figures;
  }
  bool IsTabletUp() const { return stage.Has("Haggle"); }

  Testing::GameStage stage;
  TestPawnShop* shop = nullptr;
};

TEST_F(CounterTest, CustomersLineUpOnceEachAndNobodyBlocksTheOthers) {
  shop->AddCustomer("item102", 125, "customer02", 5);
  shop->Shop.pawnshop.itemStatusesQueue.emplace_back("a timer that is gone");
  shop->AddCustomer("item101", 9, "a new customer");
  shop->AddCustomer("item101", 9, "customer04");
  stage.Open(SceneNameConstants::PawnShopLobby);
  for (int reloads = 0; reloads < 4; ++reloads) {
    Reload();
    stage.Pass(0.2);
  }
  stage.Pass(1.5);
  EXPECT_EQ(Figures(), Lines({"Happy/c02", "Prefabs/placeholder", "Prefabs/c04"}));
  EXPECT_TRUE(KvApp::Audio().IsSoundPlaying(BGMFiles::PawnShop));

  stage.Tap("Customer");
  stage.TapAt({540, 1000});  // a double tap
  stage.Pass(0.6);
  EXPECT_TRUE(stage.TextOf("Speech").contains("$125"));
  EXPECT_EQ(stage.TextOf("Profit"), "+25%");
  EXPECT_EQ(stage.TextOf("Item/Price"), "$100");
  EXPECT_EQ(stage.TextOf("Item/Amount"), "x5");
  stage.PressBack();
  stage.Pass(0.6);
  EXPECT_FALSE(IsTabletUp());
}

TEST_F(CounterTest, ACustomerWhoseStackIsGoneMakesWayForTheNext) {
  shop->AddCustomer("item102", 125, "customer02", 5);
  shop->AddCustomer("item101", 9, "customer04");
  Open();
  shop->Timers.erase(shop->Timers.begin());
  stage.ExpectLog("The timer of a waiting customer is gone");
  stage.Tap("Customer");
  stage.Pass(3);
  EXPECT_FALSE(IsTabletUp());
  EXPECT_EQ(Figures(), Lines({"Happy/c04"}));
}

TEST_F(CounterTest, ASalePaysAndNothingInterruptsIt) {
  const std::string first = shop->AddCustomer("item102", 125, "customer02", 5);
  shop->AddCustomer("item101", 9, "customer04");
  shop->Earned = {.trophiesEarned = 3, .ranksEarned = 1};
  int trophies = 0;
  const Subscription earning = stage.GetService<SignalDispatcher>().AddListener<ProgressionTrophiesRankEarnedSignal>(
      [&](const auto& signal) { trophies += signal.trophiesEarned; });
  Open();
  int leaving = 0;
  KvBackKeyManager::Instance().RegisterRecurringBackKeyEvent(*System<Scenes>().FindFirst<PawnShopLobbyUI>(),
                                                             [&] { ++leaving; });

  Decide("Accept");
  EXPECT_EQ(shop->Take(), Lines({"sell " + first, "reload"}));
  stage.Pass(1);
  EXPECT_EQ(Figures(), Lines({"Happy/c02", "Prefabs/c04"}));
  stage.Pass(1.5);
  EXPECT_TRUE(stage.Has("$ 125") || stage.Has("$ ")) << "the money counts up";
  stage.PressBack();
  EXPECT_EQ(leaving + trophies, 0);
  stage.Pass(1.2);
  stage.PressBack();
  EXPECT_EQ(leaving, 1);
  EXPECT_EQ(trophies, 3);
  EXPECT_EQ(Figures(), Lines({"Happy/c04"}));
}

TEST_F(CounterTest, ARefusedCustomerLeavesAngrilyAndTheClockFollowsTheAnswer) {
  const std::string first = shop->AddCustomer("item102", 90, "customer02", 5);
  Open();
  EXPECT_EQ(stage.TextOf("Clock"), "Nobody on the way");
  shop->StartCountdown(3909);
  Decide("Refuse");
  stage.Pass(1);
  EXPECT_EQ(shop->Take(), Lines({"refuse " + first})) << "a refusal doesn't reload the shop";
  EXPECT_EQ(Figures(), Lines({"Angry/c02"}));
  EXPECT_EQ(stage.TextOf("Clock"), "1 : 05 : 07");
  stage.Pass(1.5);
  EXPECT_EQ(Figures(), Lines());
}

TEST_F(CounterTest, TheNextCustomerForAStackComesWhileTheLastOneLeaves) {
  const std::string stack = shop->AddCustomer("item102", 90, "customer02", 5);
  Open();
  Decide("Refuse");
  stage.Pass(1);
  shop->Shop.pawnshop.itemStatusesQueue = {stack};
  Reload();
  stage.Pass(3);
  EXPECT_EQ(Figures(), Lines({"Happy/c02"}));
}

TEST_F(CounterTest, TheHelpExplainsHaggling) {
  shop->AddCustomer("item102", 90);
  Open();
  Decide("Help");
  for (const char* page : {"Spin the wheel", "costs energy", "know when to stop"}) {
    stage.PassUntilShown(page);
    stage.PressBack();
  }
  stage.Pass(1.2);
  EXPECT_TRUE(IsTabletUp() && !System<Scenes>().IsLoaded(SceneNameConstants::PopupOverchargeInfo));
}

TEST_F(CounterTest, TheEndOfTheCountdownBringsTheNextCustomer) {
  shop->StartCountdown(5);
  Open();
  EXPECT_EQ(stage.TextOf("Clock"), "00 : 03");
  shop->AddCustomer("item102", 90);
  shop->Shop.pawnshop.queueExpiration.reset();
  stage.Pass(5);
  EXPECT_EQ(shop->Take(), Lines({"reload"}));
  EXPECT_EQ(Figures(), Lines({"Happy/c01"}));

  // A server whose clock is behind isn't asked without a pause: at once, and then after 1, 2, 4 ... seconds.
  shop->StartCountdown(-1);
  Reload();
  stage.Pass(8);
  EXPECT_EQ(shop->Take().size(), 5);
}

TEST_F(CounterTest, AVideoBringsTheNextCustomerSooner) {
  shop->HasAd = false;
  shop->StartCountdown(500);
  Open();
  EXPECT_FALSE(stage.Find("Hurry")->IsInteractable());
  shop->HasAd = true;
  stage.GetService<SignalDispatcher>().Dispatch(OnAdBecomeAvailableSignal{});

  shop->EarnsAdReward = false;
  stage.Tap("Hurry");
  stage.PassUntil([] { return System<Scenes>().IsLoaded(SceneNameConstants::PopupAdFailure); });
  EXPECT_EQ(shop->Take(), Lines({"ad"}));
  stage.PressBack();
  stage.Pass(1);

  shop->EarnsAdReward = true;
  shop->StartCountdown(200);
  stage.Tap("Hurry");
  stage.Pass(1);
  EXPECT_EQ(shop->Take(), Lines({"ad", "hurry"}));
  EXPECT_TRUE(stage.Has("300")) << "the popup names the seconds";
  stage.PressBack();
  stage.Pass(1);
  EXPECT_TRUE(stage.TextOf("Clock").starts_with("03 : 1"));
}

TEST_F(CounterTest, TheParrotHelpsWhoeverHasTooLittleOnSale) {
  const auto hints = [&] {
    int shown = 0;
    for (int reloads = 0; reloads < 6; ++reloads) {
      Reload();
      stage.Pass(1.5);
      shown += stage.Has("on the shelves") || stage.Has("Empty shelves");
      System<Scenes>().FindFirst<PawnShopLobbyUI>()->vesk->Hide();
      stage.Pass(0.5);
    }
    return shown;
  };
  shop->Shop.notEnoughItemsOnSale = true;
  shop->Shop.hasExpired = true;
  stage.Open(SceneNameConstants::PawnShopLobby);
  stage.Pass(3);
  EXPECT_TRUE(stage.Find("Warning"));
  EXPECT_EQ(hints(), 6);

  Reload();
  stage.PassUntilShown("Empty shelves");
  shop->Shop.hasExpired = false;  // the first stack is on sale
  Reload();
  stage.PassUntilShown("More on the shelves");
  EXPECT_EQ(hints(), 3) << "this hint isn't repeated for ever";
  shop->Shop.hasExpired = true;
  Reload();
  stage.PassUntilShown("Empty shelves");
  shop->Shop.notEnoughItemsOnSale = false;
  Reload();
  stage.Pass(1);
  EXPECT_FALSE(stage.Has("shelves sell nothing"));
}

TEST_F(CounterTest, TheAssistantIsOutsideUntilTheFirstHint) {
  stage.Open(SceneNameConstants::PawnShopLobby);
  const Rect bubble = stage.Find("Vesk/Bubble")->ScreenBounds();
  EXPECT_LT(bubble.x + bubble.width, 0);
}

TEST_F(CounterTest, TheTutorialNeedsNoServerAndNoVideo) {
  shop->IsTutorial = true;
  shop->HasAd = false;
  shop->Shop.notEnoughItemsOnSale = true;
  Open();
  EXPECT_FALSE(stage.Has("Empty shelves"));
  EXPECT_EQ(stage.TextOf("Free"), "Free");

  shop->AddCustomer("item102", 90);
  shop->StartCountdown(0);
  stage.Tap("Hurry");
  stage.Pass(1);
  stage.PressBack();
  EXPECT_EQ(Figures(), Lines({"Happy/c01"}));
  stage.GetService<SignalDispatcher>().Dispatch<CustomerSelectSignal>();
  stage.Pass(0.6);
  EXPECT_TRUE(IsTabletUp());
  EXPECT_FALSE(stage.Find("Refuse")->IsInteractable());
}

}  // namespace
}  // namespace Gavelon
