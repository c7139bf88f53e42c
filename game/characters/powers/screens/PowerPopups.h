#pragma once

#include "engine/core/Object.h"
#include "game/Gavelon.h"

namespace Gavelon {

// "PopupBuyMorePowers" sells one pack of a power, and dispatches a PowerPurchasePopupCloseSignal when it closes.
//
//   ShowPopup(SceneNameConstants::PopupBuyMorePowers, PowerPurchasePopupOpenSignal{powerId});
void BuildPowerPurchasePopup(Object& root);

// "PopupPowersInfo" explains the two powers, a page for each.
void BuildPowersDetailsPopup(Object& root);

}  // namespace Gavelon
