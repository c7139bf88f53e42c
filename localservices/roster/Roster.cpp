/*
 * Serves the list of characters and raises their levels. Both handlers work on the player's map of
 * characters, where a missing entry means default progress. The content decides which characters
 * exist and what each level costs.
 */
#include <utility>

#include "localservices/Balances.h"
#include "localservices/Features.h"

namespace LocalServices {

// Lists every character of the content: the game unlocks only those that are listed.
static std::string GetCharacters(Player& player, const Call& call) {
  std::vector<std::pair<std::string, CharacterProgress>> roster;
  for (const JsonNode character : call.Content["characters"].Items()) {
    const std::string id = character["id"].Text();
    // Looked up with find, since the index operator would add an entry to the player for each
    // character merely listed.
    const auto found = player.characters.find(id);
    roster.emplace_back(id, found == player.characters.end() ? CharacterProgress() : found->second);
  }
  return ToJson(roster);
}

static JsonNode CostOfLevel(JsonNode character, int level) {
  for (const JsonNode cost : character["levelProgression"].Items())
    if (cost["level"].Int() == level) return cost;
  throw Refusal(40900, "The character has its last level");
}

static std::string LevelUp(Player& player, const Call& call) {
  const std::string& id = call.Parameters[0];
  const JsonNode character = Find(call.Content["characters"], id);
  if (!character) throw Refusal(40400, "There is no such character");
  CharacterProgress& progress = player.characters[id];
  // The cost is that of the level being reached: going from 3 to 4 takes the tokens and coins of
  // row 4. Without such a row CostOfLevel refuses before anything is paid.
  const JsonNode cost = CostOfLevel(character, ++progress.level);
  PayTokens(player, id, cost["tokens"].RequireInt());
  Pay(player, "softCurrency", cost["softCurrency"].RequireInt());
  return JsonObject("id", id, "level", progress.level, "tokens", progress.tokens);
}

std::vector<Route> RosterRoutes() {
  return {
      {"GET", "/characters", GetCharacters},
      {"POST", "/characters/{id}/actions/level-up", LevelUp, {"/characters/char1/actions/level-up", "{}"}},
  };
}

}  // namespace LocalServices
