#pragma once

#include "engine/core/Object.h"
#include "game/Gavelon.h"

namespace Gavelon {

// "PopupNoCurrency", which any screen opens when the player can't pay for something.
//
//   co_await ShowPopup(SceneNameConstants::HaulNoCurrencyPopup);
void BuildNoCurrencyPopup(Object& root);

}  // namespace Gavelon
