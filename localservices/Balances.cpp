#include "localservices/Balances.h"

#include <algorithm>
#include <limits>
#include <stdexcept>
#include <utility>

#include "engine/data/Record.h"
#include "localservices/Refusal.h"

namespace LocalServices {
namespace {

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

int Currencies::* MemberOf(std::string_view currency) {
  for (const auto& [id, member] : CurrencyMembers)
    if (id == currency) return member;
  throw std::invalid_argument("There is no currency " + std::string(currency));
}

void RequireNotNegative(int amount) {
  if (amount < 0) throw std::invalid_argument("An amount is negative");
}

void Take(int& count, int amount) {
  RequireNotNegative(amount);
  if (count < amount) throw Refusal(Refusal::NotEnoughCurrency, "Not enough currency");
  count -= amount;
}

void AddCapped(int& count, int amount) {
  RequireNotNegative(amount);
  count = std::min(count, std::numeric_limits<int>::max() - amount) + amount;
}

void AddOnce(std::vector<std::string>& ids, const std::string& id) {
  if (std::ranges::find(ids, id) == ids.end()) ids.push_back(id);
}

void GrantCharacter(Player& player, const std::string& id, const Content& content) {
  CharacterProgress& character = player.characters[id];
  if (character.level == 0)
    character.level = 1;
  else
    AddCapped(character.tokens, Find(content["characters"], id)["levelProgression"][0]["tokens"].Int());
}

}  // namespace

int Balance(const Player& player, std::string_view currency) { return player.currencies.*MemberOf(currency); }

void Pay(Player& player, std::string_view currency, int amount) { Take(player.currencies.*MemberOf(currency), amount); }

void PayTokens(Player& player, const std::string& character, int amount) {
  Take(player.characters[character].tokens, amount);
}

void PayUpTo(Player& player, std::string_view currency, int amount) {
  Pay(player, currency, std::min(Balance(player, currency), amount));
}

void Credit(Player& player, std::string_view currency, int amount, const Transaction& transaction) {
  AddCapped(player.currencies.*MemberOf(currency), amount);
  if (currency == "trophies") RaiseRank(player, transaction);
}

void Grant(Player& player, const Reward& reward, const Transaction& transaction) {
  const auto& [id, type, amount] = reward;
  if (type == "currency") return Credit(player, id, amount, transaction);
  if (type == "city") return AddOnce(player.currencies.cities, id);
  if (type == "avatarItem") return AddOnce(player.currencies.avatarItems, id);
  if (type == "character") return GrantCharacter(player, id, transaction.Content);
  if (type == "characterToken") return AddCapped(player.characters[id].tokens, amount);
  if (type == "gacha") return AddCapped(player.chests[id], amount);
  if (type == "item") return void(AddToStorage(player, id, "NEW", amount));
  throw std::invalid_argument("There is no reward type " + type);
}

void Grant(Player& player, JsonNode rewards, const Transaction& transaction) {
  for (const JsonNode reward : rewards.Items()) Grant(player, FromJson<Reward>(reward), transaction);
}

StoredItem& AddToStorage(Player& player, const std::string& itemId, const std::string& state, int quantity) {
  const auto isStack = [&](const StoredItem& item) { return item.itemId == itemId && item.state == state; };
  auto stack = std::ranges::find_if(player.storage, isStack);
  if (stack == player.storage.end()) stack = player.storage.insert(stack, {.itemId = itemId, .state = state});
  AddCapped(stack->quantity, quantity);
  Collect(player, itemId, state);
  return *stack;
}

void Collect(Player& player, const std::string& itemId, const std::string& state) {
  static constexpr std::string_view FromWorst[] = {"", "OLD", "WORN", "NEW"};
  std::string& best = player.collected[itemId];
  if (std::ranges::find(FromWorst, state) > std::ranges::find(FromWorst, best)) best = state;
}

void RaiseRank(Player& player, const Transaction& transaction) {
  for (const JsonNode milestone : transaction.Content["milestonesV2"].Items()) {
    const int rank = milestone["rank"].Int();
    if (rank <= player.currencies.rank || milestone["trophies"].Int() > player.currencies.trophies) continue;
    player.currencies.rank = rank;  // first: a reward of trophies comes back here
    Grant(player, milestone["rewards"], transaction);
  }
}

}  // namespace LocalServices
