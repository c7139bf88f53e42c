#include "localservices/rooms/Settlement.h"

#include <algorithm>

#include "localservices/Balances.h"
#include "localservices/chests/Chests.h"
#include "localservices/league/League.h"

namespace LocalServices {
namespace {

// What a skill has added to the stake was never the player's, so it isn't charged.
void Charge(Player& player, const Result& result, const Venue& venue) {
  for (const char* currency : {"softCurrency", "hardCurrency"}) PayUpTo(player, currency, EntryCost(venue, currency));
  PayUpTo(player, "softCurrency", std::min(result.Spent, venue.MinimumMoney));
  for (const auto& [power, uses] : result.PowerUses)
    PayUpTo(player, Find(venue.Content["powers"], power)["currency"].Text(), uses);
}

void Deliver(Player& player, const ItemState& item, const Venue& venue, const Transaction& transaction) {
  const Thing& thing = venue.Things.at(item.itemId);
  if (!thing.IsJunk) {
    ++AddToStorage(player, item.itemId, item.state, 1).haulQuantity;
    return;
  }
  Credit(player, "softCurrency", thing.ListPrice, transaction);
  Collect(player, item.itemId, item.state);
}

int TrophiesFor(int place, int rank, const Venue& venue) {
  const JsonNode milestones = venue.Content["milestonesV2"];
  if (rank >= milestones[milestones.Size() - 1]["rank"].Int()) return 0;
  return venue.Config["trophyRewards"][static_cast<std::size_t>(place)].Int();
}

// An event's prizes. Equal profits share the better one.
void GrantPrize(Player& player, int place, const Venue& venue, const Transaction& transaction) {
  Grant(player, venue.Config["prizes"][static_cast<std::size_t>(place)]["rewards"], transaction);
}

}  // namespace

int EntryCost(const Venue& venue, std::string_view entryId) {
  for (const JsonNode entry : venue.Config["entry"].Items())
    if (entry["entryId"].Text() == entryId) return entry["amount"].Int();
  return 0;
}

Earnings Settle(const Result& result, const Venue& venue, const Transaction& transaction) {
  if (result.UserId.empty()) return {TrophiesFor(result.Place, result.Rank, venue)};
  Player& player = transaction.Players.Get(result.UserId);
  const int rank = player.currencies.rank;
  Charge(player, result, venue);
  for (const ItemState& item : result.Things) Deliver(player, item, venue, transaction);
  Earnings earnings{TrophiesFor(result.Place, rank, venue)};
  Credit(player, "trophies", earnings.Trophies, transaction);
  GrantPrize(player, result.Place, venue, transaction);
  if (result.Place == 0) GrantTimedChest(player, transaction);
  ScoreInLeague(player, result.Profit, transaction);
  if (player.currencies.rank > rank) earnings.NewRank = player.currencies.rank;
  return earnings;
}

}  // namespace LocalServices
