#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Task.h"
#include "engine/data/DateTime.h"
#include "game/auction/room/AuctionState.h"

namespace Gavelon {

// A snapshot of one player.
struct PlayerData {
  std::string PlayerName;
  std::string PlayerId;  // the session id
  std::string PlayerPhoto;
  int Money = 0;
  int LastBid = 0;
  std::string PlayerCharacter;
  int Trophies = 0;
  std::vector<PowerState> Powers;
  std::vector<EffectState> Effects;
};

// One row of a match's result.
struct Results {
  Gavelon::PlayerData PlayerData;
  int PlayerProfit = 0;    // the value of the lots won, less their prices
  int PlayerTrophies = 0;  // earned in this match
  int Place = 0;           // by profit; equal ones share a place: 1, 1, 3, 4
};

// The contents of a lot. The inventory has an ItemData of its own.
namespace Auction {

struct ItemData {
  std::string Id;
  std::string State;  // the name of an ItemQualityState
};

struct BoxData {
  std::string BoxId;
  ItemData Item;
};

}  // namespace Auction

// What is needed to rejoin a match after a restart.
struct AuctionConnectionData {
  std::string RoomId;  // both ids are set only by the development join
  std::string SessionId;
  std::string ServerEndpoint;
  std::string ReservationJson;
  DateTime StartTime;  // UTC, when the room was joined
  std::string CityId;

  static constexpr std::string_view Secrets[] = {"ReservationJson"};
};
BOOST_DESCRIBE_STRUCT(AuctionConnectionData, (),
                      (RoomId, SessionId, ServerEndpoint, ReservationJson, StartTime, CityId))

// The room of one match, as its screens see it. Read its state first, then follow the signals of AuctionSignals.h.
//
//   const std::shared_ptr<IAuctionRoom> room = co_await connections.ConnectToNewRoom("City01", "", "");
//   ShowPrice(room->GetCurrentBidValue());
//   dispatcher.AddListener<OnChangeBidValueSignal>(*this, [this](const auto& bid) { ShowPrice(bid.BidValue); });
//   room->SendBid();
//
// Rules:
// - A room is shared. It keeps its last state after it was left, for as long as somebody holds it.
// - A query about a lot or a player that the state doesn't have returns empty values.
// - Commands have no response. The server ignores those that break its rules, and those sent during a rejoin are lost.
class IAuctionRoom {
 public:
  virtual ~IAuctionRoom() = default;

  Event<> OnAuctionFinish;     // after OnAuctionFinishedSignal
  Event<> OnRoomDisconnect;    // the connection is lost for good
  Event<> OnRoomResultFailed;  // the server couldn't deliver the rewards

  // Whether the room was joined when its match was already under way, as after a restart.
  virtual bool Reconnected() const = 0;
  virtual std::string CityId() const = 0;
  virtual std::optional<AuctionConnectionData> ConnectionData() const = 0;

  // A failed join throws. Connect and Reconnect are for development: they need no matchmaking.
  virtual Task<AuctionConnectionData> ConnectWithReservation(std::string reservationJson, std::string cityId,
                                                             bool isReconnect) = 0;
  virtual Task<AuctionConnectionData> Connect(std::string cityId, std::string power0, std::string power1) = 0;
  virtual Task<> Reconnect(std::string roomId, std::string sessionId) = 0;
  // Leaves with consent. No rejoin and no OnRoomDisconnect follow.
  virtual void LeaveRoom() = 0;

  // A bid has no amount: it costs what the next bid is worth when it reaches the server.
  virtual void SendBid() = 0;
  // The player is ready for the next lot. It opens when all are.
  virtual void SendLotReady() = 0;
  virtual void SendEmoji(const std::string& emojiId) = 0;
  virtual void SendPower(const std::string& powerId) = 0;
  virtual void SendPower(const std::string& powerId, const std::string& targetId) = 0;
  virtual void ReloadPowerAmount(const std::string& powerId) = 0;  // for the QA tools

  // The match. Both ids are empty before the join.
  virtual std::string GetRoomId() const = 0;
  virtual std::string GetSessionId() const = 0;
  virtual AuctionStatus GetAuctionStatus() const = 0;
  virtual std::vector<Results> GetResults() const = 0;  // the highest profit first; equal ones in seating order
  virtual bool RankedUp() const = 0;
  virtual int GetNewRank() const = 0;

  // The players.
  virtual int GetPlayersCount() const = 0;
  virtual PlayerData GetLocalPlayerData() const = 0;
  virtual std::vector<PlayerData> GetEnemiesData() const = 0;  // in seating order
  virtual PlayerData GetPlayerDataById(std::string_view playerId) const = 0;
  virtual int GetPlayerTrophies(std::string_view playerId) const = 0;  // earned in this match

  // The current lot.
  virtual int GetCurrentLotIndex() const = 0;
  virtual LotStatus GetCurrentLotStatus() const = 0;
  virtual int GetCurrentBidValue() const = 0;
  virtual int GetNextBidValue() const = 0;
  virtual int GetRandomSeed() const = 0;

  // Any lot.
  virtual int GetLotCount() const = 0;
  virtual std::vector<Auction::ItemData> GetItemIds(int lotIndex) const = 0;
  virtual std::vector<Auction::BoxData> GetBoxes(int lotIndex) const = 0;
  virtual std::optional<PlayerData> GetLotOwner(int lotIndex) const = 0;  // the leader, or after the sale the winner
  virtual bool IsOwnLot(int lotIndex) const = 0;                          // whether that is the local player
  virtual int GetLotBidValue(int lotIndex) const = 0;
  virtual int GetLotPrice(int lotIndex) const = 0;  // the value of its contents
  virtual int GetLotProfit(int lotIndex) const = 0;
  virtual int GetLotRandomSeed(int lotIndex) const = 0;
};

}  // namespace Gavelon
