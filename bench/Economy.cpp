#include <fmt/format.h>
#include <functional>
#include <ranges>

#include "bench/Report.h"
#include "testing/ThriftyPlayer.h"

using Testing::Journey;
using Testing::Progress;

namespace {

constexpr int Players = 200;
constexpr std::size_t LastRank = 8;

// "18 [16 to 21]": the median, and what lies between the slowest and the quickest twentieth.
std::string Spread(const std::vector<Journey>& journeys, auto figure) {
  std::vector<int> figures;
  for (const Journey& journey : journeys)
    if (!journey.IsStranded) figures.push_back(static_cast<int>(figure(journey)));
  if (figures.empty()) return "-";
  std::ranges::sort(figures);
  const auto at = [&](std::size_t percent) { return figures[(figures.size() - 1) * percent / 100]; };
  return fmt::format("{} [{} to {}]", at(50), at(5), at(95));
}

}  // namespace

// How the content treats players who pay nothing. Change LastRank to look further ahead.
void MeasureEconomy(Report& report) {
  constexpr std::string_view name = "economy: players of 200 who are stranded";
  if (!report.IsWanted(name)) return;
  const std::vector<Journey> journeys = Testing::PlayThriftily(Players, LastRank);
  report.IsAtMost(name, "players", Players / 20, std::ranges::count_if(journeys, &Journey::IsStranded));
  for (std::size_t rank = 2; rank <= LastRank; ++rank) {
    const auto spread = [&](auto figure) {
      return Spread(journeys, [&](const Journey& journey) { return std::invoke(figure, journey.Ranks[rank]); });
    };
    fmt::print("  rank {}: after {} matches, {} minutes, with {} coins and {} upgrades\n", rank,
               spread(&Progress::Matches), spread([](const Progress& it) { return it.Hours * 60; }),
               spread(&Progress::Coins), spread(&Progress::Upgrades));
  }
  for (const std::string& source : journeys.front().Coins | std::views::keys)
    fmt::print("  coins of {}: {}\n", source, Spread(journeys, [&](const Journey& it) { return it.Coins.at(source); }));
}
