#include "game/characters/powers/PowerPurchaseController.h"

#include <utility>

#include "game/core/currencies/CurrencyModel.h"

namespace Gavelon {

Task<bool> PowerPurchaseController::PurchasePower(std::string powerId) {
  if (IsPurchaseInProgress()) co_return false;
  purchase = model.PurchasePower(std::move(powerId));
  if (co_await purchase != PowerPurchaseError::NoError) co_return false;
  currencyModel.DispatchBalances();
  co_return true;
}

}  // namespace Gavelon
