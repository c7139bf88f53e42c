#include "localservices/chests/Chests.h"

#include <algorithm>
#include <cmath>
#include <string>
#include <vector>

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

JsonNode Round(const Transaction& all) { return all.Content["gacha"]["timedRound"]; }
JsonNode ChestOf(const std::string& id, const Transaction& all) { return Find(all.Content["gacha"]["gachaChest"], id); }
int NextInRound(const Player& player, const Transaction& all) {
  return player.timedChests % static_cast<int>(Round(all).Size());
}

Progression ProgressionOf(const Player& player, const Transaction& all) {
  return {FromJson<std::vector<std::string>>(Round(all)), player.pendingChest, NextInRound(player, all)};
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

JsonNode DrawReward(JsonNode table, Engine::Random& random) {
  const JsonNode rewards = table["rewards"];
  float draw = random.Float();
  for (const JsonNode reward : rewards.Items())
    if ((draw -= static_cast<float>(reward["probability"].RequireNumber())) < 0) return reward;
  return rewards[rewards.Size() - 1];  // the probabilities are rounded
}

// Grants one reward of each of the chest's tables.
std::vector<ChestReward> Open(Player& player, const std::string& chest, const Transaction& all) {
  std::vector<ChestReward> rewards;
  for (const JsonNode table : ChestOf(chest, all)["rewardQuality"].Items()) {
    const JsonNode reward = DrawReward(Find(all.Content["gacha"]["gachaQuality"], table.Text()), all.Random);
    Grant(player, FromJson<Reward>(reward), all);
    rewards.push_back({reward["rewardId"].Text(), reward["rewardType"].Text(), reward["amount"].Text()});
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
  const std::string chest = Round(call)[static_cast<std::size_t>(player.pendingChest)].Text();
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

void GrantTimedChest(Player& player, const Transaction& transaction) {
  const int place = NextInRound(player, transaction);
  const std::string id = "chest" + std::to_string(++player.timedChests);
  const bool isFull = std::ssize(player.chestSlots) >= transaction.Content["game"]["gachaSlots"].RequireInt();
  player.pendingChest = isFull ? place : -1;
  if (!isFull)
    player.chestSlots.push_back(
        {id, player.id, Round(transaction)[static_cast<std::size_t>(place)].Text(), Locked, transaction.Now});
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
