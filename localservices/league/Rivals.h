#pragma once

#include <string>
#include <vector>

#include "localservices/Player.h"
#include "localservices/configuration/Content.h"

namespace LocalServices {

// A bot in a player's group. It plays its matches at random moments of the season.
struct Rival {
  std::string Name;
  int Score = 0;
};

// An entry's rivals, always the same ones. Their scores grow with the share of the season that has passed (0 to 1).
// They play in the entry's city, the best of them for an hour a day. In a higher division, more of them do.
std::vector<Rival> RivalsOf(const LeagueEntry& entry, int count, double passed, const Content& content);

}  // namespace LocalServices
