/*
 * Decides whether a player may enter a venue, and gathers what a match needs to know of them.
 * Admit checks the character, the access and the means in that order, and a failed check throws a
 * Refusal. What passes becomes an Entrant with starting money, usable powers and skills.
 */
#include "localservices/rooms/Entrant.h"

#include <algorithm>

#include "engine/data/Record.h"
#include "localservices/Balances.h"
#include "localservices/Refusal.h"
#include "localservices/rooms/Settlement.h"

namespace LocalServices {
namespace {

void RequireAccess(const Player& player, const Venue& venue, DateTime now) {
  if (venue.IsEvent && FromJson<DateTime>(venue.Config["endDate"]) <= now) throw Refusal(40300, "The event is over");
  if (!venue.IsEvent && !std::ranges::count(player.currencies.cities, venue.Id))
    throw Refusal(40300, "The player doesn't own this city");
}

// A city asks for its minimum money on top of the fee; an event asks for each of them.
void RequireMeans(const Player& player, const Venue& venue) {
  const Currencies& has = player.currencies;
  const int fee = EntryCost(venue, "softCurrency");
  // With a minimum of 1000 and a fee of 200, a city asks for 1200 coins and an event for 1000.
  const int coins = venue.IsEvent ? std::max(venue.MinimumMoney, fee) : venue.MinimumMoney + fee;
  if (has.softCurrency < coins || has.hardCurrency < EntryCost(venue, "hardCurrency") ||
      has.rank < EntryCost(venue, "rank"))
    throw Refusal(Refusal::NotEnoughCurrency, "Not enough currency");
}

bool IsLocked(const std::string& feature, int rank, const Content& content) {
  // The first milestone that lists the feature decides, and reaching its rank is enough. A feature
  // that no milestone lists is unlocked.
  for (const JsonNode milestone : content["milestonesV2"].Items())
    for (const JsonNode unlock : milestone["unlocks"].Items())
      if (unlock.Text() == feature) return rank < milestone["rank"].Int();
  return false;
}

std::vector<std::string> UnlockedPowers(const Player& player, const Content& content) {
  std::vector<std::string> ids;
  for (const JsonNode power : content["powers"].Items())
    if (!IsLocked(power["id"].Text(), player.currencies.rank, content)) ids.push_back(power["id"].Text());
  return ids;
}

OrderedMap<PowerState> UsablePowers(const Player& player, const Loadout& loadout, const Content& content) {
  OrderedMap<PowerState> powers;
  for (const std::string& id : loadout.Powers) {
    const JsonNode power = Find(content["powers"], id);
    if (!power || IsLocked(id, player.currencies.rank, content)) continue;
    // A balance of 0 leaves the power out. An id that the loadout repeats still gives one entry,
    // because the id is the key.
    if (const int uses = Balance(player, power["currency"].Text())) powers[id] = {.id = id, .amount = uses};
  }
  return powers;
}

}  // namespace

Entrant Admit(const Player& player, const Loadout& loadout, const Venue& venue, DateTime now) {
  // This has to precede the lookup with at() below, which throws for a missing character.
  if (!player.Owns(loadout.Character)) throw Refusal(40300, "The player doesn't own this character");
  RequireAccess(player, venue, now);
  RequireMeans(player, venue);
  const Currencies& has = player.currencies;
  // In a city the checks above guarantee the full minimum as starting money. In an event the fee
  // may cut into it: 1050 coins, a fee of 200 and a minimum of 1000 leave 850.
  return {.UserId = player.id,
          .Start = {.name = player.profile.alias,
                    .photoUrl = player.profile.picture,
                    .money = std::min(venue.MinimumMoney, has.softCurrency - EntryCost(venue, "softCurrency")),
                    .character = loadout.Character,
                    .trophies = has.trophies,
                    .rank = static_cast<std::int8_t>(has.rank),
                    .powers = UsablePowers(player, loadout, venue.Content)},
          .Skills = SkillsOf(loadout.Character, player.characters.at(loadout.Character).level, venue.Content),
          .UnlockedPowers = UnlockedPowers(player, venue.Content)};
}

}  // namespace LocalServices
