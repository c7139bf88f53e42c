#include "game/pawnshop/energy/screens/EnergyPopup.h"

#include <algorithm>
#include <gtest/gtest.h>
#include <optional>

#include "framework/core/signals/SignalDispatcher.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

class EnergyPopupTest : public testing::Test {
 protected:
  EnergyPopupTest() {
    stage.ChangePlayer([](auto& player) { player.currencies = {.hardCurrency = 45, .rank = 3, .energy = 29}; });
    stage.LoadConfiguration();
    System<Scenes>().Register("Shop", [](Object& root) { AddBuyEnergyButton(AddHud(root, 30)); });
    stage.Open("Shop");
    closing = stage.GetService<SignalDispatcher>().AddListener<EnergyPurchasePopupCloseSignal>(
        [this](const auto& signal) { hasBought = signal.confirmed; });
  }
  void OpenFromTheTopBar() {
    stage.Tap("BuyEnergy");
    stage.PassUntilShown("Need a second wind?");
  }

  Testing::GameStage stage;
  Subscription closing;
  std::optional<bool> hasBought;
};

TEST_F(EnergyPopupTest, SellsThePackThatItShowsAndTheTopBarCountsToIt) {
  stage.Pass(0.5);
  OpenFromTheTopBar();
  stage.Pass(1);
  EXPECT_EQ(std::ranges::count_if(stage.Events, [](auto& event) { return event.contains("energy-purchase"); }), 2);
  EXPECT_EQ(stage.TextOf("Pack2/Amount"), "x20");
  EXPECT_EQ(stage.TextOf("Pack2/Buy"), "30");
  stage.Tap("Pack2/Buy");
  stage.PassUntil([&] { return hasBought.has_value(); });
  EXPECT_TRUE(*hasBought);
  stage.Pass(2);
  EXPECT_EQ(stage.TextOf("Energy/Amount"), "49");
  EXPECT_EQ(stage.TextOf("HardCurrency/Amount"), "15");
}

TEST_F(EnergyPopupTest, AFailedPurchaseShowsTheEmptyPurse) {
  stage.ChangePlayer([](auto& player) { player.currencies.hardCurrency = 9; });
  OpenFromTheTopBar();
  stage.Pass(0.3);
  stage.Tap("Pack1/Buy");
  stage.PassUntilShown("Empty pockets");
  EXPECT_FALSE(*hasBought);
  EXPECT_EQ(stage.StoredPlayer().currencies.energy, 29);
}

TEST_F(EnergyPopupTest, APackThatIsBoughtAgainBeforeTheResponseIsPaidOnce) {
  stage.Services.Add({.Path = "/purchase-energy", .Delay = 20});
  for (int i = 0; i < 2; ++i) {
    OpenFromTheTopBar();
    stage.Pass(0.5);
    stage.Tap("Pack2/Buy");
    stage.Pass(11);
    if (i == 0) stage.PressBack();
    stage.Pass(1);
  }
  EXPECT_TRUE(*hasBought);
  EXPECT_FALSE(stage.Has("Empty pockets"));
  EXPECT_EQ(stage.TextOf("Energy/Amount"), "49");
  EXPECT_EQ(stage.StoredPlayer().currencies.hardCurrency, 15);
}

}  // namespace
}  // namespace Gavelon
