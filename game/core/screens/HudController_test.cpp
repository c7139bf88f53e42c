#include "game/core/screens/HudController.h"

#include <gtest/gtest.h>

#include "game/core/api/GameApiClient.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/core/currencies/CurrencySignals.h"
#include "game/core/profile/ProfileSignals.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

class HudControllerTest : public testing::Test {
 protected:
  HudControllerTest() { SetBalances(750, 42, 7); }

  void SetBalances(int coins, int gems, int energy) {
    stage.ChangePlayer([&](LocalServices::Player& player) {
      player.currencies.softCurrency = coins;
      player.currencies.hardCurrency = gems;
      player.currencies.energy = energy;
      player.currencies.trophies = 540;
    });
  }

  void Open(Scenes::Build build) {
    stage.Await(Balances().Get());
    System<Scenes>().Register("Screen", std::move(build));
    stage.Open("Screen");
  }

  std::string ShownAfter(double seconds) {
    stage.Pass(seconds);
    return Format("{0} coins, {1} gems, {2}{3} energy", stage.TextOf("SoftCurrency/Amount"),
                  stage.TextOf("HardCurrency/Amount"), stage.TextOf("Energy/Amount"), stage.TextOf("Energy/Cap"));
  }

  CurrencyModel& Balances() { return stage.GetService<CurrencyModel>(); }

  Testing::GameStage stage;
};

TEST_F(HudControllerTest, CountsToNewBalancesWhenTheyAreDispatched) {
  Open([](Object& root) { AddHud(root, 30); });
  EXPECT_EQ(ShownAfter(0), "750 coins, 42 gems, 7 / 30 energy");

  SetBalances(610, 55, 3);
  stage.Await(stage.GetService<GameApiClient>().GetProfile());
  EXPECT_EQ(ShownAfter(1), "750 coins, 42 gems, 7 / 30 energy") << "a reward may not have been revealed yet";

  stage.Await(Balances().DispatchBalances());
  stage.Pass(0.3);
  const int coins = std::stoi(stage.TextOf("SoftCurrency/Amount"));
  EXPECT_TRUE(coins > 610 && coins < 750) << coins;
  EXPECT_EQ(ShownAfter(1), "610 coins, 55 gems, 3 / 30 energy");
}

TEST_F(HudControllerTest, ShowsTheEffectOfATransactionWhoseResponseWasLost) {
  Open([](Object& root) { AddHud(root, 30); });
  stage.Services.Add({.Path = "/ads/daily-rewarded", .Times = 4, .Drop = true});
  stage.AllowLog("Error on request");
  const GameCall<> claim = {.Method = "POST", .Path = "/ads/daily-rewarded"};
  EXPECT_FALSE(stage.Await(stage.GetService<GameApiClient>().Transact("Video", claim)));
  EXPECT_EQ(ShownAfter(1.5), "750 coins, 47 gems, 7 / 30 energy");
}

TEST_F(HudControllerTest, ABarWithoutEnergyFollowsTheSwitchToTheTutorialsBalances) {
  Open([](Object& root) { AddHud(root); });
  stage.GetService<SignalDispatcher>().Dispatch(OnCurrencyOfflineSetValuesSignal{{{"softCurrency", 90}}});
  Balances().SwitchToOfflineDao();
  stage.GetService<SignalDispatcher>().Dispatch(OnUpdateEnergyCurrency{5});
  stage.Pass(0.1);
  EXPECT_EQ(stage.Texts(), (std::vector<std::string>{"90", "0"}));
}

TEST_F(HudControllerTest, CountsUpNewTrophiesAndShowsTheNameAsWritten) {
  stage.ChangePlayer([](LocalServices::Player& player) { player.profile.alias = "Ann"; });
  Open([](Object& root) {
    auto& hud = root.Add<HudController>();
    hud.playerName = AddText(root, "Name", "");
    hud.trophiesTxt = root.Add<AnimatedUICounter>();
    hud.trophiesTxt->text = AddText(root, "Trophies", "");
    hud.getNewTrophies = [] { return 40; };
  });
  EXPECT_NEAR(std::stoi(stage.TextOf("Trophies")), 500, 4);
  EXPECT_EQ(stage.TextOf("Name"), "Ann");

  stage.GetService<SignalDispatcher>().Dispatch(OnUpdatePlayerNameSignal{"<b>Bo</b>"});
  stage.Pass(1);
  EXPECT_EQ(stage.Texts(), (std::vector<std::string>{"<b>Bo</b>", "540"}));
}

}  // namespace
}  // namespace Gavelon
