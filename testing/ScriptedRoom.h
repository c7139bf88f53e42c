#pragma once

#include <string>
#include <vector>

#include "game/auction/room/AuctionRoomBase.h"

namespace Testing {

// A room without a server: the test changes its state and reads the commands that the game has sent.
//
//   room.Start();
//   room.OpenLot(0);
//   room.StartBidding();
//   room.Bid("ada");
//   room.Sell();
//   room.State().players["me"].money = 5;   // anything else
//   room.Announce();
//
// The players are "me", "ada", "bo" and "cy", with 600 coins each. Every lot opens at 30 and rises by 10. It holds a
// common, a rare and an epic item, a piece of junk, and two boxes of which the last is empty.
class ScriptedRoom final : public Gavelon::AuctionRoomBase {
 public:
  explicit ScriptedRoom(int lotCount = 5);

  Gavelon::AuctionState& State() { return state; }
  Gavelon::LotState& Lot() { return state.lots.at(state.currentLot); }
  // Raises the signals for all changes since the last call. While `IsCut`, the changes pile up instead.
  void Announce();

  // Each of these changes the state as the server would, and announces it.
  void Start();
  void OpenLot(int lotIndex);
  void StartBidding();
  void Bid(const std::string& playerId);
  void CountDown();
  void Sell();  // and moves on to the next lot, or finishes the match
  void SendRewards();
  // Opens the lot and sells it, to nobody if the id is empty.
  void SellLot(int lotIndex, const std::string& playerId);

  bool IsCut = false;
  bool IsRejoined = false;
  int NewRank = 0;  // above 0: the match has brought this rank
  std::string City = "City01";
  std::optional<Gavelon::AuctionConnectionData> Connection;
  std::vector<std::string> Sent;  // "bid", "ready", "emoji ID", "power ID", "power ID TARGET", "reload ID", "leave"

  bool Reconnected() const override { return IsRejoined; }
  std::string CityId() const override { return City; }
  std::optional<Gavelon::AuctionConnectionData> ConnectionData() const override { return Connection; }
  Engine::Task<Gavelon::AuctionConnectionData> ConnectWithReservation(std::string, std::string, bool) override {
    co_return {};
  }
  Engine::Task<Gavelon::AuctionConnectionData> Connect(std::string, std::string, std::string) override { co_return {}; }
  Engine::Task<> Reconnect(std::string, std::string) override { return {}; }
  void LeaveRoom() override { Sent.emplace_back("leave"); }
  void SendBid() override { Sent.emplace_back("bid"); }
  void SendLotReady() override { Sent.emplace_back("ready"); }
  void SendEmoji(const std::string& emojiId) override { Sent.push_back("emoji " + emojiId); }
  void SendPower(const std::string& powerId) override { Sent.push_back("power " + powerId); }
  void SendPower(const std::string& powerId, const std::string& targetId) override {
    SendPower(powerId + " " + targetId);
  }
  void ReloadPowerAmount(const std::string& powerId) override { Sent.push_back("reload " + powerId); }
  std::string GetRoomId() const override { return "scripted"; }
  std::string GetSessionId() const override { return "me"; }
  bool RankedUp() const override { return NewRank > 0; }
  int GetNewRank() const override { return NewRank; }
};

}  // namespace Testing
