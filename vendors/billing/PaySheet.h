#pragma once

#include <functional>

#include "engine/core/Owner.h"
#include "engine/core/Task.h"
#include "vendors/billing/StoreProduct.h"

namespace Vendors {

inline constexpr char PaySheetScene[] = "PaySheet";

// Shows the phone's pay sheet over the whole game. `onPay` is called with the tap on Pay, unless the owner has been
// destroyed. The task finishes when the sheet has gone, and returns whether the player has tapped Pay.
Engine::Task<bool> ShowPaySheet(Engine::Ref<Engine::Owner> owner, StoreProduct product, std::function<void()> onPay);

}  // namespace Vendors
