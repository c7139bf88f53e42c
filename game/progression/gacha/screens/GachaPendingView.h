#pragma once

#include "engine/core/Object.h"
#include "engine/core/Task.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Offers the pending chest, if there is one: to open it for gems, or to let it go. The back key leaves it pending.
// Ends when the popup, and the reveal of an opened chest, have gone.
Task<> OfferPendingChest();

void BuildGachaPendingPopup(Object& root);

}  // namespace Gavelon
