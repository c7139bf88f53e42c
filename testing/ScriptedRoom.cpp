/*
 * Plays the server's part in a match by editing the state directly and then announcing it. The
 * usual order is Start, then for each lot OpenLot, StartBidding, any bids and Sell, which SellLot
 * does in one call. Most methods act on the current lot.
 */
#include "testing/ScriptedRoom.h"

namespace Testing {

using namespace Gavelon;

static LotState SampleLot(int seed) {
  LotState lot{.bidValue = 30, .nextBidValue = 40, .randomSeed = seed, .lotItemsPrice = 218};
  for (const char* item : {"item101", "item111", "item117", "item1201"}) lot.items[item] = {item, "WORN"};
  lot.boxes["0"] = {"cardboard", "item102", "WORN"};
  lot.boxes["1"] = {"crate", "", ""};
  return lot;
}

ScriptedRoom::ScriptedRoom(int lotCount) {
  for (int i = 0; i < lotCount; ++i) state.lots.push_back(SampleLot(i + 1));
  for (const auto& [id, name] : {std::pair{"me", "Me"}, {"ada", "Ada"}, {"bo", "Bo"}, {"cy", "Cy"}})
    state.players[id] = {.id = id, .name = name, .money = 600, .character = "char1", .connected = true, .trophies = 20};
}

void ScriptedRoom::Announce() {
  if (!IsCut) AnnounceChanges({});
}

void ScriptedRoom::Start() {
  state.status = "PLAY";
  Announce();
}

void ScriptedRoom::OpenLot(int lotIndex) {
  state.currentLot = lotIndex;
  Lot().status = "INSPECT";
  // Bids count for one lot, so those from the lot before are wiped.
  for (auto& [id, player] : state.players) player.lastBid = 0;
  Announce();
}

void ScriptedRoom::StartBidding() {
  Lot().status = "PLAY";
  Announce();
}

void ScriptedRoom::Bid(const std::string& playerId) {
  Lot().bidOwner = playerId;
  // The first bid on a fresh lot sets both values to 40, and the next will cost 50.
  Lot().bidValue = state.players[playerId].lastBid = Lot().nextBidValue;
  Lot().nextBidValue += 10;
  Lot().dole = 0;
  Announce();
}

void ScriptedRoom::CountDown() {
  ++Lot().dole;
  Announce();
}

void ScriptedRoom::Sell() {
  Lot().status = "FINISHED";
  // Without a bid no player is found, and nobody pays.
  if (PlayerState* winner = state.players.Find(Lot().bidOwner)) winner->money -= Lot().bidValue;
  for (auto& [id, player] : state.players) player.effects.clear();
  // Announced before the index moves, so that listeners see this lot finished and not just the
  // next one.
  Announce();
  if (state.currentLot + 1 < state.lots.size())
    ++state.currentLot;
  else
    state.status = "FINISHED";
  Announce();
}

void ScriptedRoom::SendRewards() {
  state.status = "REWARDS_SENT";
  Announce();
}

void ScriptedRoom::SellLot(int lotIndex, const std::string& playerId) {
  OpenLot(lotIndex);
  StartBidding();
  if (!playerId.empty()) Bid(playerId);
  Sell();
}

}  // namespace Testing
