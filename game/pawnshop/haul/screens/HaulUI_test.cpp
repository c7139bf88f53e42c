#include <cmath>
#include <gtest/gtest.h>

#include "engine/ui/Widgets.h"
#include "framework/core/signals/SignalBoard.h"
#include "game/ads/IAdsService.h"
#include "game/core/api/RequestSignals.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/scenes/WithRecord.h"
#include "game/onboarding/OnboardingDAO.h"
#include "game/pawnshop/haul/HaulController.h"
#include "game/pawnshop/haul/HaulSignals.h"
#include "game/pawnshop/stock/screens/InventoryItemUI.h"
#include "testing/GameStage.h"
#include "vendors/ads/ScriptedAdNetwork.h"

namespace Gavelon {
namespace {

using LocalServices::Player;
using LocalServices::StoredItem;
using LocalServices::Trouble;
using Vendors::AdScript;
using Vendors::ScriptedAdNetwork;

constexpr char MovePath[] = "/haul/move-and-sell-excess-v2";

// The player has won nine stacks. The last three are worth 1000 together, and the very last one 140.
class HaulScreen : public testing::Test {
 protected:
  HaulScreen() {
    stage.LoadConfiguration();
    stage.GetService<OnboardingDAO>().FinishOnboarding();
    AdLoader::RequestAds();
    Win({"item110", "item115", "item109", "item114", "item108", "item118", "item213", "item112", "item212"});
    System<Scenes>().Register("Street", [](Object& root) { AddText(root, "Street", "The street"); });
    stage.Open("Street");
  }

  void Win(const std::vector<std::string>& items) {
    stage.ChangePlayer([&](Player& player) {
      player.storage.clear();
      for (const std::string& id : items)
        player.storage.push_back({.itemId = id, .quantity = 1, .haulQuantity = 1, .state = "WORN"});
    });
  }
  void OpenHaul(const OnHaulOpenedSignal& signal = {}) {
    System<Scenes>().LoadAdditive(SceneNameConstants::Haul, WithRecord(signal));
    stage.Pass(0.1);
  }
  bool IsOpen() const { return System<Scenes>().IsLoaded(SceneNameConstants::Haul); }
  bool CanUse(std::string_view button) const { return stage.Find(button) && stage.Find(button)->IsInteractable(); }
  void TapWhenReady(std::string_view button, std::source_location where = std::source_location::current()) {
    stage.PassUntil([&] { return CanUse(button); }, 15, where);
    stage.Pass(0.5);
    stage.Tap(button, where);
  }
  // The most valuable stacks come first.
  void Load(int count, int from = 0) {
    stage.PassUntil([&] { return CanUse("Collect"); });
    for (int index = from; index < from + count; ++index) {
      const std::string card = Format("Item {0}", index);
      if (!stage.Find(card)) stage.Drag("Items", {0, 500});
      stage.Tap(card);
    }
    stage.Pass(0.1);
  }
  // Whether the lobby has something to deliver.
  bool PassUntilClosed() {
    stage.PassUntil([&] { return !IsOpen(); });
    const auto closed = stage.GetService<SignalBoard>().Consume<OnHaulClosedSignal>();
    return closed && closed->hasMovedItems;
  }

  int Coins() { return stage.StoredPlayer().currencies.softCurrency - 2000; }
  int CountAtHome() {
    int count = 0;
    for (const StoredItem& item : stage.StoredPlayer().storage) count += item.quantity - item.haulQuantity;
    return count;
  }
  int Moves() const { return stage.Http.Count("POST", MovePath); }

