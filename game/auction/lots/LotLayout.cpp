/*
 * Computes where a lot's things stand. The props are scrambled, turned, given footprints and
 * packed into rows; the packed corners then become positions about the floor's middle. One
 * generator runs through these steps, so a draw more or less changes what follows it.
 */
#include "game/auction/lots/LotLayout.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <numeric>

#include "engine/assets/Assets.h"
#include "engine/core/Runtime.h"
#include "engine/data/Json.h"
#include "game/auction/lots/Packing.h"

namespace Gavelon {
namespace {

constexpr float HeightAboveFloor = 0.5f;

float Figure(JsonNode node) { return static_cast<float>(node.RequireNumber()); }

PropSize SizeOf(JsonNode node) { return {Figure(node["width"]), Figure(node["depth"])}; }

PropSize RotatedBoundingRectangle(PropSize size, float phi) {
  const float cosine = std::cos(phi), sine = std::sin(phi);
  return {std::abs(cosine * size.width) + std::abs(sine * size.depth),
          std::abs(cosine * size.depth) + std::abs(sine * size.width)};
}

// The larger value counts: the turned extent, or the unturned size plus half the spacing. A prop
// of 30 by 10 at -0.564 radians, with spacings of 20 and 2, takes max(30.7, 40) by max(24.49, 11).
Packing::Box FootprintOf(PropSize size, float angle, const Floor& floor) {
  const PropSize turned = RotatedBoundingRectangle(size, angle);
  return {std::max(turned.width, size.width + floor.spacingInMetersX * 0.5f),
          std::max(turned.depth, size.depth + floor.spacingInMetersZ * 0.5f)};
}

// Box coordinates start at the back left corner, and Y grows to the front. On a floor 100 wide, X
// = 0 and Width = 40 give x = -50 + 20 = -30.
Vector3 MiddleOf(const Packing::Box& box, const Floor& floor) {
  return {-floor.width * 0.5f + box.X + box.Width * 0.5f, HeightAboveFloor,
          floor.depth * 0.5f - box.Y - box.Height * 0.5f};
}

}  // namespace

Floor Floor::Read() {
  const JsonDocument file(System<Assets>().ReadText("Auction/Floor").value_or(""));
  return {.width = Figure(file["width"]),
          .depth = Figure(file["depth"]),
          .angleRange = Figure(file["angleRange"]),
          .spacingInMetersX = Figure(file["spacingInMetersX"]),
          .spacingInMetersZ = Figure(file["spacingInMetersZ"]),
          .item = SizeOf(file["item"]),
          .box = SizeOf(file["box"])};
}

std::vector<std::size_t> ScrambleItems(std::size_t count, LayoutRandom& rnd) {
  std::vector<std::size_t> order(count);
  std::iota(order.begin(), order.end(), 0);
  // Next excludes k, so an index can't be swapped with itself, which joins them all in one cycle.
  // The signed counter skips the loop for a count of 0; a lone index stays where it is.
  for (int k = int(count) - 1; k >= 1; --k) std::swap(order[std::size_t(rnd.Next(0, k))], order[std::size_t(k)]);
  return order;
}

// The order of the draws is fixed: the scramble, then all angles, then the rows.
std::vector<Placement> LayOutLot(std::span<const PropSize> props, int seed, const Floor& floor) {
  LayoutRandom rnd(seed);
  const float messiness = floor.angleRange * std::numbers::pi_v<float>;
  std::vector<Placement> places;
  std::vector<Packing::Box> boxes;
  for (const std::size_t prop : ScrambleItems(props.size(), rnd)) {
    // Centred on 0: a draw of 0.141 with an angleRange of 0.5 gives -0.359 * 0.5 * pi = -0.564.
    const float angle = static_cast<float>(rnd.NextDouble() - 0.5) * messiness;
    places.push_back({.Prop = prop, .Angle = angle});
    boxes.push_back(FootprintOf(props[prop], angle, floor));
  }
  // Writes X and Y into the boxes but sorts only pointers to them, so boxes[i] still belongs to
  // places[i].
  Packing::Distribution(floor.width, floor.depth, rnd).Distribute(boxes);
  for (std::size_t i = 0; i < places.size(); ++i) places[i].Position = MiddleOf(boxes[i], floor);
  return places;
}

std::vector<Placement> CenterRows(std::vector<Placement> places) {
  if (places.empty()) return places;
  // minmax returns copies, so the shift stays the same while the loop alters the places. Depths of
  // 18 and -2 shift by 8, to 10 and -10.
  const auto [front, back] = std::ranges::minmax(places, {}, [](const Placement& place) { return place.Position.z; });
  for (Placement& place : places) place.Position.z -= (front.Position.z + back.Position.z) / 2;
  return places;
}

}  // namespace Gavelon
