#pragma once

#include "engine/core/Object.h"
#include "game/Gavelon.h"

// What a rewarded video has brought, or that it has brought nothing.

namespace Gavelon {

void BuildRentSlotsAdConfirmation(Object& root);
void BuildHurryAdConfirmation(Object& root);  // expects an OnHurryConfirmationOpenedSignal
void BuildAdFailure(Object& root);            // for any feature's video

}  // namespace Gavelon
