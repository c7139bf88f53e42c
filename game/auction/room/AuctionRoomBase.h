#pragma once

#include "engine/core/Owner.h"
#include "game/auction/room/IAuctionRoom.h"

namespace Gavelon {

// The queries and the signals of a room, over a state that knows no connection. A derived room changes `state`, by
// patches from a server or by its own rules, and then calls AnnounceChanges().
class AuctionRoomBase : public IAuctionRoom, public Owner {
 public:
  AuctionStatus GetAuctionStatus() const override { return StatusOf(state); }
  std::vector<Results> GetResults() const override;

  int GetPlayersCount() const override { return static_cast<int>(state.players.size()); }
  PlayerData GetLocalPlayerData() const override { return GetPlayerDataById(GetSessionId()); }
  std::vector<PlayerData> GetEnemiesData() const override;
  PlayerData GetPlayerDataById(std::string_view playerId) const override;
  int GetPlayerTrophies(std::string_view playerId) const override { return GetPlayer(playerId).trophiesEarned; }
  int GetPlayerTotalProfit(std::string_view playerId) const;

  int GetCurrentLotIndex() const override { return static_cast<int>(state.currentLot); }
  LotStatus GetCurrentLotStatus() const override { return StatusOf(GetLot(GetCurrentLotIndex())); }
  int GetCurrentBidValue() const override { return GetLotBidValue(GetCurrentLotIndex()); }
  int GetNextBidValue() const override { return GetLot(GetCurrentLotIndex()).nextBidValue; }
  int GetRandomSeed() const override { return GetLotRandomSeed(GetCurrentLotIndex()); }

  int GetLotCount() const override { return static_cast<int>(state.lots.size()); }
  std::vector<Auction::ItemData> GetItemIds(int lotIndex) const override;
  std::vector<Auction::BoxData> GetBoxes(int lotIndex) const override;
  std::optional<PlayerData> GetLotOwner(int lotIndex) const override;
  bool IsOwnLot(int lotIndex) const override;
  int GetLotBidValue(int lotIndex) const override { return GetLot(lotIndex).bidValue; }
  int GetLotPrice(int lotIndex) const override { return GetLot(lotIndex).lotItemsPrice; }
  int GetLotProfit(int lotIndex) const override;
  int GetLotRandomSeed(int lotIndex) const override { return GetLot(lotIndex).randomSeed; }

 protected:
  struct Announcement {
    bool RepeatsStart = false;  // of a match that is being played
    // A status that has jumped ahead also announces the phases in between. Not for the
    // tutorial's match, whose script leaves phases out.
    bool FillsGaps = true;
  };

  // Compares the state with the one that was announced last, and raises a signal for each difference: the match's
  // start; each lot's bid value, bid owner, countdown and status; each player's powers and effects; the match's end.
  // A listener may change the state and call this again. The caller must keep the room alive.
  void AnnounceChanges(Announcement how);

  // Both return an empty record when the state has no such entry.
  const LotState& GetLot(int lotIndex) const;
  const PlayerState& GetPlayer(std::string_view playerId) const;

  AuctionState state;

 private:
  void AnnounceLot(int lotIndex, const LotState& before, const LotState& now, bool fillsGaps);
  void AnnounceFinish();
  void AnnounceFailedRewards();

  AuctionState announced;
};

}  // namespace Gavelon
