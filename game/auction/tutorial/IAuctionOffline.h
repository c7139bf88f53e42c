#pragma once

#include <string>

#include "game/auction/room/AuctionState.h"

namespace Gavelon {

// Plays the server's part in a match without one. Each call raises the signals that a room server's change would.
class IAuctionOffline {
 public:
  static constexpr int CurrentLot = -1;

  virtual ~IAuctionOffline() = default;

  // "PLAY", "FINISHED", "REWARDS_SENT" or "REWARDS_ERROR"
  virtual void SetAuctionStatus(std::string auctionStatus) = 0;

  // FINISHED sells the current lot to its bid owner, and moves on to the next one.
  virtual void SetLotStatus(LotStatus status, int lotIndex = CurrentLot) = 0;
  virtual void SetLotBidOwner(std::string owner, int lotIndex = CurrentLot) = 0;
  virtual void SetLotBidValue(int value, int lotIndex = CurrentLot) = 0;
  virtual void SetLotDole(int dole, int lotIndex = CurrentLot) = 0;  // 1: going once, 2: going twice

  // The opponent with this number, counted from 0, makes the next bid.
  virtual void SetEnemyBid(int enemyIndex) = 0;
};

}  // namespace Gavelon
