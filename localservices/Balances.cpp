/*
 * Checks and applies changes to what a player holds, from currencies and tokens to chests, cities
 * and stored items. Payments end in Take and most additions of a number in AddCapped, and both
 * check the amount before they change the count. Grant first lets UsefulReward swap a reward for
 * what the player can use, then acts on the result by its type. A reward of trophies goes on to
 * Credit and RaiseRank, which calls Grant again for each milestone, so these three form a loop
 * that ends because the rank only rises.
 */
#include "localservices/Balances.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <stdexcept>
#include <utility>

#include "engine/data/Record.h"
#include "localservices/Refusal.h"

namespace LocalServices {
namespace {

// Only these names can be paid or credited. The player's rank is left out on purpose of the
// lookup, so Pay(player, "rank", 1) throws instead of changing it.
constexpr std::pair<std::string_view, int Currencies::*> CurrencyMembers[] = {
    {"softCurrency", &Currencies::softCurrency},
    {"hardCurrency", &Currencies::hardCurrency},
    {"trophies", &Currencies::trophies},
    {"energy", &Currencies::energy},
    {"calculatorPower", &Currencies::calculatorPower},
    {"stopPower", &Currencies::stopPower},
    {"storageSlots", &Currencies::storageSlots},
    {"storageSlotsTemporary", &Currencies::storageSlotsTemporary},
    {"haulSlotsTemporary", &Currencies::haulSlotsTemporary},
};

// A pointer to member, not a reference, so that one lookup serves both the const player of Balance
// and the mutable one of Pay and Credit.
int Currencies::* MemberOf(std::string_view currency) {
  for (const auto& [id, member] : CurrencyMembers)
    if (id == currency) return member;
  throw std::invalid_argument("There is no currency " + std::string(currency));
}

// A negative amount would make Take add to the count, and would overflow the subtraction in
// AddCapped.
void RequireNotNegative(int amount) {
  if (amount < 0) throw std::invalid_argument("An amount is negative");
}

void Take(int& count, int amount) {
  RequireNotNegative(amount);
  // Comes before the subtraction, so a refusal leaves the count as it was. An amount equal to the
  // count passes and leaves 0.
  if (count < amount) throw Refusal(Refusal::NotEnoughCurrency, "Not enough currency");
  count -= amount;
}

void AddCapped(int& count, int amount) {
  RequireNotNegative(amount);
  // Lowers the count first, so the sum can't overflow: with 5 below the maximum and an amount of
  // 10, the count drops to the maximum minus 10, and adding 10 gives exactly the maximum.
  count = std::min(count, std::numeric_limits<int>::max() - amount) + amount;
}

void AddOnce(std::vector<std::string>& ids, const std::string& id) {
  if (std::ranges::find(ids, id) == ids.end()) ids.push_back(id);
}

// Whether the character's further levels cost more tokens than the player has.
bool NeedsTokens(const Player& player, JsonNode character) {
  // Uses find, since the player is const and the operator [] would add an entry. A character
  // without an entry is judged by a default CharacterProgress.
  const auto found = player.characters.find(character["id"].Text());
  const CharacterProgress progress = found == player.characters.end() ? CharacterProgress() : found->second;
  int needed = 0;
  for (const JsonNode level : character["levelProgression"].Items())
    if (level["level"].Int() > progress.level) needed += level["tokens"].Int();
  // Past the last level nothing is added to the sum, and 0 tokens < 0 is false: no more tokens are
  // needed.
  return progress.tokens < needed;
}

// Rounds up, so a fraction of a gem counts as a whole one: 1.2 becomes 2.
Reward Gems(double amount) { return {"hardCurrency", "currency", static_cast<int>(std::ceil(amount))}; }

}  // namespace

int Balance(const Player& player, std::string_view currency) { return player.currencies.*MemberOf(currency); }

void Pay(Player& player, std::string_view currency, int amount) { Take(player.currencies.*MemberOf(currency), amount); }

void PayTokens(Player& player, const std::string& character, int amount) {
  Take(player.characters[character].tokens, amount);
}

// The amount is cut to the balance before Pay sees it, so it can't be refused for lack of
// currency. A negative amount still throws.
void PayUpTo(Player& player, std::string_view currency, int amount) {
  Pay(player, currency, std::min(Balance(player, currency), amount));
}

void Credit(Player& player, std::string_view currency, int amount, const Transaction& transaction) {
  AddCapped(player.currencies.*MemberOf(currency), amount);
  // Follows the addition, because RaiseRank compares the milestones with the new balance.
  if (currency == "trophies") RaiseRank(player, transaction);
}

Reward UsefulReward(const Player& player, Reward reward, const Content& content) {
  const JsonNode character = Find(content["characters"], reward.rewardId);
  const JsonNode game = content["game"];
  // Must come before the check of tokens: the tokens that replace an owned character may be
  // useless too, and then become gems in the same call.
  if (reward.rewardType == "character" && player.Owns(reward.rewardId))
    reward = {reward.rewardId, "characterToken", character["levelProgression"][0]["tokens"].Int()};
  if (reward.rewardType == "characterToken" && !NeedsTokens(player, character))
    return Gems(reward.amount * game["gemsForToken"][character["rarity"].Text()].RequireNumber());
  if (reward.rewardType == "avatarItem" && std::ranges::count(player.currencies.avatarItems, reward.rewardId))
    return Gems(game["gemsForAvatarItem"].RequireNumber());
  return reward;
}

Reward Grant(Player& player, const Reward& reward, const Transaction& transaction) {
  const Reward received = UsefulReward(player, reward, transaction.Content);
  // These names refer to the received reward, not to the one asked for, so the branches below see
  // the type after any swap.
  const auto& [id, type, amount] = received;
  // An avatar item is added without a search, since UsefulReward has already turned a duplicate
  // into gems. A new character gets level 1 but keeps the tokens collected before.
  if (type == "currency")
    Credit(player, id, amount, transaction);
  else if (type == "city")
    AddOnce(player.currencies.cities, id);
  else if (type == "avatarItem")
    player.currencies.avatarItems.push_back(id);
  else if (type == "character")
    player.characters[id].level = 1;
  else if (type == "characterToken")
    AddCapped(player.characters[id].tokens, amount);
  else if (type == "gacha")
    AddCapped(player.chests[id], amount);
  else if (type == "item")
    AddToStorage(player, id, "NEW", amount);
  else
    throw std::invalid_argument("There is no reward type " + type);
  return received;
}

// Grants in list order, so a character listed twice arrives as tokens the second time. What
// RaiseRank grants on the way is not in the returned list.
std::vector<Reward> Grant(Player& player, JsonNode rewards, const Transaction& transaction) {
  std::vector<Reward> received;
  for (const JsonNode reward : rewards.Items())
    received.push_back(Grant(player, FromJson<Reward>(reward), transaction));
  return received;
}

StoredItem& AddToStorage(Player& player, const std::string& itemId, const std::string& state, int quantity) {
  const auto isStack = [&](const StoredItem& item) { return item.itemId == itemId && item.state == state; };
  auto stack = std::ranges::find_if(player.storage, isStack);
  // Takes the iterator that insert returns, because the old one may no longer be valid.
  if (stack == player.storage.end()) stack = player.storage.insert(stack, {.itemId = itemId, .state = state});
  AddCapped(stack->quantity, quantity);
  Collect(player, itemId, state);
  return *stack;
}

void Collect(Player& player, const std::string& itemId, const std::string& state) {
  static constexpr std::string_view FromWorst[] = {"", "OLD", "WORN", "NEW"};
  std::string& best = player.collected[itemId];
  // Compares positions in the list, so the best condition is kept: WORN replaces OLD, but OLD
  // after NEW changes nothing.
  if (std::ranges::find(FromWorst, state) > std::ranges::find(FromWorst, best)) best = state;
}

void RaiseRank(Player& player, const Transaction& transaction) {
  for (const JsonNode milestone : transaction.Content["milestonesV2"].Items()) {
    const int rank = milestone["rank"].Int();
    // Skips instead of stopping, and reads the rank afresh each time, so milestones granted by a
    // nested call are not granted again. The list must rise by rank: once a higher rank is set, a
    // lower one further down is passed over.
    if (rank <= player.currencies.rank || milestone["trophies"].Int() > player.currencies.trophies) continue;
    player.currencies.rank = rank;  // first: a reward of trophies comes back here
    Grant(player, milestone["rewards"], transaction);
  }
}

}  // namespace LocalServices
