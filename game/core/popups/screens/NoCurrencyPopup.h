#pragma once

#include "engine/core/Object.h"
#include "engine/core/Task.h"
#include "game/core/screens/PriceButton.h"

namespace Gavelon {

// "PopupNoCurrency", which any screen opens when the player can't pay for something.
//
//   co_await ShowPopup(SceneNameConstants::HaulNoCurrencyPopup);
void BuildNoCurrencyPopup(Object& root);

// "PopupNoAnswer": a purchase got no answer, and may be tried again.
void BuildNoAnswerPopup(Object& root);

// After a purchase that hasn't succeeded: opens "PopupNoCurrency" if the player has less than the price, and otherwise
// "PopupNoAnswer".
Task<> ShowPurchaseFailure(Price price);

}  // namespace Gavelon
