#include <gtest/gtest.h>

#include "game/core/api/GameApiClient.h"
#include "game/core/constants/SceneNameConstants.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

class LobbyScreenTest : public testing::Test {
 protected:
  void SetBalances(int coins, int gems, int energy, int trophies) {
    stage.ChangePlayer([&](LocalServices::Player& player) {
      player.currencies.softCurrency = coins;
      player.currencies.hardCurrency = gems;
      player.currencies.energy = energy;
      player.currencies.trophies = trophies;
    });
  }

  std::string ShownBalances() {
    stage.Pass(1);
    return Format("{0} coins, {1} gems, {2} energy, {3} trophies", stage.TextOf("SoftCurrency/Amount"),
                  stage.TextOf("HardCurrency/Amount"), stage.TextOf("Energy/Amount"), stage.TextOf("Trophies/Amount"));
  }

  Testing::GameStage stage;
};

TEST_F(LobbyScreenTest, ShowsEachBalanceInItsPlaceAndFollowsChanges) {
  SetBalances(750, 42, 7, 19);
  stage.Open(SceneNameConstants::Lobby);
  EXPECT_EQ(ShownBalances(), "750 coins, 42 gems, 7 energy, 19 trophies");

  SetBalances(610, 55, 3, 18);
  stage.Await(stage.GetService<GameApiClient>().GetProfile());
  EXPECT_EQ(ShownBalances(), "610 coins, 55 gems, 3 energy, 18 trophies");
}

TEST_F(LobbyScreenTest, ShowsTheEffectOfATransactionWhoseResponseWasLost) {
  SetBalances(750, 42, 7, 19);
  stage.Open(SceneNameConstants::Lobby);
  stage.Pass(1);
  stage.Services.Add({.Path = "/ads/daily-rewarded", .Drop = true});
  const GameCall<> claim = {.Method = "POST", .Path = "/ads/daily-rewarded"};
  EXPECT_FALSE(stage.Await(stage.GetService<GameApiClient>().Transact("Video", claim)));
  EXPECT_EQ(ShownBalances(), "750 coins, 47 gems, 7 energy, 19 trophies");
}

TEST_F(LobbyScreenTest, ShowsTheNameAsThePlayerWroteIt) {
  stage.ChangePlayer([](LocalServices::Player& player) { player.profile.alias = "<b>Zoë</b>"; });
  stage.Open(SceneNameConstants::Lobby);
  stage.Pass(1);
  EXPECT_TRUE(stage.Has("<b>Zoë</b>")) << "the name was read as markup";
}

}  // namespace
}  // namespace Gavelon
