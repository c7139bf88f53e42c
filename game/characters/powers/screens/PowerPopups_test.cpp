#include <algorithm>
#include <gtest/gtest.h>

#include "engine/assets/Assets.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "game/characters/powers/PowerPurchaseController.h"
#include "game/characters/powers/PowerSignals.h"
#include "game/characters/powers/screens/PowerSelection.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/core/currencies/CurrencySignals.h"
#include "game/core/popups/screens/BasicPopup.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

using Strings = std::vector<std::string>;

class PowersInTheLobby : public testing::Test {
 protected:
  PowersInTheLobby() {
    stage.LoadConfiguration();
    System<Scenes>().Register("Pickers", [](Object& root) { AddPowerSelection(root, "Picker"); });
  }

  auto OpenShop(const std::string& powerId) {
    closing = stage.GetService<SignalDispatcher>().AddListener<PowerPurchasePopupCloseSignal>(
        [this](const auto& signal) { calls.push_back((signal.confirmed ? "bought " : "left ") + signal.powerId); });
    auto popup = ShowPopup(SceneNameConstants::PopupBuyMorePowers, PowerPurchasePopupOpenSignal{powerId});
    stage.PassUntilShown("Out of uses");
    stage.Pass(0.3);
    return popup;
  }

  PowerSelection& OpenPicker(const std::string& powerId, bool showPlayerPowersAmount = true) {
    stage.Open("Pickers");
    auto& picker = stage.Get<PowerSelection>("Picker");
    picker.onSelect.Listen(picker, [this](const std::string& id) { calls.push_back("select " + id); });
    picker.onDeselect.Listen(picker, [this](const std::string& id) { calls.push_back("deselect " + id); });
    picker.onNotEnoughPower.Listen(picker, [this](const std::string& id) { calls.push_back("sell " + id); });
    picker.Init(*stage.GetService<PowerRepository>().GetConfig(powerId), showPlayerPowersAmount);
    stage.Pass(0.3);
    return picker;
  }

  void SetStops(int uses) {
    stage.ChangePlayer([=](auto& player) { player.currencies = {.rank = 4, .stopPower = uses}; });
    stage.GetService<CurrencyModel>().InvalidateCache();
  }
  int Purchases() const { return stage.Http.Count("POST", "/powers/purchase-power"); }

  Testing::GameStage stage;
  Strings calls;
  Subscription closing;
};

TEST_F(PowersInTheLobby, ThePopupSellsOnePackAndCannotBeClosedMeanwhile) {
  const auto popup = OpenShop("stop");
  EXPECT_EQ(stage.TextOf("Amount"), "3");
  EXPECT_EQ(stage.TextOf("Buy"), "18");
  EXPECT_TRUE(stage.Events.back().contains("power-purchase")) << stage.Events.back();

  int gemsShown = -1;
  const Subscription topBar = stage.GetService<SignalDispatcher>().AddListener<OnUpdateHardCurrency>(
      [&](const auto& gems) { gemsShown = gems.currency; });
  stage.Http.Latency = 2;
  stage.Tap("Buy");
  stage.TapAt(stage.Find("Buy")->ScreenBounds().Center());
  stage.TapAt(stage.Find("Close")->ScreenBounds().Center());
  stage.PressBack();
  EXPECT_FALSE(stage.Await(stage.GetService<PowerPurchaseController>().PurchasePower("calculator")));
  stage.Pass(1);
  EXPECT_TRUE(stage.Has("Out of uses"));

  stage.Await(popup);
  stage.Pass(0.1);
  EXPECT_EQ(calls, Strings{"bought stop"});
  EXPECT_EQ(Purchases(), 1);
  EXPECT_EQ(gemsShown, 12);
  EXPECT_FALSE(stage.Has("Empty pockets"));
}

