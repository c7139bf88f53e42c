#include "localservices/chests/Chests.h"

#include <algorithm>
#include <cmath>
#include <string>
#include <vector>

#include "engine/data/Format.h"
#include "localservices/Balances.h"
#include "localservices/Features.h"

namespace LocalServices {
namespace {

constexpr char Locked[] = "LOCKED";
constexpr char Opening[] = "OPENING";

struct Progression {
  std::vector<std::string> gachaChestArray;
  int gachaChestPendingIndex = -1;
  int gachaProgressionIndex = 0;
};
BOOST_DESCRIBE_STRUCT(Progression, (), (gachaChestArray, gachaChestPendingIndex, gachaProgressionIndex))

JsonNode ChestOf(const std::string& id, const Transaction& all) { return Find(all.Content["gacha"]["gachaChest"], id); }

// The chests that the player wins, one after the other.
Progression ProgressionOf(const Player& player, const Transaction& all) {
  auto round = FromJson<std::vector<std::string>>(all.Content["gacha"]["timedRound"]);
  for (std::string& chest : round) chest = ChestOfCity(chest, player.NewestCity(), all.Content);
  const int next = player.timedChests % static_cast<int>(round.size());
  return {std::move(round), player.pendingChest, next};
}

// Empty when none is pending.
std::string PendingChestOf(const Player& player, const Transaction& all) {
  if (player.pendingChest < 0) return "";
  return ProgressionOf(player, all).gachaChestArray[static_cast<std::size_t>(player.pendingChest)];
}

void AddToSlots(Player& player, std::string chest, const Transaction& all) {
  const std::string id = "chest" + std::to_string(player.timedChests);  // of the newest chest
  player.chestSlots.push_back({id, player.id, std::move(chest), Locked, all.Now});
}

std::string TimerList(const Player& player, const Transaction& all) {
  return JsonObject("gachaTimers", player.chestSlots, "gachaProgression", ProgressionOf(player, all));
}

// In gems, for each minute that has begun.
int PriceOf(double seconds, const Transaction& all) {
  const double minutes = std::ceil(std::max(seconds, 0.0) / 60);
  return static_cast<int>(std::ceil(minutes * all.Content["game"]["gachaHcPerMinute"].RequireNumber()));
}

double SecondsLeft(const TimedChest& chest, const Transaction& all) {
  if (chest.state == Opening) return (chest.expiration - all.Now).TotalSeconds();
  return ChestOf(chest.chest, all)["openTimeSeconds"].RequireNumber();
}

// By the odds that the game shows. An avatar item that the player has is drawn only when the table has no other.
JsonNode DrawReward(JsonNode table, const Player& player, Engine::Random& random) {
  std::vector<JsonNode> rewards;
  for (const JsonNode reward : table["rewards"].Items())
    if (!std::ranges::count(player.currencies.avatarItems, reward["rewardId"].Text())) rewards.push_back(reward);
  if (rewards.empty()) return table["rewards"][0];
  return random.PickWeighted(rewards, [](JsonNode reward) { return reward["probability"].RequireNumber(); });
}

// Grants one reward of each of the chest's tables.
std::vector<ChestReward> Open(Player& player, const std::string& chest, const Transaction& all) {
  std::vector<ChestReward> rewards;
  for (const JsonNode id : ChestOf(chest, all)["rewardQuality"].Items()) {
    const JsonNode table = Find(all.Content["gacha"]["gachaQuality"], id.Text());
    const Reward reward = Grant(player, FromJson<Reward>(DrawReward(table, player, all.Random)), all);
    rewards.push_back({reward.rewardId, reward.rewardType, std::to_string(reward.amount)});
  }
  return rewards;
}

std::string Opened(const std::vector<ChestReward>& rewards, const Player& player, const Transaction& all) {
  return JsonObject("gachaRewards", rewards, "currencies", player.currencies, "gachaTimers", player.chestSlots,
                    "gachaProgression", ProgressionOf(player, all));
}

auto RequireSlot(Player& player, const Call& call) {
  const auto slot = std::ranges::find(player.chestSlots, call.Parameters[0], &TimedChest::id);
  if (slot == player.chestSlots.end()) throw Refusal(40300, "The player has no such chest");
  return slot;
}

std::string GetChests(Player& player, const Call&) { return ToJson(player.chests); }
std::string GetTimers(Player& player, const Call& call) { return TimerList(player, call); }

std::string OpenCounted(Player& player, const Call& call) {
  const std::string& id = call.Parameters[0];
  const auto chest = player.chests.find(id);
  if (chest == player.chests.end() || chest->second < 1) throw Refusal(40300, "The player has no such chest");
  --chest->second;
  const std::vector<ChestReward> rewards = Open(player, id, call);
  return JsonObject("gachaRewards", rewards, "currencies", player.currencies);
}

std::string OpenSlot(Player& player, const Call& call) {
  const auto slot = RequireSlot(player, call);
  const bool isPaying = call.Require<bool>("paying");
  const double secondsLeft = SecondsLeft(*slot, call);
  if (isPaying)
    Pay(player, "hardCurrency", PriceOf(secondsLeft, call));
  else if (slot->state != Opening || secondsLeft > 0)
    throw Refusal(40300, "The chest isn't ready");
  const std::string chest = slot->chest;
  player.chestSlots.erase(slot);
  // The pending chest takes the slot.
  if (const std::string pending = PendingChestOf(player, call); !pending.empty()) AddToSlots(player, pending, call);
  player.pendingChest = -1;
  const std::vector<ChestReward> rewards = Open(player, chest, call);
  return Opened(rewards, player, call);
}

// A repeated request changes nothing.
std::string Unlock(Player& player, const Call& call) {
  const auto slot = RequireSlot(player, call);
  if (slot->state == Opening) return TimerList(player, call);
  if (std::ranges::count(player.chestSlots, Opening, &TimedChest::state))
    throw Refusal(40900, "Another chest is being unlocked");
  slot->expiration = call.Now + TimeSpan::FromSeconds(SecondsLeft(*slot, call));
  slot->state = Opening;
  return TimerList(player, call);
}

std::string OpenPending(Player& player, const Call& call) {
  const std::string chest = PendingChestOf(player, call);
  if (chest.empty()) throw Refusal(40300, "No chest is pending");
  Pay(player, "hardCurrency", PriceOf(ChestOf(chest, call)["openTimeSeconds"].RequireNumber(), call));
  player.pendingChest = -1;
  return Opened(Open(player, chest, call), player, call);
}

// A repeated request changes nothing.
std::string DiscardPending(Player& player, const Call& call) {
  player.pendingChest = -1;
  return JsonObject("gachaProgression", ProgressionOf(player, call));
}

}  // namespace

int CoinFactorOf(const std::string& city, const Content& content) {
  return Find(content["cities"], city)["coinFactor"].Int(1);
}

std::string ChestOfCity(const std::string& chest, const std::string& city, const Content& content) {
  const int factor = CoinFactorOf(city, content);
  return factor == 1 ? chest : Format("{0}-x{1}", chest, factor);
}

void GrantTimedChest(Player& player, const Transaction& transaction) {
  const auto [round, pending, next] = ProgressionOf(player, transaction);
  const bool isFull = std::ssize(player.chestSlots) >= transaction.Content["game"]["gachaSlots"].RequireInt();
  ++player.timedChests;
  player.pendingChest = isFull ? next : -1;
  if (!isFull) AddToSlots(player, round[static_cast<std::size_t>(next)], transaction);
}

std::vector<Route> ChestRoutes() {
  return {
      {"GET", "/gacha", GetChests},
      {"GET", "/gacha-timer", GetTimers},
      {"POST", "/gacha/{id}/actions/open", OpenCounted, {"/gacha/levelup/actions/open", "{}"}},
      {"POST", "/gacha-timer/{id}/actions/open", OpenSlot, {"/gacha-timer/chest1/actions/open", R"({"paying":true})"}},
      {"POST", "/gacha-timer/{id}/actions/unlock", Unlock, {"/gacha-timer/chest1/actions/unlock", "{}"}},
      {"POST", "/gacha-timer/pending/open", OpenPending, {.Body = "{}"}},
      {"POST", "/gacha-timer/pending/discard", DiscardPending, {.Body = "{}"}},
  };
}

}  // namespace LocalServices
