#pragma once

#include <boost/describe/class.hpp>
#include <cstdint>
#include <string>
#include <vector>

#include "engine/data/OrderedMap.h"

// The state of a match, as every client in the room sees it. The names, order and types of these records are the
// schema (engine/net/SharedState.h): a client whose own records differ refuses the room.

namespace LocalServices {

struct ItemState {
  std::string itemId;
  std::string state;  // OLD, WORN or NEW
  bool operator==(const ItemState&) const = default;
};
BOOST_DESCRIBE_STRUCT(ItemState, (), (itemId, state))

struct BoxState {
  std::string boxId;
  std::string itemId;  // empty until the sale, and in an empty box
  std::string state;
  bool operator==(const BoxState&) const = default;
};
BOOST_DESCRIBE_STRUCT(BoxState, (), (boxId, itemId, state))

struct LotState {
  int bidValue = 0;
  int nextBidValue = 0;
  std::string bidOwner;
  std::int8_t dole = 0;  // 1: going once, 2: going twice
  Engine::OrderedMap<ItemState> items;
  Engine::OrderedMap<BoxState> boxes;
  int randomSeed = 0;
  std::string status;     // empty, INSPECT, PLAY, FINISHED
  int lotItemsPrice = 0;  // 0 until the sale
  bool operator==(const LotState&) const = default;
};
BOOST_DESCRIBE_STRUCT(LotState, (),
                      (bidValue, nextBidValue, bidOwner, dole, items, boxes, randomSeed, status, lotItemsPrice))

struct PowerState {
  std::string id;
  std::int64_t expiration = 0;  // changes at each use, and only then
  int amount = 0;
  bool operator==(const PowerState&) const = default;
};
BOOST_DESCRIBE_STRUCT(PowerState, (), (id, expiration, amount))

struct EffectState {
  std::string id;  // of the power
  std::string owner;
  std::string target;
  std::int64_t expiration = 0;  // milliseconds of the steady time
  int valueInt = 0;
  bool operator==(const EffectState&) const = default;
};
BOOST_DESCRIBE_STRUCT(EffectState, (), (id, owner, target, expiration, valueInt))

struct PlayerState {
  std::string id;  // the session id; rivals never see a user id
  std::string name;
  std::string photoUrl;
  int money = 0;
  int lastBid = 0;
  std::string character;
  bool connected = false;
  int trophiesEarned = 0;
  int trophies = 0;
  std::int8_t rank = 0;
  Engine::OrderedMap<PowerState> powers;
  Engine::OrderedMap<EffectState> effects;
  bool operator==(const PlayerState&) const = default;
};
BOOST_DESCRIBE_STRUCT(PlayerState, (),
                      (id, name, photoUrl, money, lastBid, character, connected, trophiesEarned, trophies, rank, powers,
                       effects))

struct AuctionState {
  std::string status;  // empty, PLAY, FINISHED, then REWARDS_SENT or REWARDS_ERROR
  std::vector<LotState> lots;
  Engine::OrderedMap<PlayerState> players;  // by session id
  std::uint8_t currentLot = 0;
  bool operator==(const AuctionState&) const = default;
};
BOOST_DESCRIBE_STRUCT(AuctionState, (), (status, lots, players, currentLot))

}  // namespace LocalServices
