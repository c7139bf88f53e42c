#pragma once

#include <map>
#include <string>
#include <vector>

#include "localservices/rooms/Match.h"

namespace Testing {

// Plays a match to its end for this player, who bids up to a share of each lot's fair guess.
void PlayMatch(LocalServices::Match& match, const std::string& sessionId, const LocalServices::Venue& venue,
               double share);

// What a player has done since the tutorial, and what they have now.
struct Progress {
  int Matches = 0;
  double Hours = 0;  // of play
  int Coins = 0;
  double Stakes = 0;  // the same, in stakes of the newest city
  int Gems = 0;
  int Upgrades = 0;   // of characters
  int BestLevel = 0;  // of a character
  int Wins = 0;
  int WaitingChests = 0;  // of these wins, because there was no slot
  int LostChests = 0;     // because the next one had to wait, too
};

struct Journey {
  std::vector<Progress> Ranks;                      // when each rank was reached, from rank 0
  std::map<std::string, int> Coins;                 // earned and spent, by source
  std::map<std::string, std::vector<int>> Profits;  // of each match, by city or event, with its prize and less its fee
  std::map<std::string, int> Delay;  // by city: in which match after its unlocking the player could afford it
  bool IsStranded = false;           // without the coins for the first city, and with nothing that would bring them
};

// Simulates players who pay nothing and watch no video, but play with care. The rules are those of the local services,
// from the entry of a match to the offers of the customers.
//
// They play for half an hour, and again some hours later. They enter the best city in which a total loss would leave
// them the coins for the first one, and every fourth time an event instead. Once they know the pawn shop, they bring
// home the best of what they win, and sell it there between the matches. They open every free chest, claim the league's
// prizes, and upgrade characters with coins that they can spare. Only without coins do they buy some for gems. Powers
// stay unused.
std::vector<Journey> PlayThriftily(int players, int lastRank);

}  // namespace Testing
