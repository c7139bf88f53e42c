#pragma once

#include <boost/describe/enum.hpp>
#include <string>

#include "game/Gavelon.h"

namespace Gavelon {

enum class PurchaseCompleteResult {
  IapError = 0,  // the app store has failed, or the player has cancelled
  AdNotAvailable = 1,
  AdIncompleteView = 2,
  NotEnoughCurrency = 3,
  InvalidReceipt = 4,  // only the direct sale checks receipts
  PurchaseInProgress = 5,
  Error = 6,
  Success = 7,
};
BOOST_DESCRIBE_ENUM(PurchaseCompleteResult, IapError, AdNotAvailable, AdIncompleteView, NotEnoughCurrency,
                    InvalidReceipt, PurchaseInProgress, Error, Success)

// Dispatched once for every StoreController::Buy, and for payments that are delivered later.
struct StorePurchaseResultSignal {
  std::string Product;
  PurchaseCompleteResult Result = PurchaseCompleteResult::Error;
  bool IsLate = false;  // no screen is waiting to show it, so the lobby does
  bool IsDirectSale = false;
};

// On the SignalBoard: the player has bought gems without going to the store. The popup that lacked them goes on.
struct BuyHcSignal {
  StorePurchaseResultSignal purchaseSignal;
};

}  // namespace Gavelon
