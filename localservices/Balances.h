#pragma once

#include <boost/describe/class.hpp>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Json.h"
#include "localservices/Transaction.h"

// The one place where a player pays and is granted something.
//
//   Pay(player, offer["priceType"].Text(), offer["price"].Int());
//   Grant(player, offer["rewards"], call);
//   Credit(player, "trophies", 20, call);
//
// Rules:
// - No balance falls below 0 or overflows.
// - Trophies raise the rank: each milestone that is passed grants its rewards, once.
// - An unknown currency or reward type, or a negative amount, is a fault of the content: std::invalid_argument.

namespace LocalServices {

struct Reward {
  std::string rewardId;
  std::string rewardType;
  int amount = 0;
};
BOOST_DESCRIBE_STRUCT(Reward, (), (rewardId, rewardType, amount))

int Balance(const Player& player, std::string_view currency);

// Both refuse with NotEnoughCurrency, and take nothing, when the balance is too low.
void Pay(Player& player, std::string_view currency, int amount);
void PayTokens(Player& player, const std::string& character, int amount);
// Takes as much of the amount as the player has.
void PayUpTo(Player& player, std::string_view currency, int amount);
void Credit(Player& player, std::string_view currency, int amount, const Transaction& transaction);

// The reward itself, or what takes its place because the player has no use for it. A character that they own already
// becomes the tokens of its first level; tokens that no level needs any more, and an avatar item that they have, become
// gems.
Reward UsefulReward(const Player& player, Reward reward, const Content& content);

// Both return what the player has received, which is the useful reward. Items are NEW.
Reward Grant(Player& player, const Reward& reward, const Transaction& transaction);
std::vector<Reward> Grant(Player& player, JsonNode rewards, const Transaction& transaction);  // a list of the content

// Adds pieces to the player's stack of this item in this condition, and the item to the player's catalog.
StoredItem& AddToStorage(Player& player, const std::string& itemId, const std::string& state, int quantity);
void Collect(Player& player, const std::string& itemId, const std::string& state);

// Grants the milestones that the player's trophies have passed. Credit() does so itself.
void RaiseRank(Player& player, const Transaction& transaction);

}  // namespace LocalServices
