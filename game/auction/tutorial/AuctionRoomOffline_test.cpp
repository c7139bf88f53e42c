#include "game/auction/tutorial/AuctionRoomOffline.h"

#include <gtest/gtest.h>

#include "game/auction/room/TestSignalLog.h"
#include "game/auction/tutorial/FirstAuction.h"
#include "game/core/items/ItemPriceCalculator.h"
#include "game/onboarding/OfflineConfig.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

using Lines = TestSignalLog::Lines;

class OfflineRoomTest : public testing::Test {
 protected:
  OfflineRoomTest() {
    stage.LoadConfiguration();
    stage.GetService<ItemPriceCalculator>().SwitchToOfflineDao(
        [](std::string_view id, ItemQualityState state) { return TutorialPrices().GetItemPrice(id, state); });
  }
  AuctionRoomOffline& Connect(std::vector<OfflineLotConfig> lots) {
    room.emplace(std::move(lots), 20);
    const Task<AuctionConnectionData> connecting = room->Connect("city", "", "");
    EXPECT_TRUE(connecting.HasSucceeded());
    return *room;
  }

  Testing::GameStage stage;
  std::optional<AuctionRoomOffline> room;
};

TEST_F(OfflineRoomTest, ABidRaisesThePriceAndThenChangesTheOwner) {
  Connect({{}});
  TestSignalLog signals;
  signals.On<OnChangeBidValueSignal>(
      [this](auto& bid) { return Format("{0}, next {1}", bid.BidValue, room->GetNextBidValue()); });
  signals.On<OnChangeBidOwnerSignal>([](auto& bid) { return bid.BidOwner; });
  signals.On<OnChangeCountdownSignal>([](auto& count) { return Format("going {0}", count.Dole); });
  room->SetAuctionStatus("PLAY");
  room->SetLotStatus(LotStatus::INSPECT, 0);
  room->SetLotStatus(LotStatus::PLAY, 0);
  room->SetEnemyBid(0);
  room->SendBid();
  room->SetLotDole(1, IAuctionOffline::CurrentLot);
  room->SetLotStatus(LotStatus::FINISHED, IAuctionOffline::CurrentLot);
  EXPECT_EQ(signals.Take(), (Lines{"start", "inspect 0", "play 0", "150, next 200", "enemy0", "200, next 250",
                                   "OfflineSession", "going 1", "sold 0"}));
  EXPECT_EQ(room->GetLocalPlayerData().Money, 800);
  EXPECT_EQ(room->GetCurrentLotIndex(), 1);
  EXPECT_EQ(room->GetLotProfit(0), -200);
}

TEST_F(OfflineRoomTest, RefusesBidsThatNobodyCanMake) {
  Connect({{}});
  for (const int nobody : {-1, 3}) {
    stage.ExpectLog("Enemy index out of bounds");
    room->SetEnemyBid(nobody);
  }
  EXPECT_EQ(room->GetCurrentBidValue(), 100);
  room->SetLotStatus(LotStatus::FINISHED, 0);
  stage.ExpectLog("[SetEnemyBid] Could not get current lot.");
  room->SetEnemyBid(0);
  stage.ExpectLog("[SendBid] Could not get current lot.");
  room->SendBid();
}

TEST_F(OfflineRoomTest, ABoxLooksLikeItsItemOrAsItsRecordSays) {
  stage.ExpectLog("Invalid item Id! lost");
  Connect({{.Items = {{"item104"}}, .Boxes = {{.ItemId = "lost"}, {.ItemId = "item817"}, {.FallbackBoxId = "crate"}}}});
  const std::vector<Auction::BoxData> boxes = room->GetBoxes(0);
  ASSERT_EQ(boxes.size(), 2);
  EXPECT_EQ(boxes[0].BoxId, "barrel");
  EXPECT_EQ(boxes[0].Item.Id, "item817");
  EXPECT_EQ(boxes[1].BoxId, "crate");
  EXPECT_EQ(room->GetLotPrice(0), 75 + 360);
}

TEST_F(OfflineRoomTest, SeatsMortonFirstAndThePlayerLast) {
  Connect({});
  std::vector<std::string> ids;
  for (const Results& row : room->GetResults()) ids.push_back(row.PlayerData.PlayerId);
  EXPECT_EQ(ids, (Lines{"enemy0", "enemy1", "enemy2", "OfflineSession"}));
  EXPECT_EQ(room->GetEnemiesData().front().PlayerName, "Morton Quill");
  EXPECT_EQ(room->GetPlayerTrophies("OfflineSession"), 20);
}

// The haul's script sells what the player has won for this sum.
TEST_F(OfflineRoomTest, TheFirstLotIsWorth500AndTheTutorialHasAPriceForEverything) {
  Connect(FirstAuctionLots());
  EXPECT_EQ(room->GetLotPrice(0), 500);
  EXPECT_LT(room->GetLotPrice(1), room->GetLotBidValue(1));
}

}  // namespace
}  // namespace Gavelon
