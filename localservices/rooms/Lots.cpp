/*
 * Draws the lots of a venue and estimates their worth. DrawLot fills in the contents and the total
 * value, Sealed strips a copy of both, and FairGuess works from what a sealed lot still shows.
 */
#include "localservices/rooms/Lots.h"

#include <limits>
#include <ranges>

#include "localservices/rooms/Figures.h"

namespace LocalServices {
namespace {

ItemState DrawItem(const Venue& venue, Random& random) {
  const Thing& thing = random.PickWeighted(venue.Things | std::views::values, &Thing::Chance);
  // Junk is WORN without a draw of its condition.
  return {thing.Id, std::string(thing.IsJunk ? "WORN" : random.PickWeighted(Figures::Conditions, &Odds::Weight).Name)};
}

BoxState DrawBox(const Venue& venue, Random& random) {
  // An item is drawn for an empty box too, since the box type comes from it. The type therefore
  // doesn't give away that the box is empty.
  const ItemState item = DrawItem(venue, random);
  const std::string& box = venue.Things.at(item.itemId).BoxType;
  return random.Chance(Figures::EmptyBoxChance) ? BoxState{.boxId = box} : BoxState{box, item.itemId, item.state};
}

double AverageBox(const Venue& venue) {
  double average = 0;
  for (const Thing& thing : venue.Things | std::views::values) average += thing.Chance * thing.ListPrice;
  // An average thing of 600 makes an average box of 500, as one box in six is empty.
  return average * (1 - Figures::EmptyBoxChance);
}

}  // namespace

LotState DrawLot(const Venue& venue, Random& random) {
  LotState lot{.randomSeed = random.Int(0, std::numeric_limits<int>::max())};
  const int things = random.Int(Figures::FewestThings, Figures::MostThings + 1);
  const int boxes = random.Int(Figures::FewestBoxes, Figures::MostBoxes + 1);
  // The number of things includes the boxes, so between 3 (6 - 3) and 7 (9 - 2) lie loose.
  for (int i = 0; i < things - boxes; ++i) lot.items[std::to_string(i)] = DrawItem(venue, random);
  for (int i = 0; i < boxes; ++i) lot.boxes[std::to_string(i)] = DrawBox(venue, random);
  for (const ItemState& item : ThingsIn(lot)) lot.lotItemsPrice += venue.ValueOf(item.itemId, item.state);
  return lot;
}

LotState Sealed(LotState lot) {
  for (auto& [key, box] : lot.boxes) box = {.boxId = box.boxId};
  lot.lotItemsPrice = 0;
  return lot;
}

std::vector<ItemState> ThingsIn(const LotState& lot) {
  std::vector<ItemState> things;
  for (const auto& [key, item] : lot.items) things.push_back(item);
  for (const auto& [key, box] : lot.boxes)
    if (!box.itemId.empty()) things.push_back({box.itemId, box.state});
  return things;
}

double FairGuess(const LotState& lot, const Venue& venue) {
  double guess = AverageBox(venue) * static_cast<double>(lot.boxes.size());
  for (const auto& [key, item] : lot.items) guess += venue.Things.at(item.itemId).ListPrice;
  return guess;
}

}  // namespace LocalServices
