#include "localservices/league/Rivals.h"

#include "engine/data/Random.h"
#include "engine/data/Record.h"
#include "engine/data/Rounding.h"

namespace LocalServices {
namespace {

// An eager rival plays this many matches in a season, the laziest one a few.
constexpr int FewestMatches = 3;
constexpr int MostMatches = 30;
// The profit of a match, in shares of the money with which everybody starts. Many matches bring none.
constexpr float ProfitableMatches = 0.5f;
constexpr float HighestProfit = 0.3f;

// The city in which the bottom division plays; each higher division plays one city further.
constexpr std::size_t FirstCity = 2;

int ScoreOf(Random& random, double money, double passed) {
  double score = 0;
  for (int matches = random.Int(FewestMatches, MostMatches); matches > 0; --matches) {
    const bool hasBeenPlayed = random.Float() < passed;
    const double profit = random.Float(0, HighestProfit) * money;
    if (random.Chance(ProfitableMatches) && hasBeenPlayed) score += profit;
  }
  return Truncate(score);
}

}  // namespace

std::vector<Rival> RivalsOf(int seed, int count, int division, double passed, const Content& content) {
  Random random(static_cast<std::uint64_t>(seed));
  auto names = FromJson<std::vector<std::string>>(content["bot"]["names"]);
  random.Shuffle(names);
  const JsonNode city = content["cities"][FirstCity + static_cast<std::size_t>(division)];
  std::vector<Rival> rivals;
  for (int i = 0; i < count; ++i)
    rivals.push_back({names[static_cast<std::size_t>(i) % names.size()],
                      ScoreOf(random, city["minimumMoney"].RequireNumber(), passed)});
  return rivals;
}

}  // namespace LocalServices
