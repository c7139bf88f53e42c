#pragma once

#include <string>
#include <vector>

#include "game/auction/room/AuctionRoomBase.h"
#include "game/auction/tutorial/IAuctionOffline.h"
#include "game/core/items/ItemQualityState.h"

namespace Gavelon {

struct OfflineItemState {
  std::string Id;
  ItemQualityState State = ItemQualityState::WORN;
};

struct OfflineBoxState {
  std::string ItemId;         // empty for an empty box
  std::string FallbackBoxId;  // the look of an empty box; another one has that of its item
  ItemQualityState ItemState = ItemQualityState::WORN;
};

struct OfflineLotConfig {
  int BidInitialValue = 100;
  int BidIncrement = 50;
  int RandomSeed = 0;
  std::vector<OfflineItemState> Items = {};
  std::vector<OfflineBoxState> Boxes = {};
};

// A match without a server, against Morton Quill and two others. The screens play it as any other match; what a server
// would do comes through IAuctionOffline.
//
// The room decides only what a bid costs and who pays for a sold lot. It checks neither money nor phases.
class AuctionRoomOffline final : public AuctionRoomBase, public IAuctionOffline {
 public:
  AuctionRoomOffline(std::vector<OfflineLotConfig> lotConfigs, int playerTrophies);

  bool Reconnected() const override { return reconnected; }
  std::string CityId() const override { return cityId; }
  std::optional<AuctionConnectionData> ConnectionData() const override { return std::nullopt; }

  // Builds the lots. Finishes before it returns.
  Task<AuctionConnectionData> Connect(std::string city, std::string power0, std::string power1) override;
  Task<AuctionConnectionData> ConnectWithReservation(std::string reservationJson, std::string city,
                                                     bool isReconnect) override;
  Task<> Reconnect(std::string roomId, std::string sessionId) override;
  void LeaveRoom() override {}

  void SendBid() override;
  void SendLotReady() override { SetLotStatus(LotStatus::PLAY, CurrentLot); }
  void SendEmoji(const std::string&) override {}
  void SendPower(const std::string&) override {}
  void SendPower(const std::string&, const std::string&) override {}
  void ReloadPowerAmount(const std::string&) override {}

  std::string GetRoomId() const override { return "OfflineRoom"; }
  std::string GetSessionId() const override { return "OfflineSession"; }
  bool RankedUp() const override { return false; }
  int GetNewRank() const override { return 0; }

  std::vector<Auction::ItemData> GetCurrentItemIds() const { return GetItemIds(GetCurrentLotIndex()); }
  int GetCurrentLotPrice() const { return GetLotPrice(GetCurrentLotIndex()); }
  int GetRank(std::string_view playerId) const { return GetPlayer(playerId).rank; }

  void SetAuctionStatus(std::string auctionStatus) override;
  void SetLotStatus(LotStatus status, int lotIndex) override;
  void SetLotBidOwner(std::string owner, int lotIndex) override;
  void SetLotBidValue(int value, int lotIndex) override;
  void SetLotDole(int dole, int lotIndex) override;
  void SetEnemyBid(int enemyIndex) override;

 private:
  void SeatPlayers(int playerTrophies);
  LotState BuildLot(const OfflineLotConfig& config) const;
  void Bid(const std::string& bidder, std::string_view caller);
  // Does nothing for a lot that doesn't exist.
  void ChangeLot(int lotIndex, const std::function<void(LotState&)>& change);
  void Announce(bool repeatsStart = false);

  std::vector<OfflineLotConfig> offlineLotConfigs;
  std::string cityId;
  bool reconnected = false;
};

}  // namespace Gavelon
