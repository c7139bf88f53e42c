/*
 * Builds the city or event of a match from the content: its configuration, the things it can sell,
 * and the chance of each. The constructor reads the things first and then has ShareOdds turn the
 * weights of rarities into chances that add up to 1. The venue keeps a reference to the content,
 * which must outlive it.
 */
#include "localservices/rooms/Venue.h"

#include <algorithm>
#include <ranges>
#include <stdexcept>

#include "localservices/Refusal.h"
#include "localservices/rooms/Figures.h"

namespace LocalServices {
namespace {

Thing ReadThing(JsonNode item) {
  return {.Id = item["id"].RequireText(),
          .Rarity = item["rarity"].Text(),
          .BoxType = item["boxType"].Text(),
          .ListPrice = static_cast<int>(item["price"].RequireNumber()),
          .IsJunk = item["category"].Text() == "junk"};
}

// The things of a rarity share its odds equally. The odds of a rarity that the venue lacks go to the others.
void ShareOdds(std::map<std::string, Thing>& things) {
  double total = 0;
  for (const Odds& rarity : Figures::Rarities) {
    auto alike = things | std::views::values | std::views::filter([&](auto& it) { return it.Rarity == rarity.Name; });
    const auto count = static_cast<double>(std::ranges::distance(alike));
    // Without things of this rarity the loop has no turns, so the division by a count of 0 is
    // never made.
    for (Thing& thing : alike) total += thing.Chance = rarity.Weight / count;
  }
  if (total == 0) throw std::runtime_error("A venue has nothing to sell");
  // With weights 60 for two things and 20 for one, the total is 80 and the chances are 0.375,
  // 0.375 and 0.25.
  for (Thing& thing : things | std::views::values) thing.Chance /= total;
}

}  // namespace

Venue::Venue(const LocalServices::Content& content, std::string id)
    : Content(content),
      Id(std::move(id)),
      IsEvent(!Find(content["cities"], Id)),
      Config(Find(content[IsEvent ? "events" : "cities"], Id)),
      MinimumMoney(Config["minimumMoney"].Int()) {
  if (!Config) throw Refusal(40400, "There is no such city or event");
  for (const JsonNode item : Config["availableItems"].Items())
    Things[item.Text()] = ReadThing(Find(content["items"], item.Text()));
  ShareOdds(Things);
}

int Venue::ValueOf(const std::string& itemId, std::string_view condition) const {
  const JsonNode game = Content["game"];
  double modifier = 1;
  if (condition == "OLD") modifier = game["oldItemStatePriceModifier"].RequireNumber();
  if (condition == "NEW") modifier = game["newItemStatePriceModifier"].RequireNumber();
  // The cast drops the fraction: 15 at a modifier of 0.5 is worth 7.
  return static_cast<int>(Things.at(itemId).ListPrice * modifier);
}

}  // namespace LocalServices
