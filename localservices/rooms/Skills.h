#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/data/Random.h"
#include "localservices/rooms/AuctionState.h"
#include "localservices/rooms/Venue.h"

namespace LocalServices {

// A character's skill at the character's level.
struct Skill {
  std::string Type;  // pimpmybid, highlight or xray
  float Chance = 0;
  std::vector<std::string> Rarities = {};  // those that a highlight picks out
  bool SeesEveryBox = false;               // an xray sees one box otherwise
};

std::vector<Skill> SkillsOf(const std::string& character, int level, const Content& content);

// Rolls "pimpmybid", and returns the money with which the player starts.
int RollMoney(const std::vector<Skill>& skills, int money, Random& random);

// Rolls the other skills for a lot with its secrets. Returns the message for the player when one has found something.
std::optional<std::string> RollHint(const Skill& skill, const LotState& lot, const Venue& venue, Random& random);

}  // namespace LocalServices
