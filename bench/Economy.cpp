#include <cmath>
#include <fmt/format.h>
#include <functional>
#include <iterator>
#include <map>
#include <numeric>

#include "bench/Report.h"
#include "testing/ThriftyPlayer.h"

using Testing::Journey;
using Testing::Progress;

namespace {

constexpr int Players = 40;
constexpr std::size_t LastRank = 30;  // level 31

double MedianOf(std::vector<double> figures) {
  if (figures.empty()) return 0;
  const auto middle = figures.begin() + std::ssize(figures) / 2;
  std::ranges::nth_element(figures, middle);
  return *middle;
}

// The median of a figure of all players, at the moment when they reached this rank.
double MedianAt(std::size_t rank, const std::vector<Journey>& journeys, auto figure) {
  std::vector<double> figures;
  for (const Journey& journey : journeys)
    if (!journey.IsStranded) figures.push_back(static_cast<double>(std::invoke(figure, journey.Ranks[rank])));
  return MedianOf(std::move(figures));
}

void PrintLevels(const std::vector<Journey>& journeys) {
  fmt::print(
      "  level  matches  hours    coins  stakes  gems  best character  upgrades  wins  chests that wait, lost\n");
  for (std::size_t rank = 1; rank <= LastRank; ++rank) {
    const std::size_t level = rank + 1;
    if (level >= 10 && level % 5 != 0 && rank != LastRank) continue;
    const auto median = [&](auto figure) { return MedianAt(rank, journeys, figure); };
    fmt::print("  {:5}  {:7.0f}  {:5.1f}  {:7.0f}  {:6.1f}  {:4.0f}  {:14.0f}  {:8.0f}  {:4.0f}  {:16.0f}  {:4.0f}\n",
               level, median(&Progress::Matches), median(&Progress::Hours), median(&Progress::Coins),
               median(&Progress::Stakes), median(&Progress::Gems), median(&Progress::BestLevel),
               median(&Progress::Upgrades), median(&Progress::Wins), median(&Progress::WaitingChests),
               median(&Progress::LostChests));
  }
}

void PrintMoney(const std::vector<Journey>& journeys) {
  std::map<std::string, std::vector<double>> coins, profits, delays;
  for (const Journey& journey : journeys) {
    for (const auto& [source, amount] : journey.Coins) coins[source].push_back(amount);
    for (const auto& [city, matches] : journey.Delay) delays[city].push_back(matches);
    for (const auto& [venue, matches] : journey.Profits) std::ranges::copy(matches, std::back_inserter(profits[venue]));
  }
  for (const auto& [source, amounts] : coins) fmt::print("  coins of {}: {:.0f}\n", source, MedianOf(amounts));
  for (const auto& [venue, matches] : profits)
    fmt::print("  a match in {}: {:.0f} coins on average, {:.0f} in the median\n", venue,
               std::reduce(matches.begin(), matches.end()) / static_cast<double>(matches.size()), MedianOf(matches));
  for (const auto& [city, matches] : delays)
    fmt::print("  {} is affordable by match {:.0f} after its unlocking, in the median\n", city, MedianOf(matches));
}

}  // namespace

// How the content treats players who pay nothing, on their way to the last level.
void MeasureEconomy(Report& report) {
  constexpr std::string_view name = "economy: players of 40 who are stranded";
  if (!report.IsWanted(name)) return;
  const std::vector<Journey> journeys = Testing::PlayThriftily(Players, LastRank);
  report.IsAtMost(name, "players", 0, std::ranges::count_if(journeys, &Journey::IsStranded));

  double stakes = 0;
  for (std::size_t rank = 2; rank <= LastRank; ++rank)
    stakes = std::max(stakes, MedianAt(rank, journeys, &Progress::Stakes));
  report.IsAtMost("economy: the fullest wallet of a level, from 3 on", "stakes", 3, std::lround(std::ceil(stakes)));
  const double waiting = MedianAt(LastRank, journeys, &Progress::WaitingChests);
  const double wins = MedianAt(LastRank, journeys, &Progress::Wins);
  report.IsAtMost("economy: chests of 100 wins that find no slot", "chests", 10, std::lround(100 * waiting / wins));
  PrintLevels(journeys);
  PrintMoney(journeys);
}
