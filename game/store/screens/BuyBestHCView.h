#pragma once

#include <string>

#include "engine/core/Object.h"
#include "engine/core/Task.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Opens "PopupBuyCurrencyPack", which sells the smallest pack that covers what the player lacks of a balance. Ends when
// the popup has gone. A purchase publishes a BuyHcSignal.
//
//   co_await ShowBestOfferPopup(balances->HardCurrency, price, CurrencyAmounts::HardCurrencyString);
Task<> ShowBestOfferPopup(int currentCurrency, int desiredAmount, std::string currencyType);

void BuildBuyCurrencyPackPopup(Object& root);

}  // namespace Gavelon
