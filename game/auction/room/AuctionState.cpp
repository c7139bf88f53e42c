/*
 * Turns the status texts of the shared match state into enums. The match texts are compared by
 * hand because REWARDS_SENT has no enumerator of that name; lot texts equal their enumerators'
 * names.
 */
#include "game/auction/room/AuctionState.h"

#include "engine/data/Enum.h"

namespace Gavelon {

AuctionStatus StatusOf(const AuctionState& match) {
  if (match.status == "PLAY") return AuctionStatus::PLAY;
  if (match.status == "FINISHED") return AuctionStatus::FINISHED;
  if (match.status == "REWARDS_SENT") return AuctionStatus::REWARDS;
  if (match.status == "REWARDS_ERROR") return AuctionStatus::REWARDS_ERROR;
  return AuctionStatus::WAITING;
}

LotStatus StatusOf(const LotState& lot) { return EnumValue<LotStatus>(lot.status).value_or(LotStatus::WAITING); }

}  // namespace Gavelon