  Testing::GameStage stage;
};

TEST_F(HaulScreen, TheTruckTakesSixStacksAndTwoMoreForGems) {
  OpenHaul();
  Load(7);
  EXPECT_TRUE(stage.Has("Free: 0 of 6"));
  EXPECT_EQ(stage.TextOf("BuySlots"), "8");
  stage.Tap("BuySlots");
  stage.PassUntilShown("Your truck is longer for this trip!");
  TapWhenReady("HaulSlotBoughtPopup/Ok");
  stage.Pass(1);
  EXPECT_TRUE(stage.Has("Free: 2 of 8"));
  EXPECT_EQ(stage.TextOf("HardCurrency"), "22");

  Load(2, 6);
  stage.Pass(0.5);
  EXPECT_EQ(stage.TextOf("Plate"), "8/8");
  EXPECT_EQ(stage.TextOf("BuySlots"), "16");
  stage.Tap("Collect");
  TapWhenReady("Sell");
  EXPECT_TRUE(PassUntilClosed());
  EXPECT_EQ(Coins(), 112);
  EXPECT_EQ(CountAtHome(), 8);
}

TEST_F(HaulScreen, ASilentServerKeepsNobodyAtTheTruck) {
  OpenHaul();
  Load(6);
  stage.Tap("Collect");
  stage.Services.Add({.Path = MovePath, .Delay = 20});
  TapWhenReady("Sell");
  stage.PassUntil([&] { return !IsOpen(); }, 12);
  EXPECT_FALSE(stage.Await(stage.GetService<HaulController>().ShouldOpenHaul()))
      << "the sale would use up slots that are bought meanwhile";
}

// A sale uses up the slots that were bought.
TEST_F(HaulScreen, NothingIsSoldBeforeThePlayerKnowsHowAPurchaseOfSlotsHasEnded) {
  stage.AllowLog("Error on request");
  stage.AllowLog("[HaulModel] StatusCode=");
  const auto buySlots = [&] {
    stage.ChangePlayer([](Player& player) { player.currencies.haulSlotsTemporary = 0; });
    stage.GetService<SignalDispatcher>().Dispatch<InvalidateInventoryAndCurrenciesSignal>();
    OpenHaul();
    Load(6);
    TapWhenReady("BuySlots");
  };
  const auto hasTruckWaiting = [&] { return stage.Await(stage.GetService<HaulController>().ShouldOpenHaul()); };

  stage.Services.Add({.Path = "/upgrade-slots", .Times = 3, .Delay = 1000});
  buySlots();
  stage.Pass(11, 0.1);
  stage.PressBack();  // acts as the button
  EXPECT_FALSE(PassUntilClosed());
  EXPECT_FALSE(hasTruckWaiting()) << "the purchase still runs";
  stage.Pass(120, 0.1);
  EXPECT_TRUE(hasTruckWaiting());

  for (const bool isBackOnline : {true, false}) {
    stage.Services.Add({.Path = "/upgrade-slots", .Times = 3, .Drop = true});
    buySlots();
    stage.Services.Add({.Path = "/me", .Times = Trouble::Always, .Status = 503});
    stage.PassUntil([&] { return CanUse("PopupNoAnswer/Ok"); }, 100);
    TapWhenReady("PopupNoAnswer/Ok");
    if (isBackOnline) stage.Services.ClearTrouble();
    TapWhenReady("Collect");
    if (isBackOnline) {
      TapWhenReady("HaulSlotBoughtPopup/Ok");
      EXPECT_TRUE(stage.Has("Free: 2 of 8"));
      stage.Await(System<Scenes>().Unload(SceneNameConstants::Haul));
    }
  }
  EXPECT_FALSE(PassUntilClosed());
  EXPECT_EQ(Moves(), 0);
}

TEST_F(HaulScreen, TheTruckDoesNotLeaveBeforeItsSlotsAreBought) {
  OpenHaul();
  Load(6);
  stage.Services.Add({.Path = "/me", .Delay = 12});  // the balances, which are read before the purchase
  stage.GetService<SignalDispatcher>().Dispatch<InvalidateInventoryAndCurrenciesSignal>();
  TapWhenReady("BuySlots");
  stage.Pass(11, 0.1);
  stage.Tap("Collect");
  EXPECT_FALSE(PassUntilClosed());
  stage.Pass(3);
  EXPECT_EQ(stage.StoredPlayer().currencies.haulSlotsTemporary, 2);
}

TEST_F(HaulScreen, SlotsThatCameWithoutAnAnswerAreNotBoughtAgain) {
  stage.AllowLog("Error on request");
  stage.AllowLog("[HaulModel] StatusCode=");
  stage.Services.Add({.Path = "/upgrade-slots", .Times = 3, .Drop = true});
  OpenHaul();
  Load(6);
  TapWhenReady("BuySlots");
  stage.Services.Add({.Path = "/me", .Times = 5, .Status = 503});
  TapWhenReady("PopupNoAnswer/Ok");
  TapWhenReady("BuySlots");
  TapWhenReady("HaulSlotBoughtPopup/Ok");
  EXPECT_TRUE(stage.Has("Free: 2 of 8"));
  EXPECT_EQ(stage.StoredPlayer().currencies.hardCurrency, 22);
}

TEST_F(HaulScreen, SellsNoSlotsThatWouldStayEmpty) {
  Win({"item110", "item115", "item109", "item114", "item108", "item118"});
  stage.GetService<SignalDispatcher>().Dispatch<InvalidateInventoryItems>();
  OpenHaul();
  Load(6);
  stage.Pass(0.5);
  EXPECT_TRUE(stage.Has("Free: 0 of 6"));
  EXPECT_FALSE(stage.Has("BuySlots"));
}

TEST_F(HaulScreen, TheRestIsSoldForMoreAfterAnAd) {
  for (const auto& [button, coins, title] :
       {std::tuple{"Sell", 800, "Sold at 80%"}, {"SellWithAd", 1100, "Sold at 110%"}}) {
    const int before = Coins();
    ScriptedAdNetwork::Current().Script = AdScript{.RewardAt = 0.1};
    Win({"item115", "item110", "item109", "item108", "item114", "item118", "item213", "item112", "item212"});
    stage.GetService<SignalDispatcher>().Dispatch<InvalidateInventoryItems>();
    OpenHaul();
    Load(6);
    stage.Tap("Collect");
    stage.PassUntilShown("Sell for $800");
    EXPECT_TRUE(stage.Has("Worth $1000. Here you get 80% of that."));
    EXPECT_TRUE(stage.Has("Ad: sell for $1100"));
    TapWhenReady(button);
    stage.PassUntilShown(title);
    EXPECT_TRUE(PassUntilClosed());
    EXPECT_EQ(Coins() - before, coins);
  }
}

TEST_F(HaulScreen, AnAdThatIsClosedEarlyLeavesBothButtons) {
  ScriptedAdNetwork::Current().Script = AdScript{};
  OpenHaul();
  Load(6);
  stage.Tap("Collect");
  TapWhenReady("SellWithAd");
  TapWhenReady("PopupFailVideoAD/Ok");
  stage.PassUntil([&] { return CanUse("SellWithAd") && CanUse("Sell"); });
  EXPECT_EQ(Moves(), 0);
}

TEST_F(HaulScreen, AWatchedVideoCountsUntilASaleHasUsedIt) {
  stage.AllowLog("503");
  ScriptedAdNetwork::Current().Script = AdScript{.RewardAt = 0.1};
  const auto sellWithAd = [&] {
    OpenHaul();
    Load(6);
    stage.Tap("Collect");
    TapWhenReady("SellWithAd");
  };
  sellWithAd();
  stage.Await(System<Scenes>().Unload(SceneNameConstants::Haul));  // as the router does
  stage.Pass(3);
  ScriptedAdNetwork::Current().Script = AdScript{};  // no further video earns anything
  stage.Services.Add({.Path = MovePath, .Times = 3, .Status = 503});
  sellWithAd();
  PassUntilClosed();
  EXPECT_EQ(Coins(), 0);
  sellWithAd();
  PassUntilClosed();
  EXPECT_EQ(Coins(), 1100);

  Win({"item110", "item115"});
  stage.GetService<SignalDispatcher>().Dispatch<InvalidateInventoryItems>();
  OpenHaul();
  stage.PassUntil([&] { return CanUse("Collect"); });
  stage.Tap("Collect");
  TapWhenReady("PopupConfirmationHaul/Yes");
  TapWhenReady("SellWithAd");
  stage.PassUntil([] { return System<Scenes>().IsLoaded(SceneNameConstants::PopupAdFailure); });
}

TEST_F(HaulScreen, FreeSlotsAreAskedAboutUnlessNothingStaysBehind) {
  OpenHaul();
  Load(2);
  for (const bool byKey : {true, false}) {
    stage.Tap("Collect");
    stage.PassUntilShown("There's room for 4 more.");
    stage.Pass(0.5);
    byKey ? stage.PressBack() : stage.Tap("PopupConfirmationHaul/No");
    stage.PassUntil([&] { return CanUse("Collect"); });
  }
  stage.Tap("Collect");
  TapWhenReady("PopupConfirmationHaul/Yes");
  TapWhenReady("Sell");
  EXPECT_TRUE(PassUntilClosed());
  EXPECT_EQ(CountAtHome(), 2);

  Win({"item101", "item102"});
  stage.GetService<SignalDispatcher>().Dispatch<InvalidateInventoryItems>();
  const int coins = Coins();
  OpenHaul();
  Load(2);
  stage.PressBack();  // acts as the button
  EXPECT_TRUE(PassUntilClosed());
  EXPECT_EQ(Coins(), coins);
  EXPECT_EQ(CountAtHome(), 2);
}

TEST_F(HaulScreen, NothingReactsWhileTheServerIsBusy) {
  OpenHaul();
  Load(6);
  stage.Services.Add({.Path = "/haul/upgrade-slots", .Delay = 3});
  stage.Pass(0.5);
  stage.Tap("BuySlots");
  stage.Pass(1);
  EXPECT_FALSE(CanUse("Collect") || CanUse("BuySlots"));
  stage.PressBack();
  TapWhenReady("HaulSlotBoughtPopup/Ok");
  TapWhenReady("Collect");
  TapWhenReady("PopupConfirmationHaul/Yes");
  stage.Services.Add({.Path = MovePath, .Delay = 3});
  TapWhenReady("Sell");
  stage.Pass(1);
  EXPECT_FALSE(CanUse("SellWithAd") || CanUse("Sell"));
  stage.PressBack();
  PassUntilClosed();
  EXPECT_EQ(Moves(), 1);
}

TEST_F(HaulScreen, AFailureLosesNothingAndClosesTheScreen) {
  stage.AllowLog("Error on request");
  stage.AllowLog("[HaulModel] StatusCode=");
  stage.ChangePlayer([](Player& player) { player.currencies.hardCurrency = 7; });
  OpenHaul();
  Load(6);
  stage.Pass(0.5);
  stage.Tap("BuySlots");
  TapWhenReady("PopupNoCurrency/Ok");
  TapWhenReady("Collect");
  stage.Services.Add({.Path = MovePath, .Times = 3, .Status = 503});
  TapWhenReady("Sell");
  EXPECT_FALSE(PassUntilClosed());
  EXPECT_EQ(Coins(), 0);
  EXPECT_TRUE(stage.Await(stage.GetService<HaulController>().ShouldOpenHaul()));

  stage.GetService<SignalDispatcher>().Dispatch<InvalidateInventoryItems>();
  stage.Services.Add({.Path = "/me", .Times = 5, .Status = 503});
  OpenHaul();
  EXPECT_FALSE(PassUntilClosed());
  EXPECT_EQ(Moves(), 3) << "a truck that can't be read isn't sold unseen";
}

TEST_F(HaulScreen, BeforeThePawnShopEverythingIsSold) {
  KvPlayerPrefs::Set(PlayerPrefsConstants::HAS_SHOWN_TUTORIAL, false);
  OpenHaul();
  TapWhenReady("Sell");
  EXPECT_FALSE(PassUntilClosed());
  EXPECT_TRUE(stage.StoredPlayer().storage.empty());
  EXPECT_EQ(Coins(), 14224);
}

TEST_F(HaulScreen, ASecondTapOnTheButtonOfTheResultsSellsNothing) {
  KvPlayerPrefs::Set(PlayerPrefsConstants::HAS_SHOWN_TUTORIAL, false);
  const Vector2 button{540, 139};  // its centre
  stage.TapAt(button);
  OpenHaul();
  stage.Pass(0.5);
  EXPECT_TRUE(CanUse("Sell") && stage.Find("Sell")->ScreenBounds().Contains(button));
  stage.TapAt(button);
  stage.Pass(1);
  EXPECT_EQ(Moves(), 0);
  stage.TapAt(button);
  PassUntilClosed();
  EXPECT_EQ(Moves(), 1);
}

TEST_F(HaulScreen, OnEveryPhoneACutRowShowsThatMoreIsSold) {
  KvPlayerPrefs::Set(PlayerPrefsConstants::HAS_SHOWN_TUTORIAL, false);
  OpenHaul();
  stage.PassUntil([&] { return CanUse("Sell"); });
  for (const int height : {640, 720, 760, 780, 800, 840}) {
    stage.ResizeScreen(360, height);
    const float lastRow = std::fmod(stage.Find("Items")->Bounds().height, InventoryItemSize.y + Theme::Gap);
    EXPECT_GT(lastRow, 0.1f * InventoryItemSize.y) << height;
    EXPECT_LT(lastRow, 0.9f * InventoryItemSize.y) << height;
  }
}

TEST_F(HaulScreen, ABrokenRemoteValueSwitchesTheAdAndTheSlotsOff) {
  for (const char* value : {"", "[true]", "broken", R"({"ExtraProfitAdEnable": "maybe"})"}) {
    SCOPED_TRACE(value);
    stage.RemoteValues["HaulRemoteConfig"] = value;
    OpenHaul();
    Load(6);
    stage.Pass(0.5);
    EXPECT_FALSE(stage.Has("+2"));
    stage.Tap("Collect");
    stage.PassUntil([&] { return CanUse("Sell"); });
    EXPECT_FALSE(stage.Find("SellWithAd"));
    stage.Await(System<Scenes>().Unload(SceneNameConstants::Haul));
  }
}

TEST(HaulInTheLobby, IsOfferedAgainAfterAKillAndThenDelivered) {
  Testing::GameStage stage(Testing::StartAt::FirstFrame);
  stage.PlayToLobby();
  stage.GetService<OnboardingDAO>().FinishOnboarding();
  stage.ChangePlayer([](Player& player) {
    for (const char* id : {"item101", "item102"})
      player.storage.push_back({.itemId = id, .quantity = 1, .haulQuantity = 1, .state = "WORN"});
  });
  const auto passUntilReady = [&](const char* button) {
    stage.PassUntil([&] { return stage.Find(button) && stage.Find(button)->IsInteractable(); }, 20);
    stage.Pass(0.5);
  };
  const auto tapWhenReady = [&](const char* button) {
    passUntilReady(button);
    stage.Tap(button);
  };
  const auto driveOff = [&] {
    stage.PlayToLobby();
    passUntilReady("Collect");
    stage.Tap("Item 0");
    stage.Tap("Collect");
    tapWhenReady("PopupConfirmationHaul/Yes");
    stage.Pass(3);
  };
  stage.Restart();
  driveOff();
  stage.Kill();
  driveOff();
  tapWhenReady("Sell");

  const auto isDelivering = [] { return System<Scenes>().IsLoaded(SceneNameConstants::HaulTruckDelivery); };
  stage.PassUntil(isDelivering);
  passUntilReady("Play");
  EXPECT_TRUE(isDelivering()) << "nobody has to wait for the truck";
  stage.PassUntil([&] { return !isDelivering(); });
  const auto storage = stage.StoredPlayer().storage;
  ASSERT_EQ(storage.size(), 1);
  EXPECT_EQ(storage[0].itemId, "item102");
  EXPECT_EQ(storage[0].haulQuantity, 0);
}

}  // namespace
}  // namespace Gavelon
