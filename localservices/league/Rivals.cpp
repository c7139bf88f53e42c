#include "localservices/league/Rivals.h"

#include <cmath>

#include "engine/data/Random.h"
#include "engine/data/Record.h"
#include "engine/data/Rounding.h"

namespace LocalServices {
namespace {

constexpr int MostMatches = 100;  // in a season, with an hour a day
// The profit of a match, in shares of the money with which everybody starts: on average that of a careful player.
constexpr float ProfitableMatches = 0.65f;
constexpr float HighestProfit = 0.4f;
constexpr int TopDivision = 2;

int ScoreOf(Random& random, int division, double money, double passed) {
  const double eagerness = std::pow(random.Float(), 1 + TopDivision - division);
  double score = 0;
  for (int matches = 1 + Truncate(eagerness * MostMatches); matches > 0; --matches) {
    const bool hasBeenPlayed = random.Float() < passed;
    const double profit = random.Float(0, HighestProfit) * money;
    if (random.Chance(ProfitableMatches) && hasBeenPlayed) score += profit;
  }
  return Truncate(score);
}

}  // namespace

std::vector<Rival> RivalsOf(const LeagueEntry& entry, int count, double passed, const Content& content) {
  Random random(static_cast<std::uint64_t>(entry.rivals));
  auto names = FromJson<std::vector<std::string>>(content["bot"]["names"]);
  random.Shuffle(names);
  const double money = Find(content["cities"], entry.city)["minimumMoney"].Number();
  std::vector<Rival> rivals;
  for (int i = 0; i < count; ++i)
    rivals.push_back(
        {names[static_cast<std::size_t>(i) % names.size()], ScoreOf(random, entry.division, money, passed)});
  return rivals;
}

}  // namespace LocalServices
