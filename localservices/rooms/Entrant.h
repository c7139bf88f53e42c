#pragma once

#include <string>
#include <vector>

#include "localservices/Player.h"
#include "localservices/rooms/AuctionState.h"
#include "localservices/rooms/Skills.h"
#include "localservices/rooms/Venue.h"

namespace LocalServices {

// A player who may take a seat, with everything that a match needs to know of them.
struct Entrant {
  std::string UserId;
  PlayerState Start;  // the player's first entry in the state
  std::vector<Skill> Skills = {};
  std::vector<std::string> UnlockedPowers = {};  // chosen or not: the bots may bring these
};

// What a player wants to take into a match.
struct Loadout {
  std::string Character;
  std::vector<std::string> Powers = {};
};

// Refuses a character or city that the player doesn't own, an event that is over, and a player who can't afford the
// venue. Powers that are unknown, locked or used up are left out. Nothing is booked.
Entrant Admit(const Player& player, const Loadout& loadout, const Venue& venue, DateTime now);

}  // namespace LocalServices
