#pragma once

#include <string>
#include <vector>

#include "engine/data/Json.h"
#include "localservices/configuration/Content.h"

namespace LocalServices {

// A bot in a player's group. It plays its matches at random moments of the season, for as much money as the division's
// players do.
struct Rival {
  std::string Name;
  int Score = 0;
};

// The same seed gives the same rivals, who have scored more the more of the season has passed (0 to 1).
std::vector<Rival> RivalsOf(int seed, int count, int division, double passed, const Content& content);

}  // namespace LocalServices
