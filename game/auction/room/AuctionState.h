#pragma once

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>
#include <cstdint>
#include <string>
#include <vector>

#include "engine/data/OrderedMap.h"
#include "engine/net/Wire.h"
#include "game/Gavelon.h"

// The state of one match, which the room server owns (see engine/net/SharedState.h). Class names, field names, their
// order and their wire types are the schema: a join fails when the server's is different.

namespace Gavelon {

// A loose item of a lot.
struct ItemState {
  std::string itemId;
  std::string state;  // the name of an ItemQualityState

  bool operator==(const ItemState&) const = default;
};
BOOST_DESCRIBE_STRUCT(ItemState, (), (itemId, state))

// A closed box of a lot.
struct BoxState {
  std::string boxId;
  std::string itemId;  // empty for an empty box, and until the lot is sold
  std::string state;

  bool operator==(const BoxState&) const = default;
};
BOOST_DESCRIBE_STRUCT(BoxState, (), (boxId, itemId, state))

struct LotState {
  int bidValue = 0;  // the standing bid, which its owner pays
  int nextBidValue = 0;
  std::string bidOwner;  // a session id; empty while nobody has bid
  int dole = 0;          // 1: going once, 2: going twice
  OrderedMap<ItemState> items;
  OrderedMap<BoxState> boxes;
  int randomSeed = 0;  // every client lays the lot out from it
  std::string status;
  int lotItemsPrice = 0;  // the value of the contents

  static constexpr NarrowField Narrow[] = {{"dole", Wire::Int8}};
  bool operator==(const LotState&) const = default;
};
BOOST_DESCRIBE_STRUCT(LotState, (),
                      (bidValue, nextBidValue, bidOwner, dole, items, boxes, randomSeed, status, lotItemsPrice))

struct PowerState {
  std::string id;
  std::int64_t expiration = 0;  // changes at each use
  int amount = 0;               // uses left

  bool operator==(const PowerState&) const = default;
};
BOOST_DESCRIBE_STRUCT(PowerState, (), (id, expiration, amount))

// A power that acts on the player in whose `effects` it is.
struct EffectState {
  std::string id;     // of the power
  std::string owner;  // the session id of the player who used it
  std::string target;
  std::int64_t expiration = 0;
  std::int64_t valueInt = 0;  // what the effect reveals, such as the calculator's figure

  static constexpr NarrowField Narrow[] = {{"valueInt", Wire::Int32}};
  bool operator==(const EffectState&) const = default;
};
BOOST_DESCRIBE_STRUCT(EffectState, (), (id, owner, target, expiration, valueInt))

struct PlayerState {
  std::string id;
  std::string name;
  std::string photoUrl;
  int money = 0;
  int lastBid = 0;
  std::string character;
  bool connected = false;
  int trophiesEarned = 0;  // in this match
  int trophies = 0;
  int rank = 0;
  OrderedMap<PowerState> powers;
  OrderedMap<EffectState> effects;

  static constexpr NarrowField Narrow[] = {{"rank", Wire::Int8}};
  bool operator==(const PlayerState&) const = default;
};
BOOST_DESCRIBE_STRUCT(PlayerState, (),
                      (id, name, photoUrl, money, lastBid, character, connected, trophiesEarned, trophies, rank, powers,
                       effects))

struct AuctionState {
  std::string status;
  std::vector<LotState> lots;
  OrderedMap<PlayerState> players;  // by session id
  std::uint32_t currentLot = 0;

  static constexpr NarrowField Narrow[] = {{"currentLot", Wire::UInt8}};
  bool operator==(const AuctionState&) const = default;
};
BOOST_DESCRIBE_STRUCT(AuctionState, (), (status, lots, players, currentLot))

// Both are in the order of their phases. At FINISHED a match has no bids any more, but its rewards aren't confirmed.
// The players look into a lot at INSPECT, and bid for it at PLAY.
enum class AuctionStatus { WAITING, PLAY, FINISHED, REWARDS, REWARDS_ERROR };
enum class LotStatus { WAITING, INSPECT, PLAY, FINISHED };
BOOST_DESCRIBE_ENUM(LotStatus, WAITING, INSPECT, PLAY, FINISHED)

// An unknown status text reads as WAITING.
AuctionStatus StatusOf(const AuctionState& match);
LotStatus StatusOf(const LotState& lot);

}  // namespace Gavelon
