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

// How a match has ended for one of its bidders.
struct Result {
  std::string SessionId;
  std::string UserId;  // empty for a bot
  int Rank = 0;
  int Place = 0;  // from 0; equal profits share the better place
  int Spent = 0;
  int Profit = 0;
  std::vector<ItemState> Things = {};
  std::map<std::string, int> PowerUses = {};
};

struct Earnings {
  int Trophies = 0;
  std::optional<int> NewRank = {};
};

// The venue's fee in this currency, or for "rank" the rank that it requires.
int EntryCost(const Venue& venue, std::string_view entryId);

// Takes the fee, the lots and the uses of powers, as far as the balances go, and grants the things and the trophies.
// The winner gets a chest too, and the profit counts in the league. For a bot it only counts the trophies.
Earnings Settle(const Result& result, const Venue& venue, const Transaction& transaction);

}  // namespace LocalServices
