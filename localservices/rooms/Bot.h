#pragma once

#include <span>
#include <string>

#include "engine/data/Random.h"
#include "localservices/rooms/AuctionState.h"
#include "localservices/rooms/Figures.h"
#include "localservices/rooms/Venue.h"

namespace LocalServices {

class Match;

// A bot's entry in the state: a name that nobody in the room has, a character, and trophies near these.
PlayerState NewBotPlayer(const AuctionState& state, int trophies, const Venue& venue, Random& random);

// A rival played by the server. It sees only the state, and acts through the same commands as a player.
class Bot {
 public:
  Bot(std::string sessionId, const Venue& place, Random& draws)
      : id(std::move(sessionId)), venue(place), random(draws) {}

  const std::string& Id() const { return id; }

  // May take one use of one of these powers into the match.
  void Equip(PlayerState& self, std::span<const std::string> unlockedPowers);
  // Sets its limit for a lot that has opened.
  void Appraise(const LotState& lot);
  // Decides whether and when to bid next, after the bidding has changed. At a pace of 3 it takes a third of the time.
  void Plan(const LotState& lot, const PlayerState& self, Time now, int pace);

  Time NextTurn() const { return nextTurn; }
  void TakeTurn(Match& match);

 private:
  void UsePower(Match& match);
  void SendEmoji(Match& match);

  std::string id;
  const Venue& venue;
  Random& random;
  double margin = 0;  // percent
  double limit = 0;
  Time nextTurn = Never;
  std::string power;
  int powerLot = -1;  // the lot in which it wants to use the power
};

}  // namespace LocalServices
