#pragma once

#include "engine/core/Object.h"
#include "game/Gavelon.h"

namespace Gavelon {

// The scene "PopupBuyCurrencyPack": see BuyCurrencyPopup.h.
void BuildBuyCurrencyPackPopup(Object& root);

}  // namespace Gavelon
