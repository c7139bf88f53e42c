#pragma once

#include "engine/core/Object.h"
#include "engine/core/Task.h"
#include "game/store/StoreItemConfig.h"

namespace Gavelon {

// Explains the chests of an offer: in "PopupGachaInfo" when the first reward is a chest, and otherwise in
// "PopupStoreRewardDetails", which lists the odds of all that they can give. Ends when the popup has gone.
Task<> ShowOfferDetails(StoreItemConfig offer);

void BuildStoreRewardDetailsPopup(Object& root);

}  // namespace Gavelon
