#include "game/auction/room/AuctionState.h"

namespace Gavelon {

AuctionStatus StatusOf(const AuctionState& match) {
  if (match.status == "PLAY") return AuctionStatus::PLAY;
  if (match.status == "FINISHED") return AuctionStatus::FINISHED;
  if (match.status == "REWARDS_SENT") return AuctionStatus::REWARDS;
  if (match.status == "REWARDS_ERROR") return AuctionStatus::REWARDS_ERROR;
  return AuctionStatus::WAITING;
}

LotStatus StatusOf(const LotState& lot) {
  if (lot.status == "INSPECT") return LotStatus::INSPECT;
  if (lot.status == "PLAY") return LotStatus::PLAY;
  if (lot.status == "FINISHED") return LotStatus::FINISHED;
  return LotStatus::WAITING;
}

}  // namespace Gavelon
