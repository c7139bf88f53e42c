#pragma once

#include "engine/core/Object.h"
#include "engine/core/Task.h"
#include "game/store/StoreSignals.h"

namespace Gavelon {

// Shows the result of a purchase, in "PopupStoreSuccess" or "PopupStoreFail". Ends when the popup has gone.
Task<> ShowPurchaseResult(StorePurchaseResultSignal result);

void BuildStoreSuccessPopup(Object& root);
void BuildStoreFailPopup(Object& root);

}  // namespace Gavelon