TEST_F(PowersInTheLobby, ClosingBuysNothingAndEveryFailureShowsTheEmptyPurse) {
  auto popup = OpenShop("calculator");
  stage.Tap("Close");
  stage.Await(popup);
  popup = OpenShop("calculator");
  stage.PressBack();
  stage.Await(popup);
  EXPECT_EQ(Purchases(), 0);

  stage.ChangePlayer([](auto& player) { player.currencies.hardCurrency = 11; });
  for (const bool isRefusedForGems : {true, false}) {
    if (!isRefusedForGems) stage.Services.Add({.Path = "/purchase-power", .Times = 1, .Status = 400});
    OpenShop("calculator");
    stage.Tap("Buy");
    stage.PassUntilShown("Empty pockets");
    EXPECT_FALSE(stage.Has("Out of uses"));
    isRefusedForGems ? stage.Tap("Ok") : stage.PressBack();
    stage.PassUntil([&] { return !stage.Find("Popup"); });
    stage.Pass(1);
  }
  EXPECT_EQ(calls, Strings(4, "left calculator"));
}

TEST_F(PowersInTheLobby, TheInformationPagesForwardAndLeavesASecondAfterItsLastPage) {
  auto& powers = stage.GetService<PowerRepository>();
  PowerConfig stop = *powers.GetConfig("stop");
  stop.cooldownMs = 1999;
  powers.AddConfig(stop);
  const auto hasClosed = [&] { return stage.GetService<SignalBoard>().Consume<PowerDetailsPopupCloseSignal>(); };

  for (const bool byKey : {true, false}) {
    const auto next = [&] { byKey ? stage.PressBack() : stage.Tap("Next"); };
    const auto popup = ShowPopup(SceneNameConstants::PopupPowersInfo);
    stage.PassUntilShown("Lasts 6 s");
    EXPECT_FALSE(stage.Has("Bid Boom"));
    next();
    stage.PassUntilShown("Ready again after 1 s");
    EXPECT_FALSE(stage.Has("Calculator"));
    next();
    stage.Pass(0.9);
    EXPECT_FALSE(hasClosed());
    stage.Await(popup, 0.2);
    EXPECT_TRUE(hasClosed());
  }
}

TEST_F(PowersInTheLobby, APickerFollowsThePlayersUses) {
  SetStops(0);
  PowerSelection& picker = OpenPicker("stop");
  stage.Tap("Picker");
  SetStops(2);
  stage.Await(picker.UpdateValues());
  stage.Pass(0.1);
  EXPECT_EQ(stage.TextOf("Uses"), "2");
  EXPECT_EQ(stage.TextOf("Name"), "Bid Boom");
  for (int tap = 0; tap < 3; ++tap) stage.Tap("Picker");
  SetStops(0);
  stage.Tap("Picker");
  stage.Pass(0.3);
  stage.Tap("Picker");
  EXPECT_EQ(calls, (Strings{"sell stop", "select stop", "deselect stop", "select stop", "deselect stop", "sell stop"}));
}

TEST_F(PowersInTheLobby, EachPowerIsSelectedWithItsOwnSound) {
  for (const std::string powerId : {"stop", "calculator"}) {
    OpenPicker(powerId).Select();
    EXPECT_EQ(KvApp::Audio().IsSoundPlaying("sfx_lobby_power_select_bomb"), powerId == "stop");
    EXPECT_EQ(KvApp::Audio().IsSoundPlaying("sfx_lobby_power_select_calc"), powerId == "calculator");
    stage.Pass(1, 0.1);
  }
}

TEST_F(PowersInTheLobby, SlowBalancesDoNotUndoASelection) {
  SetStops(2);
  PowerSelection& picker = OpenPicker("stop");
  stage.Tap("Picker");
  SetStops(1);
  stage.Http.Latency = 0.5;
  stage.Tap("Picker");
  stage.Tap("Picker");
  stage.PassUntil([&] { return picker.powerAmountTxt->Text() == "1"; });
  EXPECT_EQ(picker.State(), PowerSelectorState::Selected);
  EXPECT_EQ(calls.back(), "select stop");
}

TEST_F(PowersInTheLobby, APickerWorksWithoutItsIconAndCanShowThePackSize) {
  SetStops(7);
  System<Assets>().Missing.insert("Powers/icon_stop");
  stage.ExpectLog("Failed to load power asset! stop ");
  OpenPicker("stop", false);
  EXPECT_EQ(stage.TextOf("Uses"), "3");
  stage.Tap("Picker");
  EXPECT_EQ(calls, Strings{"select stop"});
}

}  // namespace
}  // namespace Gavelon
