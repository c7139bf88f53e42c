#pragma once

#include <string>

#include "localservices/Transaction.h"

namespace LocalServices {

// How many times the coins of the first cities a city's chests and prizes hold.
int CoinFactorOf(const std::string& city, const Content& content);
// The id of the chest with that many coins: "basic-x4" for "basic".
std::string ChestOfCity(const std::string& chest, const std::string& city, const Content& content);

// Grants the next chest of the content's round of timed chests, in the version of the player's newest city. Without a
// free slot it is pending until one gets free. An older pending chest is lost.
void GrantTimedChest(Player& player, const Transaction& transaction);

}  // namespace LocalServices
