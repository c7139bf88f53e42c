#include "game/pawnshop/shop/PawnShopModel.h"

#include <gtest/gtest.h>

#include "framework/core/persistence/SQLDatabase.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/pawnshop/shop/PawnShopSignals.h"
#include "game/progression/milestones/MilestoneSignals.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

using Texts = std::vector<std::string>;

class PawnShopModelTest : public testing::Test {
 protected:
  PawnShopModelTest() {
    stage.ChangePlayer([](auto& player) {
      player.storage = {{.itemId = "item101", .quantity = 20, .state = "WORN"},
                        {.itemId = "item102", .quantity = 20, .state = "NEW"}};
    });
    stage.LoadConfiguration();
    stage.Await(shop.Init());
  }

  static ItemSellingStatus Stack(const char* item, int quantity, int slot) {
    return {.Id = item,
            .Quantity = quantity,
            .SlotIndex = slot,
            .State = std::string_view(item) == "item102" ? ItemQualityState::NEW : ItemQualityState::WORN};
  }
  std::string Pawn(const char* item, int quantity, int slot) {
    const Subscription listening = shop.OnItemsSuccessfullySold.Listen([this](const auto& stacks) { sold = stacks; });
    stage.Await(shop.PawnItems({Stack(item, quantity, slot)}));
    return sold.at(0).TimerStatus->TimerId;
  }
  std::vector<int> Shelves() {
    std::vector<int> shelves;
    for (const SellTimerStatus& timer : stage.Await(shop.GetCurrentSellTimers())) shelves.push_back(timer.SlotIndex);
    return shelves;
  }
  int Requests(const char* method, const char* path) { return stage.Http.Count(method, path); }

  Testing::GameStage stage;
  PawnShopModel& shop = stage.GetService<PawnShopModel>();
  std::vector<ItemSellingStatus> sold;
};

TEST_F(PawnShopModelTest, StacksKeepTheirShelvesAcrossARestart) {
  int updates = 0;
  const Subscription counting =
      stage.GetService<SignalDispatcher>().AddListener<OnUpdatePawnShopSignal>([&] { ++updates; });
  const Subscription listening = shop.OnItemsSuccessfullySold.Listen([this](const auto& stacks) { sold = stacks; });
  stage.Await(shop.PawnItems({Stack("item101", 2, 2), Stack("item102", 1, 5), Stack("item101", 3, 1004)}));
  EXPECT_EQ(sold.size(), 3);
  EXPECT_EQ(updates, 1);
  EXPECT_EQ(Shelves(), (std::vector{2, 5, 1004}));
  stage.Restart();
  auto& restarted = stage.GetService<PawnShopModel>();
  stage.Await(restarted.Init());
  const auto timers = stage.Await(restarted.GetCurrentSellTimers());
  ASSERT_EQ(timers.size(), 3);
  EXPECT_EQ(timers[2].SlotIndex, 1004);
  EXPECT_EQ(timers[2].Quantity, 3);
}

}  // namespace
}  // namespace Gavelon
