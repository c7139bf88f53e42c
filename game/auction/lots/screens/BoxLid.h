#pragma once

#include "engine/ui/Image.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Cuts the top off a box's picture and lets it fly away, as a child of `card`. So no box needs a drawing of its lid.
void ThrowLidOff(Image& box, Widget& card);

}  // namespace Gavelon
