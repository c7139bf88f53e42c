#pragma once

#include <string>

#include "engine/core/Task.h"
#include "game/core/config/RewardConfig.h"

namespace Gavelon {

// The record of "PopupBuyCurrencyPack": what the player lacks.
struct Shortfall {
  RewardConfig Missing;
};

// Opens "PopupBuyCurrencyPack", in which the store sells the smallest pack that covers what the player lacks of a
// balance. Ends when the popup has gone. A purchase publishes a BuyHcSignal.
//
//   co_await ShowBestOfferPopup(balances->HardCurrency, price, CurrencyAmounts::HardCurrencyString);
Task<> ShowBestOfferPopup(int currentCurrency, int desiredAmount, std::string currencyType);

}  // namespace Gavelon
