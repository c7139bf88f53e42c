#include "game/gacha/GachaController.h"

#include <gtest/gtest.h>

#include "engine/core/Clock.h"
#include "game/core/currencies/CurrencyModel.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

struct GachaTest : testing::Test {
  GachaTest() {
    stage.LoadConfiguration();
    Give({"basic", "wooden"});
  }

  // Locked chests, with the ids "1", "2" and so on.
  void Give(const std::vector<std::string>& chestIds) {
    stage.ChangePlayer([&](LocalServices::Player& player) {
      player.chestSlots.clear();
      for (const std::string& chest : chestIds)
        player.chestSlots.push_back(
            {std::to_string(player.chestSlots.size() + 1), player.id, chest, "LOCKED", DateTime()});
    });
    chests.InvalidateCache();
  }

  Testing::GameStage stage;
  GachaController& chests = stage.GetService<GachaController>();
};

TEST_F(GachaTest, AChestIsUnlockedAndOpensWhenItsTimeHasPassed) {
  EXPECT_TRUE(stage.Await(chests.UnlockGachaTimerById("1")));
  EXPECT_TRUE(stage.Await(chests.IsTimerOpening()));
  stage.Pass(15 * 60);
  const auto opened = stage.Await(chests.OpenGachaTimerById("1", false));
  ASSERT_TRUE(opened);
  EXPECT_EQ(opened->Config.id, "basic");
  EXPECT_EQ(opened->Rewards.gachaRewards.size(), 2u);
  EXPECT_EQ(stage.Await(chests.GetGachaTimers()).size(), 1u);
  EXPECT_EQ(stage.Await(stage.GetService<CurrencyModel>().Get())->SoftCurrency,
            stage.StoredPlayer().currencies.softCurrency);
  EXPECT_EQ(stage.Http.Count("GET", "/gacha-timer"), 1) << "each response brings the slots";
}

}  // namespace
}  // namespace Gavelon
