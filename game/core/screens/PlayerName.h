#pragma once

#include "engine/ui/Label.h"
#include "game/Gavelon.h"

namespace Gavelon {

// For a label that shows a player's name, which may be long: it takes one line, and is cut before it gets too small to
// read.
inline void FitPlayerName(Label& label) {
  label.Style.hasTags = false;
  label.Style.wraps = false;
  label.Style.shrinksTo = 0.75f;
}

}  // namespace Gavelon
