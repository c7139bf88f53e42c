#include <algorithm>

#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "game/auction/phases/screens/AuctionController.h"
#include "game/auction/room/AuctionSignals.h"
#include "game/auction/tutorial/screens/OfflineAuctionController.h"
#include "game/qa/screens/QATool.h"

namespace Gavelon {

namespace {

IAuctionRoom& RoomOrFail() {
  const auto match = AuctionController::GetInstance();
  if (!match) throw NotAvailable("No auction controller was found.");
  return match->Room();
}

// The field always names the lot that comes next.
void FollowLots(QAToolView& tool) {
  GameServices::GetService<SignalDispatcher>().AddListener<OnLotFinishedSignal>(
      tool, [&tool](const auto& sold) { tool.SetText("currentLotIndex", std::to_string(sold.LotIndex + 1)); });
}

void ApplyStopPower(QAToolView& tool) {
  const IAuctionRoom& room = RoomOrFail();
  const int index = tool.NumberOf("TargetIndex");
  const auto enemies = room.GetEnemiesData();
  if (index < 0 || index >= std::ssize(enemies)) throw NotAvailable("Invalid enemy index.");
  RoomOrFail().SendPower("stop", enemies[static_cast<std::size_t>(index)].PlayerId);
}

// ---- the tutorial's auction ----

IAuctionOffline& OfflineRoom() {
  const auto match = OfflineAuctionController::GetOfflineInstance();
  if (!match) throw NotAvailable("No offline auction controller was found.");
  return match->RoomOffline();
}

// The lot of the field, or the current one while it is empty or negative.
int ChosenLot(const QAToolView& tool) {
  if (tool.TextOf("currentLotIndex").empty()) return IAuctionOffline::CurrentLot;
  const int lot = tool.NumberOf("currentLotIndex");
  if (lot >= RoomOrFail().GetLotCount()) throw NotAvailable("There is no such lot.");
  return std::max(lot, IAuctionOffline::CurrentLot);
}

template <LotStatus Status>
void SetLotStatus(QAToolView& tool) {
  IAuctionOffline& room = OfflineRoom();
  room.SetLotStatus(Status, ChosenLot(tool));
}

template <int Index>
void EnemyBid(QAToolView&) {
  OfflineRoom().SetEnemyBid(Index);
}

template <int Dole>
void SetLotDole(QAToolView&) {
  OfflineRoom().SetLotDole(Dole);
}

}  // namespace

QATool OnlineQATool() {
  using enum QAControl::Kind;
  return {
      .Tab = "Match",
      .Name = "OnlineQATool",
      .Controls = {{Field, "currentLotIndex", "Next lot"},
                   {Button, "ApplyCalculatorPower", "Use calculator",
                    [](auto&) { RoomOrFail().SendPower("calculator"); }},
                   {Button, "ApplyBuyCalculatorPower", "Buy calculators",
                    [](auto&) { RoomOrFail().ReloadPowerAmount("calculator"); }},
                   {Field, "TargetIndex", "Opponent: 0, 1, 2"},
                   {Button, "ApplyStopPower", "Stop opponent", ApplyStopPower},
                   {Button, "ApplyBuyStopPower", "Buy stops", [](auto&) { RoomOrFail().ReloadPowerAmount("stop"); }}},
      .Created = FollowLots};
}

QATool OfflineQATool() {
  using enum QAControl::Kind;
  return {.Tab = "Offline",
          .Name = "OfflineQATool",
          .Controls = {{Field, "currentLotIndex", "Lot: current"},
                       {Button, "Inspect", "Inspect lot", SetLotStatus<LotStatus::INSPECT>},
                       {Button, "Play", "Open bidding", SetLotStatus<LotStatus::PLAY>},
                       {Button, "EnemyBid0", "Opponent 0 bids", EnemyBid<0>},
                       {Button, "EnemyBid1", "Opponent 1 bids", EnemyBid<1>},
                       {Button, "EnemyBid2", "Opponent 2 bids", EnemyBid<2>},
                       {Button, "GoingOnce", "Going once", SetLotDole<1>},
                       {Button, "GoingTwice", "Going twice", SetLotDole<2>},
                       {Button, "FinishLot", "Finish lot", SetLotStatus<LotStatus::FINISHED>},
                       {Button, "StartAuction", "Start auction", [](auto&) { OfflineRoom().SetAuctionStatus("PLAY"); }},
                       {Button, "FinishAuction", "Finish auction",
                        [](auto&) { OfflineRoom().SetAuctionStatus("FINISHED"); }},
                       {Button, "SendRewards", "Send rewards",
                        [](auto&) { OfflineRoom().SetAuctionStatus("REWARDS_SENT"); }}},
          .Created = FollowLots};
}

}  // namespace Gavelon
