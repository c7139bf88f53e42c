#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "localservices/Transaction.h"
#include "localservices/rooms/AuctionState.h"
#include "localservices/rooms/Venue.h"

// The booking of a finished match. Nothing is booked earlier, so a match that dies with its server costs nothing.

namespace LocalServices {

struct WonLot {
  int Price = 0;
  int Value = 0;
  std::vector<ItemState> Things = {};
};

// How a match has ended for one of its bidders.
struct Result {
  std::string SessionId;
  std::string UserId;  // empty for a bot
  int Rank = 0;
  int Place = 0;  // from 0; equal profits share the better place
  int Stake = 0;  // the player's own coins, without what a skill has added
  std::vector<WonLot> Lots = {};
  std::map<std::string, int> PowerUses = {};
};

struct Earnings {
  int Trophies = 0;
  std::optional<int> NewRank = {};
};

// The venue's fee in this currency, or for "rank" the rank that it requires.
int EntryCost(const Venue& venue, std::string_view entryId);

// Takes the fee and the uses of powers, as far as the balances go, and the price of the lots. Grants the trophies, the
// winner's chest, and the things of the lots that are paid in full: the same coins and powers can have been used in
// another match at the same time. Only the profit of these lots counts in the league. For a bot it only counts the
// trophies.
Earnings Settle(const Result& result, const Venue& venue, const Transaction& transaction);

}  // namespace LocalServices
