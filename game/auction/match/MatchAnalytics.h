#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Owner.h"
#include "game/auction/room/IAuctionRoom.h"

namespace Gavelon {

// One use of a power.
struct PowersConsumed {
  std::string PowerId;
  std::string PlayerId;
};

// The analytics of matches and of the powers in them. No call throws: an event whose city or connection record is
// missing is not sent.
class MatchAnalytics : public Owner {
 public:
  // These two are for a player who has joined a room.
  void LogMatchRequest(const std::string& cityId);
  Task<> LogPowerSelectAnalytics(std::string selectedPowerId, std::string cityId, std::string roomId);

  void LogMatchStarted(const IAuctionRoom& room);
  // The player has skipped the collecting of a won lot. Several skips in one lot count once. LogMatchFinished reports
  // the count and resets it.
  void LogSkipCollect(int lotIndex);
  void LogMatchFinished(const IAuctionRoom& room);
  // Reports the InspectAnalyticsSignal of the board, if there is one, and takes it off.
  void LogInspectAnalytics(const IAuctionRoom& room, bool isOnboarding);
  // `units` has the uses of each lot. The event tells the first four lots, and needs four.
  void LogPowerUsed(const std::vector<std::vector<PowersConsumed>>& units, std::string_view localPlayerId,
                    const std::string& cityId, const std::string& roomId);
  // 0: no powers; 1 and 2: powers, without and with a notification. No screen reports it.
  void LogPowerUpPopupChoices(int value);

  // Both count for the lifetime of the installation.
  void IncrementAuctionsPlayed();
  void IncrementLockersBought(int amount);

 private:
  int collectSkippedAmount = 0;
  int lastCollectSkipped = -1;
};

}  // namespace Gavelon
