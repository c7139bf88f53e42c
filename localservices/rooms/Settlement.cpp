/*
 * Books one player's finished match in two phases: Charge takes the fee, the powers and the lots,
 * then Settle hands out things, trophies, prize, chest and league score. Only the lots that Charge
 * returns are delivered and counted as profit, so a shortfall in powers leaves the player without
 * lots but not without trophies. A bot has no account here and leaves Settle before any player is
 * looked up.
 */
#include "localservices/rooms/Settlement.h"

#include <algorithm>

#include "localservices/Balances.h"
#include "localservices/chests/Chests.h"
#include "localservices/league/League.h"

namespace LocalServices {
namespace {

// Returns false when the player has fewer uses left than the match has seen.
bool ChargePowers(Player& player, const Result& result, const Venue& venue) {
  bool areCovered = true;
  for (const auto& [power, uses] : result.PowerUses) {
    const std::string currency = Find(venue.Content["powers"], power)["currency"].Text();
    // Compared before PayUpTo lowers the balance. With 3 uses and a balance of 2 the result is
    // false, yet the loop goes on, so the remaining powers are charged too.
    areCovered &= Balance(player, currency) >= uses;
    PayUpTo(player, currency, uses);
  }
  return areCovered;
}

// Returns the lots that are paid in full. What a skill has added to the stake was never the player's, so it isn't
// charged.
std::vector<WonLot> ChargeLots(Player& player, const Result& result) {
  std::vector<WonLot> paid;
  int stake = result.Stake;
  for (const WonLot& lot : result.Lots) {
    // The stake is used up in the order of the lots. With a stake of 100 and prices of 70 and 50,
    // the second lot costs min(50, 30) = 30. A lot that is skipped leaves the stake untouched for
    // the next.
    const int price = std::min(lot.Price, stake);
    if (Balance(player, "softCurrency") < price) continue;
    Pay(player, "softCurrency", price);
    stake -= price;
    paid.push_back(lot);
  }
  return paid;
}

std::vector<WonLot> Charge(Player& player, const Result& result, const Venue& venue) {
  for (const char* currency : {"softCurrency", "hardCurrency"}) PayUpTo(player, currency, EntryCost(venue, currency));
  return ChargePowers(player, result, venue) ? ChargeLots(player, result) : std::vector<WonLot>();
}

void Deliver(Player& player, const ItemState& item, const Venue& venue, const Transaction& transaction) {
  const Thing& thing = venue.Things.at(item.itemId);
  if (!thing.IsJunk) {
    ++AddToStorage(player, item.itemId, item.state, 1).haulQuantity;
    return;
  }
  // Junk brings its list price whatever its state, and is collected without going to storage.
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
  // Read before anything is credited: the trophies depend on this rank, and NewRank is set only if
  // the rank is higher at the end.
  const int rank = player.currencies.rank;
  int profit = 0;
  for (const WonLot& lot : Charge(player, result, venue)) {
    // The full price counts, even where ChargeLots has taken less because the stake ran out.
    profit += lot.Value - lot.Price;
    for (const ItemState& item : lot.Things) Deliver(player, item, venue, transaction);
  }
  Earnings earnings{TrophiesFor(result.Place, rank, venue)};
  Credit(player, "trophies", earnings.Trophies, transaction);
  GrantPrize(player, result.Place, venue, transaction);
  if (result.Place == 0) GrantTimedChest(player, transaction);
  ScoreInLeague(player, profit, transaction);
  if (player.currencies.rank > rank) earnings.NewRank = player.currencies.rank;
  return earnings;
}

}  // namespace LocalServices
