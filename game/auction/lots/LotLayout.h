#pragma once

#include <span>
#include <vector>

#include "engine/core/Vector.h"
#include "game/auction/lots/LayoutRandom.h"

// Where the things of a lot stand. The server sends no positions, only a seed: every client computes the same layout
// from it and from the figures in assets/Auction/Floor.json. No footprint depends on a picture.
//
//   const Floor floor = Floor::Read();
//   const PropSize props[] = {floor.item, floor.item, floor.box};
//   for (const Placement& place : LayOutLot(props, seed, floor)) objects[place.Prop]->Position = place.Position;

namespace Gavelon {

// What a thing takes of the floor before it is turned, in metres.
struct PropSize {
  float width = 0, depth = 0;
};

struct Floor {
  float width = 0, depth = 0;
  float angleRange = 0;  // how far the angles of the things spread: 1 is half a turn
  float spacingInMetersX = 0, spacingInMetersZ = 0;
  PropSize item, box;

  static Floor Read();  // throws a JsonError if the file is damaged
};

struct Placement {
  std::size_t Prop = 0;  // its index in the list that was laid out
  Vector3 Position;      // from the middle of the floor; z points to the back
  float Angle = 0;       // in radians, about the up axis
};

// The indices below `count` in a new order, in which none keeps its place.
std::vector<std::size_t> ScrambleItems(std::size_t count, LayoutRandom& rnd);

// Places every prop, in scrambled order. Props for which the floor has no room overlap others.
std::vector<Placement> LayOutLot(std::span<const PropSize> props, int seed, const Floor& floor);

// The rows fill the floor from the back. This moves all of them together to its middle, so that a lot with few things
// doesn't look empty.
std::vector<Placement> CenterRows(std::vector<Placement> places);

}  // namespace Gavelon
